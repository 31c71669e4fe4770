#include <random>

#include "client/MapStage.h"
#include "engine/render/Camera.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/text/UiLabel.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {
namespace {

/// Calls all that scripts can call with what careless scripts pass. A call may fail as it likes; the client lives on.
class EveryFunction : public testing::TestWithParam<int>, protected MapStage {
 protected:
  using Arguments = std::vector<Value>;

  /// Relative paths lead into a folder that goes with the process.
  EveryFunction() { std::filesystem::current_path(writable); }
  ~EveryFunction() override { TestStage::takeErrors(); }

  void callAllOf(const std::string& className) {
    const auto call = Convert<Ptr<Callable>>::from(
        script(concat("return function(name, ...) return (pcall(classes.", className, "[name], ...)) end")));
    const TypeInfo& type = *TypeRegistry::find(className);
    for (const auto& [name, field] : type.staticFields())
      script(concat("pcall(function() return classes.", className, ".", name, " end)"));
    for (const auto& [name, method] : type.methods()) {
      if (name == "QuitGame") continue;
      // A crash leaves no other trace of where it was.
      std::printf("%s\n", name.c_str()), std::fflush(stdout);
      const Arguments values = candidates();
      for (Arguments& arguments : callsOf(*method, values)) {
        arguments.insert(arguments.begin(), name);
        ++(call->call(arguments).boolean() ? m_returned : m_raised);
      }
      frame();
      comeBack();
    }
  }

 private:
  /// One of each kind, live and gone.
  Arguments candidates() {
    Arguments values{nullptr, true, false, 0, 1, -1, kSoldier, INT32_MAX, 0.5, "", "x"};
    for (const char* chunk : {"return {}", "return function() end", "return classes.Vector3(1, 2, 3)"})
      values.push_back(script(chunk));
    for (const bool isGone : {false, true}) {
      const auto thing = SceneObject::create("x");
      values.insert(values.end(),
                    {thing, thing->transform(), thing->addComponent<UiLabel>(), thing->addComponent<Camera>()});
      thing->component<Camera>()->setEnabled(false);
      isGone ? destroyNow(thing) : destroy(thing);
    }
    values.insert(values.end(), {Ptr<SceneActor>(hero()), m_fallen, m_soldier, hero()->m_SerialID});
    return values;
  }

  /// No arguments; the same value in every place; and mixtures of what each parameter would take.
  std::vector<Arguments> callsOf(const MethodGroup& method, const Arguments& values) {
    constexpr int kMixtures = 16;
    std::vector<Arguments> calls(1);
    for (const Ptr<MethodInfo>& form : method.forms()) {
      if (form->parameters().empty()) continue;
      for (const Value& value : values) calls.emplace_back(form->parameters().size(), value);
      for (int i = 0; i < kMixtures; ++i) {
        Arguments& mixture = calls.emplace_back();
        for (const FitTest fit : form->parameters()) {
          Arguments fitting;
          std::ranges::copy_if(values, std::back_inserter(fitting),
                               [&](const Value& one) { return fit(one) != Fit::No; });
          mixture.push_back(fitting.empty() ? Value() : fitting[m_chance() % fitting.size()]);
        }
      }
    }
    return calls;
  }

 protected:
  /// Some functions end the visit or its hero; the next is to meet a whole map again.
  void comeBack() {
    if (m_soldier && hero() && hero()->gameObject() && FollowCamera::Shared().m_Camera) return;
    enter(GetParam());
    m_soldier = spawn(kSoldier, {0, 0, 2}, Mind::Thinking);
    m_fallen = spawn(kArcher, {1, 0, 2});
    GameActorMgrHelper::Instance()->Destroy(m_fallen->m_SerialID, /*isImmediate=*/true);
    frame();
  }

  Ptr<SceneActor> m_soldier, m_fallen;
  std::minstd_rand m_chance;
  int m_returned = 0, m_raised = 0;
};

TEST_P(EveryFunction, ReturnsOrRaisesWhateverItIsGiven) {
  comeBack();
  callAllOf("BattleWrapSys");
  callAllOf("WrapSys");
  EXPECT_GT(m_raised, 0);
  EXPECT_GT(m_returned, m_raised / 2) << "most calls are refused before they reach their function";
  run(2);
  script("classes.WrapSys.QuitGame()");
  frame();
  EXPECT_TRUE(Engine::hasQuit());
}

INSTANTIATE_TEST_SUITE_P(Maps, EveryFunction, testing::Values(MapStage::kCity, MapStage::kYard));

}  // namespace

}  // namespace brelm
