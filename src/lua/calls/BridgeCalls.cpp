/*
 * Passes calls about script views on to functions of the scripts' "GameManager", and turns script
 * functions into delegates that C++ can call. Notices to a view go through Tell, so a missing
 * function or a script error does not stop the caller. Requests go through Ask or AskTable and
 * come back with a fallback instead. No state is kept here.
 */
#include "lua/calls/BridgeCalls.h"

#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/Ask.h"
#include "ui/events/UIEventData.h"

namespace brelm::CSCallLua {

void CSCallLuaBridge(const Ptr<ScriptTable>& view, const std::string& function) {
  // The scripts get the function's name as text, so a misspelt one can't be noticed on this side.
  Tell<ltb_s_v>("GameManager", "CSCallLuaBridge", view, function);
}
void CSCallLuaBridgeInitView(const Ptr<ScriptTable>& view, int state, const Ptr<Object>& parameters) {
  Tell<o_i_o_v>("GameManager", "CSCallLuaBridgeInitView", view, state, parameters);
}
// No list of views is kept for these calls: each one goes to the scripts as it comes, even a
// second one for the same view.
void AddUpdateFun(const Ptr<ScriptTable>& view) { Tell<ltb_v>("GameManager", "AddLuaEntityUpdateFunc", view); }
void RemoveUpdateFun(const Ptr<ScriptTable>& view) { Tell<ltb_v>("GameManager", "RemoveLuaEntityUpdateFunc", view); }
void EnableUpdateFun(const Ptr<ScriptTable>& view) { Tell<ltb_v>("GameManager", "EnableLuaEntityUpdateFunc", view); }
void DisableUpdateFun(const Ptr<ScriptTable>& view) { Tell<ltb_v>("GameManager", "DisableLuaEntityUpdateFunc", view); }
// The calls for each second have script functions of their own, so none of them touches what was
// asked for with AddUpdateFun and its companions.
void AddUpdatePerSecondFun(const Ptr<ScriptTable>& view) {
  Tell<ltb_v>("GameManager", "AddLuaEntityUpdatePerSecondFunc", view);
}
void RemoveUpdatePerSecondFun(const Ptr<ScriptTable>& view) {
  Tell<ltb_v>("GameManager", "RemoveLuaEntityUpdatePerSecondFunc", view);
}
void EnableUpdatePerSecondFun(const Ptr<ScriptTable>& view) {
  Tell<ltb_v>("GameManager", "EnableLuaEntityUpdatePerSecondFunc", view);
}
void DisableUpdatePerSecondFun(const Ptr<ScriptTable>& view) {
  Tell<ltb_v>("GameManager", "DisableLuaEntityUpdatePerSecondFunc", view);
}
void RemoveLuaEntityTimer(const Ptr<ScriptTable>& view) { Tell<ltb_v>("GameManager", "RemoveLuaEntityTimer", view); }

void CSCallLuaBridgeHandleWidgetClick(const Ptr<ScriptTable>& view, const Ptr<SceneObject>& widget,
                                      const Ptr<UIEventData>& event) {
  Tell<o_go_o_v>("GameManager", "CSCallLuaBridgeHandleWidgetClick", view, widget, event);
}
void CSCallLuaBridgeHandleWidgetPressed(const Ptr<ScriptTable>& view, const Ptr<SceneObject>& widget,
                                        const Ptr<UIEventData>& event) {
  Tell<o_go_o_v>("GameManager", "CSCallLuaBridgeHandleWidgetPressed", view, widget, event);
}
void CSCallLuaBridgeHandleWidgetReleased(const Ptr<ScriptTable>& view, const Ptr<SceneObject>& widget,
                                         const Ptr<UIEventData>& event) {
  Tell<o_go_o_v>("GameManager", "CSCallLuaBridgeHandleWidgetReleased", view, widget, event);
}

// This and the functions below differ in the signature given to Ask, whose result type decides
// which delegate is made. The delegate is null if the scripts give none or fail, so test it before
// use. Errors are caught here only while it is being made; its later calls run outside that guard.
Delegate<trans_i_edata_v> CSCallLuaBridgeOnClickItemCall(const Ptr<Object>& function) {
  return Ask<o_clic>("GameManager", "CSCallLuaBridgeOnClickItemCall", nullptr, function);
}
Delegate<trans_i_i_v> CSCallLuaBridgeInitItemCall(const Ptr<Object>& function) {
  return Ask<o_iic>("GameManager", "CSCallLuaBridgeInitItemCall", nullptr, function);
}
Delegate<trans_i_b_edata_v> CSCallLuaBridgeOnSelectItemCall(const Ptr<Object>& function) {
  return Ask<o_sic>("GameManager", "CSCallLuaBridgeOnSelectItemCall", nullptr, function);
}
Delegate<i_v> CSCallLuaBridgeBrelmBtnTabClick(const Ptr<Object>& function) {
  return Ask<o_ai>("GameManager", "CSCallLuaBridgeBrelmBtnTabClick", nullptr, function);
}
Delegate<i_b> CSCallLuaBridgeBrelmBtnCheckClick(const Ptr<Object>& function) {
  return Ask<o_fib>("GameManager", "CSCallLuaBridgeBrelmBtnCheckClick", nullptr, function);
}
Delegate<v_v> CSCallLuaBridgeAction(const Ptr<Object>& function) {
  return Ask<o_a>("GameManager", "CSCallLuaBridgeAction", nullptr, function);
}
Delegate<s_tex> CsCallLuaBridgeWWWTexture(const Ptr<Object>& function) {
  return Ask<wt_o>("GameManager", "CsCallLuaBridgeWWWTexture", nullptr, function);
}

// Null when the scripts raise an error or return anything but a table.
Ptr<ScriptTable> LuaDecodePackage(const std::string& bytes) {
  return AskTable<b_ltb>("GameManager", "LuaDecodePackage", bytes);
}
std::string GetUIWindowPath(const std::string& windowName) {
  // The name serves twice, as the argument and as the answer to fall back on, so without an answer
  // the caller gets the window's name back as its path.
  return Ask<s_s>("GameManager", "GetUIWindowPath", windowName, windowName);
}

}  // namespace brelm::CSCallLua
