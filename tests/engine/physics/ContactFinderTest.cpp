/*
 * Checks which trigger calls the colliders of a small scene receive from one fixed step to the
 * next. Every object made by the fixture carries a component that notes its calls in the stage,
 * and step() runs one frame and takes those notes as a single string. Tests change a collider,
 * call step() and compare. Since taking the notes empties them, a step whose result is dropped
 * serves to clear the ground for the next one.
 */
#include "engine/physics/ContactFinder.h"

#include <gtest/gtest.h>

#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

using namespace engine;

namespace {

// Notes read "zone+hero": the object that was called, then + for enter, = for stay or - for exit,
// then the other one.
class Witness : public Component {
 public:
  void onTriggerEnter(const Ptr<Collider>& other) override { note("+", other); }
  void onTriggerStay(const Ptr<Collider>& other) override { note("=", other); }
  void onTriggerExit(const Ptr<Collider>& other) override { note("-", other); }

 private:
  void note(const char* what, const Ptr<Collider>& other) {
    TestStage::note(object()->name() + what + other->object()->name());
  }
};

class Contacts : public testing::Test {
 protected:
  Contacts() {
    registerPhysics();
    // The three pointers stay null until this builder has run, which is why the constructor opens
    // the scene and runs a frame before any test body.
    SceneSet::addSource([this](const std::string&) -> SceneSet::Builder {
      return [this](Scene& scene) {
        zone = make("zone", {0, 0, 0});
        zone->isTrigger = true;
        hero = make("hero", {5, 0, 0});
        ground = make("ground", {0, -0.5f, 0});
        for (const auto& one : {zone, hero, ground}) scene.add(one->object());
      };
    });
    SceneSet::open("yard");
    stage.frame();
  }
  // Created asleep, so that a caller can still set isTrigger before the collider takes part.
  static Ptr<Collider> make(const std::string& name, const Vector3& position) {
    const auto object = SceneObject::createAsleep(name);
    object->transform()->setPosition(position);
    object->addComponent<Witness>();
    return object->addComponent<BoxCollider>();
  }
  /// What happens in the next fixed step.
  std::string step() {
    stage.frame(0.02);
    return TestStage::takeCalls();
  }

  TestStage stage;
  Ptr<Collider> zone, hero, ground;
};

TEST_F(Contacts, EnterStayAndLeave) {
  // Zone and ground overlap from the start, yet no call comes as long as neither moves.
  EXPECT_EQ(step(), "") << "what stood there when the scene was loaded";
  hero->transform()->setPosition({0.5f, 0, 0});
  EXPECT_EQ(step(), "zone+hero hero+zone");
  EXPECT_EQ(step(), "zone=hero hero=zone");
  hero->transform()->setPosition({5, 0, 0});
  EXPECT_EQ(step(), "zone-hero hero-zone");
  EXPECT_EQ(step(), "");
  zone->transform()->setPosition({0, 0, 0.1f});
  EXPECT_EQ(step(), "zone+ground ground+zone") << "a zone that moves meets the ground";
}

TEST_F(Contacts, BeginAtOnceForWhatIsMadeLater) {
  const auto trap = make("trap", {5, 0, 0});
  trap->isTrigger = true;
  trap->object()->wake();
  EXPECT_EQ(step(), "hero+trap trap+hero") << "though neither has moved";
}

TEST_F(Contacts, TakeNoLeaveWhenSwitchedOff) {
  hero->transform()->setPosition({0.5f, 0, 0});
  step();
  // Disabling drops the contact without an exit call, so enabling again begins with enter, not
  // stay.
  hero->setEnabled(false);
  EXPECT_EQ(step(), "");
  hero->setEnabled(true);
  EXPECT_EQ(step(), "zone+hero hero+zone");
  hero->setEnabled(false);
  hero->setEnabled(true);
  EXPECT_EQ(step(), "zone+hero hero+zone") << "off and on again between two steps";
  // Unlike disabling, ceasing to be a trigger does end the contact with exit calls.
  zone->isTrigger = false;
  EXPECT_EQ(step(), "zone-hero hero-zone");
  zone->isTrigger = true;
  step();
  destroyNow(hero->object());
  EXPECT_EQ(step(), "");
}

TEST_F(Contacts, ReachNobodyWhoLeftTheirPlaceForAMoment) {
  // Moves whoever enters away during the call. Witness was added to the zone earlier and has noted
  // the enter by then, but the hero's own call must be dropped, and no exit may follow.
  class Pool : public Component {
    void onTriggerEnter(const Ptr<Collider>& other) override {
      other->object()->setActive(false);
      other->transform()->setPosition({50, 0, 0});
      other->object()->setActive(true);
    }
  };
  zone->object()->addComponent<Pool>();
  hero->transform()->setPosition({0.5f, 0, 0});
  EXPECT_EQ(step(), "zone+hero") << "the hero stands elsewhere by now";
  EXPECT_EQ(step(), "");
}

}  // namespace
