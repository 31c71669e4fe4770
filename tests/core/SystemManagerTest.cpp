/*
 * Drives the system manager through start, frames, reset and release, and reads the order of calls
 * from the notes that the test systems leave. Systems are registered for a phase or for first use;
 * a phase is loaded, sorted and then initialised, after which OnUpdate runs systems and registered
 * actions. The manager outlives a release, so the restart test checks what it keeps and what it
 * forgets. The last test covers SystemModuleMgr, which drives modules by class without that
 * manager.
 */
#include "core/systems/SystemManager.h"

#include <gtest/gtest.h>

#include "core/systems/SystemModuleMgr.h"
#include "core/systems/TCoreSystem.h"
#include "engine/testing/TestStage.h"

using namespace brelm;

namespace {

void note(const std::string& call) { TestStage::note(call); }
// Returns the notes since the last call, joined by spaces, and forgets them. Tests also call it
// just to drop notes they do not care about.
std::string takeCalls() { return TestStage::takeCalls(); }

/// A system that notes what happens to it.
template <class T>
class Noted : public TCoreSystem<T>, public IUpdateable {
 public:
  explicit Noted(std::string name) : name(std::move(name)) {}
  void Init() override { note(name + ".Init"); }
  void OnInitFinished() override { note(name + ".OnInitFinished"); }
  void Update() override { note(name); }
  void Release() override { note(name + ".Release"); }
  std::string name;
};

struct Lazy : Noted<Lazy> {
  Lazy() : Noted("Lazy") {}
};
struct Early : Noted<Early>, IResetable {
  Early() : Noted("Early") {}
  void Init() override {
    Noted::Init();
    // This number is higher than what First and Lazy have by default, so Early goes behind them
    // once the systems are sorted again.
    SetExecuteOrder(SystemModuleType::Updateable, 300);
  }
  void Reset() override { note("Early.Reset"); }
};
struct First : Noted<First> {
  First() : Noted("First") {}
  void Update() override {
    Noted::Update();
    // Creates a system while the manager is walking through its systems, which must not upset the
    // pass.
    if (usesLazy) Lazy::Instance();
  }
  bool usesLazy = false;
};
struct Later : Noted<Later> {
  Later() : Noted("Later") {}
};
struct Unregistered : Noted<Unregistered> {
  Unregistered() : Noted("Unregistered") {}
};
struct Single : TSingleton<Single> {};
/// Disposes without telling the manager.
struct Forgetful : TSingleton<Forgetful> {
  void Dispose() override { note("Forgetful.Dispose"); }
};

class SystemManagerTest : public testing::Test {
 protected:
  SystemManagerTest() {
    RegisterSystem<Early>(SysInitOption::GameInit);
    RegisterSystem<First>(SysInitOption::GameInit);
    RegisterSystem<Later>(SysInitOption::GameLoading);
    RegisterSystem<Lazy>(SysInitOption::WhenUsing);
  }

  // Sorting comes before OnInit here, so an execute order set inside Init does not count yet. That
  // is why Early still leads the first pass although it asked for 300.
  void start(SysInitOption phase) {
    manager().LoadingSystem(phase);
    manager().ModifySystemModuleExecuteOrder();
    manager().OnInit(phase);
  }
  SystemManager& manager() { return *SystemManager::Instance(); }
  TestStage stage;
};

TEST_F(SystemManagerTest, RunsAPhaseInOrderAndTheFrameByExecuteOrder) {
  EXPECT_EQ(Early::Instance(), nullptr) << "asking does not create a system of a phase";
  start(SysInitOption::GameInit);
  // The whole phase gets Init before the first OnInitFinished, so a system can rely there on the
  // others being initialised.
  EXPECT_EQ(takeCalls(), "Early.Init First.Init Early.OnInitFinished First.OnInitFinished");
  EXPECT_EQ(Later::Instance(), nullptr);

  First::Instance()->usesLazy = true;
  manager().OnUpdate();
  EXPECT_EQ(takeCalls(), "Early First Lazy.Init Lazy.OnInitFinished Lazy")
      << "a system born in the pass joins at its end";
  manager().OnUpdate();
  EXPECT_EQ(takeCalls(), "First Lazy Early") << "and takes its place in the next";
  manager().OnReset();
  EXPECT_EQ(takeCalls(), "Early.Reset");
}

TEST_F(SystemManagerTest, SortsAlthoughAListenerFails) {
  start(SysInitOption::GameInit);
  // The handler runs before the sort and its 301 counts at once: Lazy has the default, Early 300,
  // First 301. The handler that throws costs one logged error, not the sort.
  manager().m_OnModifySystemModuleExecuteOrder.RegisterHandler(
      [] { First::Instance()->SetExecuteOrder(SystemModuleType::Updateable, 301); });
  manager().m_OnModifySystemModuleExecuteOrder.RegisterHandler([] { throw InvalidOperation("on purpose"); });
  Lazy::Instance();
  takeCalls();
  manager().OnUpdate();
  EXPECT_EQ(takeCalls(), "Lazy Early First");
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);
}

TEST_F(SystemManagerTest, RefusesAClassWithoutRegistration) {
  EXPECT_THROW(Unregistered::Instance(), InvalidOperation);
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);
  EXPECT_THROW(RegisterSystem<Unregistered>(), InvalidOperation);
  EXPECT_EQ(takeCalls(), "");
}

TEST_F(SystemManagerTest, ARestartKeepsStartUpSystemsAndForgetsTheRest) {
  start(SysInitOption::GameInit);
  start(SysInitOption::GameLoading);
  const Ptr<Early> early = Early::Instance();
  Ptr<Lazy> lazy = Lazy::Instance();
  Single::Instance();
  Forgetful::Instance();
  manager().RegisterUpdate([] { note("action"); });
  takeCalls();

  manager().ReleaseMgrs();
  // Systems are released in the reverse order of their creation. Lazy, which came by first use,
  // hears Release twice, so its Release must bear a second call.
  EXPECT_EQ(takeCalls(), "Lazy.Release Later.Release First.Release Early.Release Forgetful.Dispose Lazy.Release");
  EXPECT_EQ(Lazy::InstanceIfExists(), nullptr);
  EXPECT_EQ(lazy->referenceCount(), 1u) << "nothing else holds the old system";
  EXPECT_EQ(Single::InstanceIfExists(), nullptr);
  // Had the action registered above survived the release, its note would show up here.
  manager().OnUpdate();
  EXPECT_EQ(takeCalls(), "");

  start(SysInitOption::GameInit);
  EXPECT_EQ(Early::Instance(), early);
  // The old Lazy is still held by the local pointer, so the new one cannot land on the same
  // address and pass for it.
  EXPECT_NE(Lazy::Instance(), lazy);
  takeCalls();
  manager().OnUpdate();
  EXPECT_EQ(takeCalls(), "First Lazy Early");
}

struct Actor : Object {
  void tick() { note("tick"); }
  void leave() {
    note("leave");
    // The callback is built anew, so removal has to match it by object and method rather than by
    // identity.
    SystemManager::Instance()->UnRegisterUpdate(bind(this, &Actor::leave));
  }
};

TEST_F(SystemManagerTest, ActionsComeAndGoDuringThePass) {
  const Ptr<Actor> actor = make<Actor>();
  manager().RegisterUpdateEnd([] { note("end"); });
  manager().RegisterUpdate(bind(actor, &Actor::leave));
  manager().RegisterUpdate(bind(actor, &Actor::tick));
  manager().RegisterUpdate(bind(actor, &Actor::tick));
  // This action leaves no note itself. The flag lets it register once; what it adds goes to the
  // end of the list and still runs in the same pass.
  manager().RegisterUpdate([&, added = false]() mutable {
    if (!std::exchange(added, true)) manager().RegisterUpdate([] { note("added"); });
  });
  manager().OnUpdate();
  EXPECT_EQ(takeCalls(), "leave added end") << "the one behind a leaver waits one frame";
  manager().OnUpdate();
  // The second registration of tick was ignored, so it is noted once, and one UnRegisterUpdate is
  // enough to remove it.
  EXPECT_EQ(takeCalls(), "tick added end");
  manager().UnRegisterUpdate(bind(actor, &Actor::tick));
  manager().OnUpdate();
  EXPECT_EQ(takeCalls(), "added end");
}

struct Module : ISystemModule {
  explicit Module(std::string name = "module") : name(std::move(name)) {}
  void Init() override { note(name + ".Init"); }
  void SetParent(Object* parent) override { owner = parent; }
  void Reset() override {}
  void Release() override { note(name + ".Release"); }
  void Update() override { note(name); }
  void LateUpdate() override {}
  std::string name;
  Object* owner = nullptr;
};
struct OtherModule : Module {
  OtherModule() : Module("other") {}
};

TEST(SystemModuleMgr, DrivesEachModuleOnceInTheOrderOfRegistration) {
  TestStage stage;
  const Ptr<Actor> owner = make<Actor>();
  SystemModuleMgr modules;
  modules.RegisterModule<OtherModule>();
  modules.SetParent(owner.get());
  modules.RegisterModule<Module>();
  modules.RegisterModule<Module>();
  modules.ModuleUpdate();
  EXPECT_EQ(takeCalls(), "other.Init module.Init other module");
  EXPECT_EQ(modules.GetModule<OtherModule>()->owner, nullptr) << "the owner is handed over at registration";
  EXPECT_EQ(modules.GetModule<Module>()->owner, owner.get());
  modules.UnRegsiter<Module>();
  modules.UnRegsiter<Module>();
  // Modules are found by their exact class: OtherModule derives from Module and is still
  // registered, yet it is not returned.
  EXPECT_EQ(modules.GetModule<Module>(), nullptr);
  EXPECT_EQ(takeCalls(), "module.Release");
}

}  // namespace
