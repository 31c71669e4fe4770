/*
 * Plays a small state machine on a model with one bone and checks states, poses, clip calls and
 * root motion against reckoned times. The fixture loads clips and a controller from text, and the
 * tests then ask for states, let frames pass and read the result through state() or the leg. A
 * play only leaves a request, which the next evaluation carries out before time is added, so a
 * test has to run a frame or update(0) before it looks. Smaller components stand in for game code
 * that is called back by the animator or asks it to play.
 */
#include "engine/animation/Animator.h"

#include <gtest/gtest.h>

#include "engine/animation/AnimationStage.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/ClipAnimation.h"
#include "engine/assets/Template.h"
#include "engine/render/shapes/MeshRenderer.h"

namespace engine {
namespace {

/// A soldier with clips of one second, but for "run", which takes two.
class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() {
    Ear::add();
    stage.file("idle.clip", "loop: true\n");
    // The tests reckon with these numbers: 2 units of way and 45 degrees of leg a second, calls at
    // 0 and at 1 second, so that half a second is 0.25 of the state.
    run = stage.file("run.clip",
                     "length: 2\nmove: [0, 0, 4]\nbones: {leg: {rot: {0: [0, 0, 0], 2: [90, 0, 0]}}}\n"
                     "events:\n  - {time: 0, method: PlayAudio, text: left}\n"
                     "  - {time: 1, method: PlayAudio, text: right}\n");
    stage.file("hit.clip", "bones: {leg: {pos: [1, 0, 0]}}\n");
    // The clips it names with $ are added before it, since loading follows at once. A layer begins
    // in its first state, and the first layer goes by the name Base.
    controller = stage.file<AnimatorController>("soldier.controller", R"(
controller: soldier
parameters: {Shut: bool, Pace: 1.0}
states:
  idle: {clip: $idle.clip}
  run: {clip: $run.clip, loop: true}
  run_in: {clip: $hit.clip, next: run, fade: 0.5}
  shut: {clip: $hit.clip, next: idle, when: {Shut: true}}
  push: {clip: $run.clip, speedBy: Pace}
layers:
  - {name: Hits, weight: 0.5, states: {none: {}, hit: {clip: $hit.clip}}}
)");
    model = SceneObject::create("soldier");
    leg = SceneObject::create("leg", model->transform())->transform();
    model->addComponent<Ear>();
    animator = model->addComponent<Animator>();
    animator->setController(controller);
  }
  // An error left untaken fails the test, so one that provokes errors has to take them itself.
  ~AnimatorTest() override { EXPECT_EQ(stage.takeErrors(), std::vector<std::string>()); }

  /// "run 0.50": the state of the first layer, and the one that is faded to.
  std::string state(int layer = 0) const {
    std::string text;
    // Without a fade the next state matches none of the names and adds nothing; an animator
    // without states gives an empty text.
    for (const AnimatorStateInfo& info : {animator->currentState(layer), animator->nextState(layer)}) {
      for (const char* name : {"idle", "run", "run_in", "shut", "push", "none", "hit"}) {
        if (info.isName(name)) text += concat(text.empty() ? "" : " > ", name, " ", fixedText(info.normalizedTime, 2));
      }
    }
    return text;
  }

  AnimationStage stage;
  Ptr<AnimationClip> run;
  Ptr<AnimatorController> controller;
  Ptr<SceneObject> model;
  Ptr<Transform> leg;
  Ptr<Animator> animator;
};

TEST_F(AnimatorTest, APlayTakesEffectAtTheNextEvaluation) {
  stage.frame(0.25);
  EXPECT_EQ(state(), "idle 0.25");
  animator->play("run", 0, 0.5f);
  EXPECT_EQ(state(), "idle 0.25");
  // Evaluates without letting time pass, so a pending play shows exactly its starting point.
  animator->update(0);
  EXPECT_EQ(state(), "run 0.50");
  stage.frame(0.5);
  EXPECT_EQ(state(), "run 0.75");
  stage.frame(1);
  EXPECT_EQ(state(), "run 1.25") << "time runs on beyond 1";

  animator->play("dance");
  animator->play("run", 7);
  animator->play("Base.idle");
  stage.frame(0.5);
  EXPECT_EQ(state(), "idle 0.50") << "unknown states change nothing, a full path names one";
  EXPECT_TRUE(animator->hasState(nameHash("Hits.hit"), 1));
  EXPECT_FALSE(animator->hasState("hit"));
}

TEST_F(AnimatorTest, AFadeLastsItsPartOfTheOldState) {
  animator->play("run");
  animator->update(0);
  animator->crossFade("idle", 0.25f);
  // The fade takes 0.25 of run's 2 seconds, so 0.5. After half of it run stands at 0.125, printed
  // as 0.12, and idle, one second long, at 0.25.
  stage.frame(0.25);
  EXPECT_EQ(state(), "run 0.12 > idle 0.25");
  EXPECT_TRUE(animator->isInTransition());
  stage.frame(0.25);
  EXPECT_EQ(state(), "idle 0.50") << "a quarter of two seconds is over";
}

TEST_F(AnimatorTest, TheReportedLengthTimesTheSpeedIsTheLengthOfTheState) {
  animator->play("push");
  animator->speed = 4;
  animator->setFloat("Pace", -0.5f);
  animator->update(0);
  // The clip's 2 seconds at a pace of 0.5 last 4. The speed of 4 brings the reported length down
  // to 1, and 1 * 4 gives the 4 back.
  EXPECT_FLOAT_EQ(animator->currentState().length * animator->speed, 4);
  // 0.5 seconds * 4 * -0.5 is -1 second, half of the clip.
  animator->update(0.5f);
  EXPECT_FLOAT_EQ(animator->currentState().normalizedTime, -0.5f) << "below 0 it runs backwards";
  animator->speed = 0;
  stage.frame(1);
  EXPECT_FLOAT_EQ(animator->currentState().normalizedTime, -0.5f);
}

TEST_F(AnimatorTest, StatesLeadOn) {
  animator->play("run_in");
  stage.frame(0.9);
  stage.frame(0.2);
  // The end at 1.0 is passed, but the next state begins only a frame later, so code that polls for
  // 1 or more gets its chance.
  EXPECT_EQ(state(), "run_in 1.10") << "who waits for the end must see it";
  stage.frame(0.2);
  // Run counts from the end of run_in, not from this frame: 0.3 of its 2 seconds. The fade is over
  // at 1.5, so at 1.6 run is left alone with 0.6 / 2.
  EXPECT_EQ(state(), "run_in 1.30 > run 0.15") << "no time is lost";
  stage.frame(0.3);
  EXPECT_EQ(state(), "run 0.30");

  animator->setBool("Shut", true);
  stage.frame(0.1);
  EXPECT_EQ(state(), "shut 0.10");
  stage.frame(0.1);
  EXPECT_EQ(state(), "shut 0.20") << "the condition brings it there once";
  stage.frame(1);
  stage.frame(0.1);
  stage.frame(0.1);
  // Shut ended at 1.0, and idle has been given the 0.4 seconds since then.
  EXPECT_EQ(state(), "idle 0.40") << "and not again while it holds";
  animator->setBool("Shut", false);
  // The animator must evaluate once with the condition false, or it would not see it come true
  // anew.
  stage.frame(0.1);
  animator->setBool("Shut", true);
  stage.frame(0.1);
  EXPECT_EQ(state(), "shut 0.10");
}

TEST_F(AnimatorTest, OnlyAnInactiveModelForgetsItsState) {
  animator->play("run");
  stage.frame(0.5);
  animator->setEnabled(false);
  stage.frame(0.5);
  EXPECT_EQ(state(), "run 0.25");
  animator->setEnabled(true);
  stage.frame(0.5);
  EXPECT_EQ(state(), "run 0.50");

  model->setActive(false);
  // A play asked for while the model is inactive is lost: switching it on starts at the first
  // state.
  animator->play("run");
  stage.frame(0.5);
  model->setActive(true);
  stage.frame(0.5);
  EXPECT_EQ(state(), "idle 0.50");

  animator->play("run");
  stage.frame(0.5);
  animator->setEnabled(false);
  model->setActive(false);
  model->setActive(true);
  EXPECT_EQ(state(), "idle 0.00") << "also while it is disabled";
}

/// Begins to run as soon as it is switched on.
class Eager : public Component {
 public:
  void onEnable() override {
    if (const auto animator = object()->component<Animator>()) animator->play("run");
  }
};

// Eager was added first, so its play comes before the animator's own start, which must not wipe it
// out.
TEST_F(AnimatorTest, WhoIsSwitchedOnBeforeTheAnimatorCanAskItToPlay) {
  model = SceneObject::create("soldier");
  model->addComponent<Eager>();
  animator = model->addComponent<Animator>();
  animator->setController(controller);
  model->setActive(false);
  model->setActive(true);
  stage.frame(0.5);
  EXPECT_EQ(state(), "run 0.25");
}

TEST_F(AnimatorTest, OutOfSightTheBonesOrEverythingRests) {
  const auto renderer = SceneObject::create("mesh", model->transform())->addComponent<MeshRenderer>();
  // The renderer came after the controller was set, hence the new binding before sight is tested.
  animator->rebind();
  animator->play("run");
  renderer->setSeen(false);
  animator->cullingMode = CullingMode::CullUpdateTransforms;
  stage.frame(1);
  EXPECT_EQ(state(), "run 0.50");
  EXPECT_EQ(leg->localRotation(), Rotation::identity);
  animator->cullingMode = CullingMode::CullCompletely;
  stage.frame(0.5);
  EXPECT_EQ(state(), "run 0.50");
  renderer->setSeen(true);
  stage.frame(0.5);
  EXPECT_EQ(state(), "run 0.75");
  // The half second under CullCompletely did not count: 1 + 0.5 seconds are 0.75 of the clip, and
  // so of 90 degrees.
  EXPECT_NEAR(leg->localEulerAngles().x, 67.5f, 0.01f);
}

TEST_F(AnimatorTest, ClipsCallTheComponentsOfTheModel) {
  animator->play("run");
  stage.frame(0.5);
  EXPECT_EQ(stage.takeCalls(), "left") << "a call at the very beginning counts";
  stage.frame(0.5);
  EXPECT_EQ(stage.takeCalls(), "right");
  stage.frame(0.5);
  EXPECT_EQ(stage.takeCalls(), "");
  // From 1.5 to 3.5 seconds the loop passes its start at 2 and its middle at 3.
  stage.frame(2);
  EXPECT_EQ(stage.takeCalls(), "left right") << "a long frame leaves none out";

  run->addEvent({.time = 0.5f, .method = "PlayAudio", .text = "rattle"});
  animator->rebind();
  EXPECT_EQ(state(), "idle 0.00");
  animator->play("run");
  stage.frame(1);
  EXPECT_EQ(stage.takeCalls(), "left rattle right");

  run->setEvents(
      {{.time = 0, .method = "PlayAudio", .text = "bye"}, {.time = 0, .method = "PlayAudio", .text = "left"}});
  animator->play("run");
  // With this reference gone, the test no longer keeps the model while its own clip ends it. The
  // second call at time 0 must then be left out.
  model = nullptr;
  stage.frame(1);
  EXPECT_EQ(stage.takeCalls(), "bye") << "a call may end the model";
}

// Blink sends the model back to the start of idle, where the same call stands again. If it were
// made again within the same evaluation, the frame would not come to an end.
TEST_F(AnimatorTest, ACallThatBeginsTheModelAnewIsMadeOnceAFrame) {
  AssetStore::load<AnimationClip>("idle.clip")->addEvent({.time = 0, .method = "PlayAudio", .text = "blink"});
  animator->rebind();
  stage.frames(2);
  EXPECT_EQ(stage.takeCalls(), "blink blink");
}

TEST_F(AnimatorTest, ATemplateBringsItsController) {
  const auto soldier = stage.file<Template>("soldier.prefab", R"(
object: soldier
components: [{Animator: {controller: $soldier.controller, cullingMode: CullCompletely, speed: 2}}]
children: [{object: leg}]
)");
  animator = soldier->create()->component<Animator>();
  EXPECT_EQ(animator->cullingMode, CullingMode::CullCompletely);
  animator->play("run");
  stage.frame(0.5);
  EXPECT_EQ(state(), "run 0.50");
  EXPECT_NEAR(animator->transform()->child(0)->localEulerAngles().x, 45, 0.01f);
}

/// Takes the root motion.
class Rider : public Component {
 public:
  void onAnimatorMove() override { way += object()->component<Animator>()->deltaPosition(); }
  Vector3 way;
};

TEST_F(AnimatorTest, ClipsCarryTheModel) {
  model->transform()->setEulerAngles({0, 90, 0});
  animator->play("run");
  // With the model turned by 90 degrees, the clip's way along z becomes way along x: half a second
  // at 2 units.
  stage.frame(0.5);
  EXPECT_EQ(model->transform()->position(), Vector3(1, 0, 0));
  stage.frame(2);
  EXPECT_EQ(model->transform()->position(), Vector3(5, 0, 0)) << "each round goes on where the last one ended";

  const auto rider = model->addComponent<Rider>();
  // A component with onAnimatorMove gets the motion, and the transform is left to it.
  stage.frame(0.5);
  EXPECT_EQ(model->transform()->position(), Vector3(5, 0, 0));
  EXPECT_EQ(rider->way, Vector3(1, 0, 0));
  destroyNow(rider);
  animator->rootMotion = false;
  stage.frame(0.5);
  EXPECT_EQ(model->transform()->position(), Vector3(5, 0, 0));
  // Without root motion the way is still reckoned and can be read, it is just not applied.
  EXPECT_EQ(animator->deltaPosition(), Vector3(1, 0, 0));
}

TEST_F(AnimatorTest, NoWayIsLostBetweenTwoStates) {
  animator->setController(stage.file<AnimatorController>(
      "march.controller", "controller: march\nstates: {a: {clip: $run.clip, next: b}, b: {clip: $run.clip, next: a}}\n"));
  // Steps of 0.3 do not divide the 2 seconds of a state, so changes fall inside a frame and the
  // parts on both sides have to count: 6 seconds * 2 = 12.
  stage.frames(20, 0.3);
  EXPECT_NEAR(model->transform()->position().z, 12, 0.01f) << "two metres a second";
}

TEST_F(AnimatorTest, LayersAndFadesMixTheirPoses) {
  animator->play("hit", 1);
  stage.frame(0.1);
  // The second layer has a weight of 0.5 and the first does not move the leg, which leaves half of
  // 1.
  EXPECT_EQ(leg->localPosition(), Vector3(0.5f, 0, 0));
  animator->setLayerWeight(1, 1);
  stage.frame(0.1);
  EXPECT_EQ(leg->localPosition(), Vector3(1, 0, 0));
  animator->play("none", 1);
  stage.frame(0.1);
  EXPECT_EQ(leg->localPosition(), Vector3::zero) << "what nobody moves any more goes back";
  leg->setLocalPosition({0, 3, 0});
  stage.frame(0.1);
  EXPECT_EQ(leg->localPosition(), Vector3(0, 3, 0)) << "and is then free";
}

TEST_F(AnimatorTest, AnOverrideControllerExchangesClips) {
  stage.file("slow.clip", "length: 8\n");
  const auto other =
      stage.file<AnimatorController>("guard.controller", "base: $soldier.controller\nclips: {run: $slow.clip}\n");
  animator->setController(other);
  animator->play("run");
  animator->update(4);
  EXPECT_EQ(state(), "run 0.50");
  List<std::string> names;
  for (const auto& clip : other->clips()) names.add(clip->name());
  // A clip is listed once, though hit serves several states, and the exchanged one stands in the
  // place of run.
  EXPECT_EQ(names, (List<std::string>{"idle", "slow", "hit"}));

  other->setBase(nullptr);
  stage.frame();
  EXPECT_EQ(state(), "");
  EXPECT_FALSE(animator->hasState("run"));
  // A chain of bases that leads back to itself would have no end, so it is refused.
  EXPECT_THROW(controller->setBase(controller), InvalidArgument);
}

TEST_F(AnimatorTest, AControllerThatLeadsNowhereSaysSo) {
  stage.file<AnimatorController>("broken.controller", "states: {a: {next: b, speed: fast, when: {Open: true}}}\n");
  const auto errors = stage.takeErrors();
  ASSERT_EQ(errors.size(), 3u);
  EXPECT_NE(errors[0].find("broken.controller:1"), std::string::npos) << errors[0];
  EXPECT_NE(errors[1].find("there is no parameter \"Open\""), std::string::npos) << errors[1];
  EXPECT_NE(errors[2].find("there is no next state \"b\""), std::string::npos) << errors[2];
}

TEST_F(AnimatorTest, ASingleClipNeedsNoStates) {
  const auto flag = leg->object()->addComponent<ClipAnimation>();
  flag->clips = {stage.file("wave.clip", "length: 4\nbones: {.: {pos: {0: [0, 0, 0], 4: [4, 0, 0]}}}\n")};
  EXPECT_FALSE(flag->play("run"));
  EXPECT_TRUE(flag->play("wave"));
  // Half of 4 seconds. The bone "." is the object that carries the component, so a second later it
  // stands at 2 + 1 = 3; two more would make 5, but a clip that does not loop stops at its end.
  flag->setNormalizedTime(0.5f);
  stage.frame(1);
  EXPECT_EQ(leg->localPosition(), Vector3(3, 0, 0));
  stage.frame(2);
  EXPECT_EQ(leg->localPosition(), Vector3(4, 0, 0));
  EXPECT_FALSE(flag->isPlaying());
  flag->play("wave");
  // Moved away from the end first, so that the check below cannot pass on the old position.
  leg->setLocalPosition({});
  flag->setNormalizedTime(1);
  stage.frame();
  EXPECT_EQ(leg->localPosition(), Vector3(4, 0, 0)) << "a clip may be put at its end";
}

}  // namespace
}  // namespace engine
