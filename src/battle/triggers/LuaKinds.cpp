#include "battle/triggers/LuaKinds.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"
#include "lua/CLuaSys.h"
#include "lua/calls/Ask.h"

namespace brelm {

namespace {

/// None, and an error, unless the module is a table.
Ptr<ScriptTable> environmentOf(const Ptr<Object>& owner, const std::string& name,
                               Value (CLuaSys::*require)(const std::string&)) {
  CLuaSys& lua = *CLuaSys::Instance();
  Ptr<ScriptTable> module;
  guard([&] { module = as<ScriptTable>(boxed((lua.*require)(name))); });
  if (!module) {
    Log::error("init lua file error " + name);
    return nullptr;
  }
  const Ptr<ScriptTable> environment = lua.NewLuaTable();
  environment->set("__index", module);
  environment->setMetatable(environment);
  environment->set("csobj", owner);
  return environment;
}

/// Table and object hold each other, which no collector can see.
void letGo(Ptr<ScriptTable>& environment) {
  if (environment && CLuaSys::NewTableIfRunning()) environment->set("csobj", Ptr<Object>());
  environment = nullptr;
}

template <class... Arguments>
std::optional<bool> callIn(Ptr<ScriptTable> environment, std::string_view name, const Arguments&... arguments) {
  const Ptr<ScriptFunction> function = environment ? environment->findFunction(name) : nullptr;
  if (!function) return std::nullopt;
  const Value answer = function->call(std::array{toValue(environment), toValue(arguments)...});
  return answer.kind() == Value::Kind::Bool ? Convert<bool>::from(answer) : !answer.isNone();
}

}  // namespace

bool LuaSceneTrigger::Prepare() {
  m_scriptEnv = environmentOf(this, m_luaFileName, &CLuaSys::RequireSceneTriggerFile);
  if (m_scriptEnv) m_scriptEnv->set("config", m_config);
  return true;
}

void LuaSceneTrigger::Dispose() { letGo(m_scriptEnv); }

bool LuaSceneTrigger::Execute() {
  if (m_config->type == SceneTriggerConfig::kLuaPlotKind) Owner().EndTalkForAll(Number(0));
  return Call("Execute").value_or(true);
}

std::optional<bool> LuaSceneTrigger::Call(std::string_view function) {
  return m_isReleased ? std::nullopt : callIn(m_scriptEnv, function);
}

bool LuaSceneTrigger::CanRemove() { return callIn(m_scriptEnv, "CanRemove").value_or(BaseSceneTrigger::CanRemove()); }

Ptr<LuaCondition> LuaCondition::Load(const std::string& module) {
  const auto condition = make<LuaCondition>();
  condition->m_scriptEnv = environmentOf(condition, module, &CLuaSys::RequireConditionFile);
  return condition;
}

bool LuaCondition::CheckCondition(const Ptr<BaseSceneTrigger>& trigger, EventArg param1, EventArg param2, int index) {
  return callIn(m_scriptEnv, "CheckCondition", trigger, param1, param2, trigger->m_resSceneTrigger(), index)
      .value_or(true);
}

void LuaCondition::Release() { callIn(m_scriptEnv, "Release"); }

void LuaCondition::Dispose() { letGo(m_scriptEnv); }

}  // namespace brelm
