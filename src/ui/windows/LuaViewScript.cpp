/*
 * Binds one view to one Lua module and calls the module's functions for it. InitLuaFile makes the
 * table that the other methods work on, and notes which update and click functions exist; without
 * a table they do nothing, and CanClick answers true. Update notices go through TellUpdates, which
 * picks the per-frame and per-second ones by those flags.
 */
#include "ui/windows/LuaViewScript.h"

#include "engine/script/ScriptFunction.h"
#include "lua/CLuaSys.h"
#include "lua/calls/BridgeCalls.h"
#include "ui/events/UIEventData.h"
#include "ui/windows/BaseUIViewComponent.h"

namespace brelm {

void LuaViewScript::InitLuaFile(const std::string& filename, BaseUIViewComponent& view) {
  m_luaFileName = filename;
  Ptr<ScriptTable> module;
  const Ptr<CLuaSys> scripts = CLuaSys::InstanceIfExists();
  // An error while loading ends in the guard and leaves module null, as a missing CLuaSys does.
  // Past the next check, scripts is therefore known to exist.
  if (scripts) guard([&] { module = as<ScriptTable>(boxed(scripts->RequireWindowFile(filename))); });
  if (!module) return Log::error("init lua file error " + filename);

  m_scriptEnv = scripts->NewLuaTable();
  m_scriptEnv->set("__index", module);
  m_scriptEnv->set("csobj", &view);
  // The table is its own metatable: what the script writes to self stays with this view, and only
  // reads of missing keys go on to the module. The lookups by Has below rely on it.
  m_scriptEnv->setMetatable(m_scriptEnv);
  m_hasUpdate = Has("Update");
  m_hasUpdatePerSecond = Has("UpdatePerSecond");
  m_hasClick = Has("HandleWidgetClick");
  TellUpdates(&CSCallLua::AddUpdateFun, &CSCallLua::AddUpdatePerSecondFun);
}

bool LuaViewScript::Has(const char* function) const { return m_scriptEnv && m_scriptEnv->findFunction(function); }

void LuaViewScript::TellUpdates(Notice perFrame, Notice perSecond) const {
  if (m_hasUpdate && m_scriptEnv) perFrame(m_scriptEnv);
  if (m_hasUpdatePerSecond && m_scriptEnv) perSecond(m_scriptEnv);
}

void LuaViewScript::Call(const char* function) const {
  // The table goes in as the first argument, as self does in a Lua call with a colon.
  if (Has(function)) guard([&] { m_scriptEnv->findFunction(function)->invoke(m_scriptEnv); });
}

void LuaViewScript::Bridge(const char* function) const {
  if (Has(function)) CSCallLua::CSCallLuaBridge(m_scriptEnv, function);
}

void LuaViewScript::InitView(int state, const Ptr<Object>& parameters) const {
  if (Has("InitView")) CSCallLua::CSCallLuaBridgeInitView(m_scriptEnv, state, parameters);
}

void LuaViewScript::EnableUpdates() const {
  TellUpdates(&CSCallLua::EnableUpdateFun, &CSCallLua::EnableUpdatePerSecondFun);
}

void LuaViewScript::OnDisableView() const {
  // The script hears of it first, while its updates and timers are still in place.
  Bridge("OnDisableView");
  TellUpdates(&CSCallLua::DisableUpdateFun, &CSCallLua::DisableUpdatePerSecondFun);
  if (m_scriptEnv) CSCallLua::RemoveLuaEntityTimer(m_scriptEnv);
}

void LuaViewScript::RemoveUpdates() {
  TellUpdates(&CSCallLua::RemoveUpdateFun, &CSCallLua::RemoveUpdatePerSecondFun);
  // With the flags down, later enable and disable notices are not sent for the withdrawn table;
  // only InitLuaFile raises them again.
  m_hasUpdate = m_hasUpdatePerSecond = false;
}

bool LuaViewScript::CanClick() const {
  // An error in the script leaves this at true, so a failing check does not block clicks.
  bool canClick = true;
  if (Has("CanButtonClick"))
    guard([&] { canClick = m_scriptEnv->findFunction("CanButtonClick")->invoke<bool>(m_scriptEnv); });
  return canClick;
}

void LuaViewScript::Click(const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data) const {
  // Goes by the flag from InitLuaFile, so a handler that the script gains later is not noticed
  // here, while Press and Hover look theirs up each time.
  if (m_hasClick && m_scriptEnv) CSCallLua::CSCallLuaBridgeHandleWidgetClick(m_scriptEnv, gb, data);
}

void LuaViewScript::Press(bool pressed, const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data) const {
  if (!Has(pressed ? "HandleWidgetPressed" : "HandleWidgetReleased")) return;
  const auto bridge =
      pressed ? &CSCallLua::CSCallLuaBridgeHandleWidgetPressed : &CSCallLua::CSCallLuaBridgeHandleWidgetReleased;
  bridge(m_scriptEnv, gb, data);
}

void LuaViewScript::Hover(bool hovered, const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data) const {
  const char* function = hovered ? "HandleWidgetHOver" : "HandleWidgetHOverOut";
  if (Has(function)) guard([&] { m_scriptEnv->findFunction(function)->invoke(m_scriptEnv, gb, data); });
}

}  // namespace brelm
