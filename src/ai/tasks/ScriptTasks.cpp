// Tasks whose decision lies outside: with a script, or with chance.
#include <numeric>

#include "ai/tasks/BrelmTask.h"
#include "lua/CLuaSys.h"

namespace brelm::tasks {
namespace {

/// The module of its name returns a table, which gets the task as "csobj". The hooks are the functions of the global
/// table of that name, each optional; "OnUpdate" answers with the number of a TreeStatus.
template <class Base>
class LuaTask : public Base {
 public:
  SharedString scriptName;

  void onStart() override { Call(m_hooks.onStart); }
  void onEnd() override { Call(m_hooks.onEnd); }
  void onReset() override { Call(std::exchange(m_hooks, {}).onReset); }

  TreeStatus onUpdate() override {
    if (!m_hooks.onUpdate) return TreeStatus::Success;
    const auto status = static_cast<TreeStatus>(m_hooks.onUpdate());
    if (status < TreeStatus::Inactive || status > TreeStatus::Running)
      throw InvalidOperation(concat(*scriptName, ".OnUpdate has answered ", status, ", which is no status"));
    return status;
  }

 protected:
  void OnAwake() override {
    constexpr bool kIsQuestion = std::is_same_v<Base, BrelmConditional>;
    const std::string file = concat("LuaSys.BehaviorTask.", kIsQuestion ? "Conditionals." : "Actions.", *scriptName);
    CLuaSys& lua = *CLuaSys::Instance();
    m_hooks = {};
    Value module;
    guard([&] { module = lua.DoFile(file); });
    const auto script = module.kind() == Value::Kind::Object ? as<ScriptTable>(module.object()) : nullptr;
    if (!script) return Log::error("init Behavior Task error : " + file);

    const Ptr<ScriptTable> seesGlobals = lua.NewLuaTable();
    seesGlobals->set("__index", lua.Global());
    script->setMetatable(seesGlobals);
    script->set("csobj", Ptr<Object>(this));
    const auto hook = [&](const char* name) {
      return CLuaSys::GetLuaFunction<void()>(lua.Global(), *scriptName + name);
    };
    m_hooks = {hook(".OnStart"), hook(".OnEnd"), hook(".OnReset"),
               CLuaSys::GetLuaFunction<int()>(lua.Global(), *scriptName + ".OnUpdate")};
    Call(hook(".OnAwake"));
  }

 private:
  struct Hooks {
    Delegate<void()> onStart, onEnd, onReset;
    Delegate<int()> onUpdate;
  };

  static void Call(const Delegate<void()>& hook) {
    if (hook) hook();
  }

  Hooks m_hooks;
};

using LuaBehaviorAction = LuaTask<BrelmAction>;
using LuaBehaviorConditional = LuaTask<BrelmConditional>;

/// Runs one child, drawn by weight, and succeeds whatever that answers. Without weights it is the first.
class ReturnRandomSelect : public BrelmComposite {
 public:
  List<float> weightList;

  void onStart() override {
    selectReturn = false;
    selectIndex = 0;
    const VInt draw = RandomFraction();
    const float sum = std::accumulate(weightList.begin(), weightList.end(), 0.0f);
    VInt reached;
    for (int i = 0; i < std::min(childCount(), weightList.count()) && sum != 0; ++i) {
      reached += VInt(weightList[i] / sum);
      if (draw >= reached) continue;
      selectIndex = i;
      break;
    }
  }
  int currentChildIndex() const override { return selectIndex; }
  bool canExecute() const override { return !selectReturn; }
  void onChildExecuted(int, TreeStatus) override { selectReturn = true; }
  void onEnd() override { selectReturn = false; }
  TreeStatus executionStatus() const override { return selectReturn ? TreeStatus::Success : TreeStatus::Inactive; }

 private:
  int selectIndex = 0;
  bool selectReturn = false;
};

}  // namespace

void registerScriptTasks() {
  Declare<LuaBehaviorAction>("LuaBehaviorAction").field("actionName", &LuaBehaviorAction::scriptName);
  Declare<LuaBehaviorConditional>("LuaBehaviorConditional")
      .field("conditionalName", &LuaBehaviorConditional::scriptName);
  Declare<ReturnRandomSelect>("ReturnRandomSelect").field("weightList", &ReturnRandomSelect::weightList);
}

}  // namespace brelm::tasks
