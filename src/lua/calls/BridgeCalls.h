#pragma once
#include "lua/CLuaDelegates.h"

namespace brelm {

/// The bridges of the scripts' module GameManager to windows and views that are scripts. `view` is the table of such a
/// window or view.
namespace CSCallLua {

// ---- What a window or view goes through, in this order:
//   AddUpdateFun, AddUpdatePerSecondFun             its module is loaded
//   CSCallLuaBridge "OnCreate"
//   CSCallLuaBridgeInitView, Enable…                it is shown
//   CSCallLuaBridge "OnDisableView", Disable…, RemoveLuaEntityTimer
//   CSCallLuaBridge "Release", Remove…              it is gone

/// Calls the function of that name in its table.
void CSCallLuaBridge(const Ptr<ScriptTable>& view, const std::string& function);
void CSCallLuaBridgeInitView(const Ptr<ScriptTable>& view, int state, const Ptr<Object>& parameters);
void AddUpdateFun(const Ptr<ScriptTable>& view);
void RemoveUpdateFun(const Ptr<ScriptTable>& view);
void EnableUpdateFun(const Ptr<ScriptTable>& view);
void DisableUpdateFun(const Ptr<ScriptTable>& view);
void AddUpdatePerSecondFun(const Ptr<ScriptTable>& view);
void RemoveUpdatePerSecondFun(const Ptr<ScriptTable>& view);
void EnableUpdatePerSecondFun(const Ptr<ScriptTable>& view);
void DisableUpdatePerSecondFun(const Ptr<ScriptTable>& view);
void RemoveLuaEntityTimer(const Ptr<ScriptTable>& view);

// ---- What the player does with its widgets
void CSCallLuaBridgeHandleWidgetClick(const Ptr<ScriptTable>& view, const Ptr<SceneObject>& widget,
                                      const Ptr<UIEventData>& event);
void CSCallLuaBridgeHandleWidgetPressed(const Ptr<ScriptTable>& view, const Ptr<SceneObject>& widget,
                                        const Ptr<UIEventData>& event);
void CSCallLuaBridgeHandleWidgetReleased(const Ptr<ScriptTable>& view, const Ptr<SceneObject>& widget,
                                         const Ptr<UIEventData>& event);

// ---- Functions of scripts as callbacks of widgets and downloads; empty when the scripts have no such bridge
Delegate<CLuaDelegates::trans_i_edata_v> CSCallLuaBridgeOnClickItemCall(const Ptr<Object>& function);
Delegate<CLuaDelegates::trans_i_i_v> CSCallLuaBridgeInitItemCall(const Ptr<Object>& function);
Delegate<CLuaDelegates::trans_i_b_edata_v> CSCallLuaBridgeOnSelectItemCall(const Ptr<Object>& function);
Delegate<CLuaDelegates::i_v> CSCallLuaBridgeBrelmBtnTabClick(const Ptr<Object>& function);
/// Allows or refuses the click on a tab.
Delegate<CLuaDelegates::i_b> CSCallLuaBridgeBrelmBtnCheckClick(const Ptr<Object>& function);
Delegate<CLuaDelegates::v_v> CSCallLuaBridgeAction(const Ptr<Object>& function);
Delegate<CLuaDelegates::s_tex> CsCallLuaBridgeWWWTexture(const Ptr<Object>& function);

/// A message of the server as a table.
Ptr<ScriptTable> LuaDecodePackage(const std::string& bytes);
/// Where the module of a window lies below "Window"; under its own name if the scripts do not say.
std::string GetUIWindowPath(const std::string& windowName);

}  // namespace CSCallLua
}  // namespace brelm
