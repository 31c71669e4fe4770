#pragma once
#include <optional>

#include "battle/triggers/BaseCondition.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

/// A trigger whose operations are the functions of a module in "LuaSys.SceneTrigger.Triggers". Each gets the trigger's
/// own table, which has `csobj` and `config` and inherits from the module. It ends only when its script says so.
class LuaSceneTrigger : public BaseSceneTrigger {
 public:
  explicit LuaSceneTrigger(std::string module) : m_luaFileName(std::move(module)) {}

  bool Prepare() override;
  void Dispose() override;
  void Release() override { m_isReleased = true; }
  /// The end of a run releases it, also while it may be fired again.
  bool PreExecute() override { return !(m_isReleased = false); }
  void Update(VInt) override { Call("Update"); }
  bool Execute() override;
  void EndExecute() override { Call("EndExecute"); }
  void SkipTrigger() override { Call("SkipTrigger"); }
  bool CanSkip() override { return Call("CanSkip").value_or(true); }
  bool CanRemove() override;

 private:
  /// None when there is no such function. Once it is released only "CanRemove" is left.
  std::optional<bool> Call(std::string_view function);

  const std::string m_luaFileName;
  Ptr<ScriptTable> m_scriptEnv;
  bool m_isReleased = false;
};

/// The same for a module in "LuaSys.SceneTrigger.Conditions".
class LuaCondition : public BaseCondition {
 public:
  static Ptr<LuaCondition> Load(const std::string& module);

  bool CheckCondition(const Ptr<BaseSceneTrigger>& trigger, EventArg param1, EventArg param2, int index) override;
  void Release() override;
  void Dispose() override;

 private:
  Ptr<ScriptTable> m_scriptEnv;
};

}  // namespace brelm
