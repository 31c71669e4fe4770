/*
 * Checks what objects and components live through: building, waking, switching, destroying,
 * searching, cloning and quitting. A Witness, or a class derived from it, notes each callback with
 * its object's name, and the test compares the whole line, so order, repeats and missing calls all
 * show. takeCalls() also serves to drop the notes of the setting up. Most cases turn on whether
 * something happens at once or at the end of the frame that stage.frame() runs.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Threads.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Notes its life as "object.callback".
class Witness : public Component {
 public:
  void onWake() override { note("wake"); }
  void onEnable() override { note("enable"); }
  void onStart() override { note("start"); }
  void onDisable() override { note("disable"); }
  void onDestroy() override { note("destroy"); }

 protected:
  // Asks the object for its name, so it cannot be used once the object is gone.
  void note(const std::string& call) const { TestStage::note(object()->name() + "." + call); }
};

class ObjectLifeTest : public testing::Test {
 protected:
  TestStage stage;
};

// While the root sleeps, nothing below it is called or found. On waking, each component has its
// wake and enable before the next one wakes, and onStart waits for the frame. The object that is
// off is passed over and wakes when it is first switched on.
TEST_F(ObjectLifeTest, ATreeIsBuiltWholeAndThenWakesParentsFirst) {
  class Seeker : public Witness {
    void onWake() override { note(object()->componentInChildren<Witness>() ? "finds" : "misses"); }
  };
  const auto root = SceneObject::createAsleep("root");
  root->addComponent<Witness>();
  root->addComponent<Seeker>();
  const auto child = SceneObject::create("child", root->transform());
  child->addComponent<Witness>();
  const auto off = SceneObject::create("off", root->transform());
  off->setActive(false);
  off->addComponent<Witness>();
  EXPECT_EQ(stage.takeCalls(), "");
  EXPECT_EQ(SceneObject::find("child"), nullptr);

  root->wake();
  EXPECT_EQ(stage.takeCalls(), "root.wake root.enable root.finds root.enable child.wake child.enable");
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "root.start root.start child.start");
  off->setActive(true);
  EXPECT_EQ(stage.takeCalls(), "off.wake off.enable");
}

// What counts is whether a component is on in the end, from its own flag and the state of its
// object and all parents; a change that leaves this as it was calls nothing.
TEST_F(ObjectLifeTest, SwitchingATreeCallsParentsFirstAndOnlyWhenSomethingChanges) {
  const auto root = SceneObject::create("root");
  const auto child = SceneObject::create("child", root->transform());
  const auto witness = root->addComponent<Witness>();
  child->addComponent<Witness>();
  stage.takeCalls();

  root->setActive(true);
  EXPECT_EQ(stage.takeCalls(), "");
  root->setActive(false);
  EXPECT_EQ(stage.takeCalls(), "root.disable child.disable");
  // Under a root that is off, both changes are silent. When the root comes on again, only the
  // child is enabled, because the witness has kept its own flag off.
  witness->setEnabled(false);
  child->setActive(false);
  child->setActive(true);
  EXPECT_EQ(stage.takeCalls(), "");
  root->setActive(true);
  EXPECT_EQ(stage.takeCalls(), "child.enable");
  witness->setEnabled(true);
  EXPECT_EQ(stage.takeCalls(), "root.enable");
  child->transform()->setParent(nullptr);
  root->setActive(false);
  EXPECT_EQ(stage.takeCalls(), "root.disable");
  // Moving under a parent that is off switches the child off, just as setActive would.
  child->transform()->setParent(root->transform());
  EXPECT_EQ(stage.takeCalls(), "child.disable");
}

// The states change for the whole tree before the first onDisable is called, so no callback sees
// half of it still on. The same holds for destroyNow.
TEST_F(ObjectLifeTest, DuringOnDisableTheWholeTreeIsOffAlready) {
  class Asks : public Witness {
    void onDisable() override { note(object()->transform()->child(0)->isActive() || isActive() ? "on" : "off"); }
  };
  const auto root = SceneObject::create("root");
  SceneObject::create("child", root->transform());
  root->addComponent<Asks>();
  stage.takeCalls();
  root->setActive(false);
  root->setActive(true);
  destroyNow(root);
  EXPECT_EQ(stage.takeCalls(), "root.off root.enable root.off root.destroy");
}

// The child is destroyed by its parent's onDisable, before its own turn has come. It still gets
// both last calls, and the pass that goes on does not call it again.
TEST_F(ObjectLifeTest, WhatIsDestroyedWhileItsParentSwitchesOffHasAllItsLastCalls) {
  class Heartless : public Witness {
    void onDisable() override { destroyNow(object()->transform()->child(0)->object()); }
  };
  const auto root = SceneObject::create("root");
  root->addComponent<Heartless>();
  SceneObject::create("child", root->transform())->addComponent<Witness>();
  stage.takeCalls();
  root->setActive(false);
  EXPECT_EQ(stage.takeCalls(), "child.disable child.destroy");
}

// Switching off and on within the last calls leads to no further callback: each comes exactly
// once.
TEST_F(ObjectLifeTest, AComponentDoesNotComeBackInItsLastCalls) {
  class Stubborn : public Witness {
    void onDisable() override { note("disable"), revive(); }
    void onDestroy() override { note("destroy"), revive(); }
    void revive() { setEnabled(false), setEnabled(true); }
  };
  const auto object = SceneObject::create("o");
  const auto stubborn = object->addComponent<Stubborn>();
  destroyNow(stubborn);
  EXPECT_EQ(stage.takeCalls(), "o.wake o.enable o.disable o.destroy");
}

// The first Door brings a Lock, which wakes before it; the second finds that Lock and brings none.
TEST_F(ObjectLifeTest, NeededComponentsComeFirstAndOnlyWhenMissing) {
  class Lock : public Witness {
    void onWake() override { note("lock"); }
  };
  class Door : public Witness {
    void onWake() override { note("door"); }
  };
  registerComponent<Witness>("Witness");
  registerComponent<Lock, Witness>("Lock");
  registerComponent<Door, Witness>("Door").needs<Lock>();
  class Key : public Component {};
  class Chest : public Component {};
  registerComponent<Key>("Key").needs<Chest>();
  // Key needs Chest already, so this would close a circle in which neither could be added first.
  // It is refused when registering.
  EXPECT_THROW(registerComponent<Chest>("Chest").needs<Key>(), InvalidOperation);

  const auto object = SceneObject::create("o");
  object->addComponent("Door");
  object->addComponent<Door>();
  EXPECT_EQ(stage.takeCalls(), "o.lock o.enable o.door o.enable o.door o.enable");
  EXPECT_THROW(object->addComponent("Window"), InvalidArgument);
  EXPECT_THROW(object->addComponent("Scene"), InvalidArgument);
}

// A component whose onWake throws is enabled all the same, hence the first "o.enable", and the
// witness after it has all its calls.
TEST_F(ObjectLifeTest, AnErrorInACallbackIsLoggedWithItsObjectAndNothingElseSuffers) {
  class Broken : public Witness {
    void onWake() override { throw InvalidOperation("broken wake"); }
    // An object is no component of itself, so the search gives none and the call on it throws
    // NullReference.
    void onStart() override { object()->component<SceneObject>()->name(); }
  };
  const auto object = SceneObject::create("o");
  object->addComponent<Broken>();
  object->addComponent<Witness>();
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "o.enable o.wake o.enable o.start");
  const auto log = stage.takeLog();
  ASSERT_EQ(log.size(), 2u);
  EXPECT_THAT(log[0].text, HasSubstr("broken wake"));
  EXPECT_THAT(log[1].text, HasSubstr("NullReference"));
  EXPECT_EQ(log[0].context, object);
}

// Comparing with nullptr and all searches treat the object and what is below it as gone right
// after destroy(). The callbacks and the removal from the parent follow at the end of the frame.
TEST_F(ObjectLifeTest, DestroyedIsNoneAtOnceButCanBeReadUntilTheFrameEnds) {
  const auto parent = SceneObject::create("parent");
  const auto doomed = SceneObject::create("doomed", parent->transform());
  const auto below = SceneObject::create("below", doomed->transform());
  const auto witness = below->addComponent<Witness>();
  const auto next = SceneObject::create("next", parent->transform());
  stage.frame();
  stage.takeCalls();

  destroy(doomed);
  EXPECT_EQ(doomed, nullptr);
  EXPECT_EQ(witness, nullptr);
  EXPECT_EQ(SceneObject::find("doomed"), nullptr);
  EXPECT_EQ(parent->componentInChildren<Witness>(true), nullptr);
  EXPECT_EQ(SceneObject::findComponent<Witness>(), nullptr);
  EXPECT_EQ(parent->transform()->find("doomed"), nullptr);

  // Reading through the old pointers still works. raw() compares the bare pointers, as the Ptr
  // itself already counts as none.
  EXPECT_EQ(doomed->name(), "doomed");
  EXPECT_EQ(doomed->componentInChildren<Witness>().raw(), witness.raw());
  // The doomed child keeps its place until then, so next is still at index 1.
  EXPECT_EQ(parent->transform()->childCount(), 2);
  EXPECT_EQ(parent->transform()->child(1), next->transform());
  EXPECT_EQ(stage.takeCalls(), "");

  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "below.disable below.destroy");
  EXPECT_EQ(parent->transform()->childCount(), 1);
  EXPECT_THROW(doomed->name(), NullReference);
  EXPECT_THROW(witness->object()->name(), NullReference);
}

// All last calls of both components run inside destroyNow, before "gone". The component must
// outlive its own callback, which is still running at that point.
TEST_F(ObjectLifeTest, AnObjectMayDestroyItselfInItsOwnCallback) {
  class Suicidal : public Witness {
    void onFrame() override {
      destroyNow(object());
      // Goes to the stage directly, because note() would ask the object that is gone for its name.
      TestStage::note(object() ? "there" : "gone");
    }
  };
  const auto object = SceneObject::create("o");
  object->addComponent<Suicidal>();
  object->addComponent<Witness>();
  stage.frame();
  EXPECT_EQ(stage.takeCalls(),
            "o.wake o.enable o.wake o.enable o.start o.start o.disable o.disable o.destroy o.destroy gone");
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "");
  EXPECT_TRUE(stage.takeErrors().empty());
}

// It was not enabled yet, so it gets onDestroy without onDisable. The waking goes on with the next
// component although the list has changed under it.
TEST_F(ObjectLifeTest, AComponentThatDestroysItselfWhileWakingKeepsNobodyAsleep) {
  class Fleeting : public Witness {
    void onWake() override { destroyNow(this); }
  };
  const auto object = SceneObject::createAsleep("o");
  object->addComponent<Fleeting>();
  object->addComponent<Witness>();
  object->wake();
  EXPECT_EQ(TestStage::takeCalls(), "o.destroy o.wake o.enable");
}

// Tries to save a child in two ways, and neither keeps it alive.
TEST_F(ObjectLifeTest, NothingEscapesFromADestroyedTree) {
  class Saver : public Witness {
    // By now first has left the root, so child 0 is second. Moving it during the last calls is
    // refused with an error that names it.
    void onDestroy() override { object()->transform()->child(0)->setParent(nullptr); }
  };
  const auto root = SceneObject::create("root");
  const auto first = SceneObject::create("first", root->transform());
  const auto second = SceneObject::create("second", root->transform());
  first->addComponent<Witness>();
  second->addComponent<Witness>();
  root->addComponent<Saver>();
  stage.takeCalls();
  destroy(root);
  // Between destroy() and the end of the frame the move itself is accepted without an error, but
  // first is destroyed nevertheless, only later than the rest.
  first->transform()->setParent(nullptr);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "root.disable second.disable second.destroy first.disable first.destroy");
  EXPECT_THAT(stage.takeErrors(), ElementsAre(HasSubstr("second")));
  EXPECT_THROW(second->name(), NullReference);
  EXPECT_THROW(first->name(), NullReference);
}

// The object was off when the witness was added, so onWake did not run. What has not been set up
// has nothing to clean up.
TEST_F(ObjectLifeTest, WhatNeverWokeGetsNoOnDestroy) {
  const auto object = SceneObject::create("o");
  object->setActive(false);
  object->addComponent<Witness>();
  destroyNow(object);
  EXPECT_EQ(stage.takeCalls(), "");
}

// Both components are on the object until the frame ends, yet searches give only the young one,
// and the old one's end does not touch it.
TEST_F(ObjectLifeTest, AComponentMadeInTheSameFrameDoesNotMeetTheDestroyedOne) {
  const auto object = SceneObject::create("o");
  const auto old = object->addComponent<Witness>();
  destroy(old);
  EXPECT_EQ(object->component<Witness>(), nullptr);
  const auto young = object->addComponent<Witness>();
  EXPECT_EQ(object->component<Witness>(), young);
  stage.frame();
  EXPECT_EQ(object->components<Witness>().count(), 1);
  // An object cannot be without its transform: the call is refused with an error and changes
  // nothing.
  destroy(object->transform());
  EXPECT_THAT(stage.takeErrors(), ElementsAre(HasSubstr("transform")));
  EXPECT_TRUE(object->transform());
}

// Two frames of the stage stay below 0.05 s, the third gets there.
TEST_F(ObjectLifeTest, DestroyAfterSecondsWaitsForGameTime) {
  const auto object = SceneObject::create("o");
  destroy(object, 0.05f);
  stage.frames(2);
  EXPECT_TRUE(object);
  stage.frame();
  EXPECT_FALSE(object);
}

// Two children share the name "c", and the one that is off comes first, so each search shows
// whether it looks at objects that are off.
TEST_F(ObjectLifeTest, SearchesFollowTheHierarchy) {
  class Face {
   public:
    virtual ~Face() = default;
  };
  class Mask : public Component, public Face {};
  const auto a = SceneObject::create("a");
  const auto b = SceneObject::create("b", a->transform());
  const auto hidden = SceneObject::create("c", b->transform());
  hidden->setActive(false);
  const auto shown = SceneObject::create("c", b->transform());
  const auto hiddenMask = hidden->addComponent<Mask>();
  const auto shownMask = shown->addComponent<Mask>();

  // The search through the scene takes only active objects. A path may begin at any depth, but a
  // leading slash ties it to the top, where there is no b. The search from a transform also finds
  // what is off and so takes the first "c".
  EXPECT_EQ(SceneObject::find("c"), shown);
  EXPECT_EQ(SceneObject::find("b/c"), shown);
  EXPECT_EQ(SceneObject::find("/a/b/c"), shown);
  EXPECT_EQ(SceneObject::find("/b/c"), nullptr);
  EXPECT_EQ(a->transform()->find("b/c"), hidden->transform());

  // One can search for a class that is no component. The cast is needed as the Face part of a Mask
  // has an address of its own.
  EXPECT_EQ(a->componentInChildren<Face>(), static_cast<Face*>(shownMask.get()));
  EXPECT_EQ(a->componentsInChildren<Face>(true).count(), 2);
  EXPECT_EQ(a->componentInChildren<Mask>(true), hiddenMask);
  EXPECT_EQ(shown->componentInParents<Transform>(), shown->transform());
  // The object itself counts as the first of its parents: c, b and a make 3.
  EXPECT_EQ(shown->componentsInParents<Transform>().count(), 3);

  hidden->setTag("gate");
  // The search for one object gives the hidden one here, while the list below leaves it out.
  EXPECT_EQ(SceneObject::findByTag("gate"), hidden);
  b->setTag("gate");
  EXPECT_THAT(SceneObject::findAllByTag("gate"), ElementsAre(b));
}

// References to objects inside the cloned tree must lead to their copies, and those to objects
// outside must stay as they are, in plain fields as well as in lists and maps.
TEST_F(ObjectLifeTest, ACloneLeadsToItsOwnPartsAndSharesTheRest) {
  class Link : public Witness {
   public:
    Ptr<Transform> target;
    List<Ptr<SceneObject>> others;
    OrderedMap<std::string, Ptr<Object>> named;
    Delegate<void()> listener;
    int number = 0;
  };
  registerComponent<Link>("Link")
      .field("target", &Link::target)
      .field("others", &Link::others)
      .field("named", &Link::named)
      .field("listener", &Link::listener)
      .field("number", &Link::number);
  // Is not registered itself; its fields reach the copy through the registration of its base.
  class Unknown : public Link {};

  const auto outside = SceneObject::create("outside");
  const auto root = SceneObject::createAsleep("root");
  const auto child = SceneObject::create("child", root->transform());
  child->transform()->setLocalPosition({1, 2, 3});
  const auto link = root->addComponent<Unknown>();
  link->target = child->transform();
  link->others = {root, outside};
  link->named = {{"child", child}, {"outside", outside}};
  link->listener = [] {};
  link->number = 7;
  // The copy keeps this flag, so it notes its wake but no enable. It does wake, as its new parent
  // is awake, while the original sleeps on.
  link->setEnabled(false);

  const auto copy = root->clone(outside->transform());
  EXPECT_EQ(copy->name(), "root(Clone)");
  EXPECT_EQ(copy->transform()->parent(), outside->transform());
  EXPECT_EQ(stage.takeCalls(), "root(Clone).wake");
  const auto copied = copy->component<Link>();
  ASSERT_TRUE(copied);
  EXPECT_EQ(copied->number, 7);
  EXPECT_EQ(copied->target, copy->transform()->child(0));
  // The link to root itself has become one to the copy.
  EXPECT_THAT(copied->others, ElementsAre(copy, outside));
  EXPECT_EQ(copied->named.at("child"), copied->target->object());
  EXPECT_EQ(copied->named.at("outside"), outside);
  EXPECT_FALSE(copied->listener) << "who listens to the original hears of the copy";
  EXPECT_EQ(copied->target->localPosition(), Vector3(1, 2, 3));
  EXPECT_TRUE(root->isAsleep());
}

// The text reaches a method that takes one and is dropped for a method without parameters.
TEST_F(ObjectLifeTest, MessagesReachRegisteredMethodsByName) {
  class Hears : public Witness {
   public:
    void onResult(const std::string& text) { note(text); }
    void onNothing() { note("nothing"); }
  };
  registerComponent<Hears>("Hears").method("onResult", &Hears::onResult).method("onNothing", &Hears::onNothing);
  SceneObject::create("root")->addComponent<Hears>();
  stage.takeCalls();
  SceneObject::sendMessage("root", "onResult", "true");
  SceneObject::sendMessage("root", "onNothing", "ignored");
  EXPECT_EQ(stage.takeCalls(), "root.true root.nothing");
  // An unknown method and an unknown object each leave one line in the log and throw nothing, so a
  // message from outside cannot break the caller.
  SceneObject::sendMessage("root", "onOther", "");
  SceneObject::sendMessage("nobody", "onResult", "");
  EXPECT_EQ(stage.takeLog().size(), 2u);
}

// Each changing call throws before it changes anything, so the object is still active after the
// thread has been joined.
TEST_F(ObjectLifeTest, OnlyTheMainThreadChangesObjects) {
  const auto object = SceneObject::create("o");
  std::thread([&] {
    EXPECT_THROW(SceneObject::create("x"), InvalidOperation);
    EXPECT_THROW(object->setActive(false), InvalidOperation);
    EXPECT_THROW(object->transform()->setPosition({}), InvalidOperation);
    EXPECT_THROW(destroy(object), InvalidOperation);
  }).join();
  EXPECT_TRUE(object->isActive());
}

// Everybody hears of the quitting before the first object is switched off, so in onApplicationQuit
// all others are still there. Kept objects come after those of the scene, though this one was made
// first.
TEST_F(ObjectLifeTest, QuittingComesBeforeTheEndOfEverything) {
  class Quits : public Witness {
    void onApplicationQuit() override { note("quit"); }
    void onApplicationPause(bool paused) override { note(paused ? "pause" : "resume"); }
  };
  const auto kept = SceneObject::create("kept");
  SceneSet::keep(kept);
  kept->addComponent<Quits>();
  SceneObject::create("o")->addComponent<Quits>();
  stage.takeCalls();
  Engine::pause(true);
  Engine::quit();
  // quit() is only a request; the next frame carries it out.
  EXPECT_FALSE(Engine::hasQuit());
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "o.pause kept.pause o.quit kept.quit o.disable o.destroy kept.disable kept.destroy");
  EXPECT_TRUE(Engine::hasQuit());
}

}  // namespace
}  // namespace engine
