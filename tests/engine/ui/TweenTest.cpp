/*
 * Checks how tweens and springs run through time and what they do to their object. The probe
 * writes each factor it gets to the stage's log, and the finish callback writes there too, so a
 * line such as "75 100! finished" shows both values and order. Frames get a fixed length in
 * seconds, which makes the factors predictable. Calls that sample at once, such as play(),
 * toggle() and reset(), leave a note as well, before those of the next frames.
 */
#include <gtest/gtest.h>

#include "engine/scene/Clock.h"
#include "engine/ui/UiStage.h"
#include "engine/ui/tweens/TweenAlpha.h"
#include "engine/ui/tweens/TweenPosition.h"
#include "engine/ui/tweens/TweenRotation.h"
#include "engine/ui/tweens/UiSpringPosition.h"

namespace engine {
namespace {

/// Notes every factor that it is given, in hundredths, and an exclamation mark at the end.
class Probe : public Tween {
 public:
  void onUpdate(float factor, bool isFinished) override {
    TestStage::note(std::to_string(std::lround(factor * 100)) + (isFinished ? "!" : ""));
  }
};

class Tweens : public testing::Test {
 protected:
  Ptr<Probe> begin(float duration, float delay = 0) {
    // Beginning again on the same object takes over the probe that is there instead of adding a
    // second one, which the test of the time scale relies on.
    const auto tween = Tween::begin<Probe>(object, duration, delay);
    tween->onFinished->set([] { TestStage::note("finished"); });
    return tween;
  }
  std::string framesOf(double seconds, int count) {
    stage.frames(count, seconds);
    return TestStage::takeCalls();
  }

  UiStage stage;
  Ptr<SceneObject> object = SceneObject::create("object", stage.root->transform());
};

TEST_F(Tweens, PlayThereAndBackOnceEach) {
  const auto tween = begin(1);
  // Six frames of 0.25 are more than the four it needs; the last two must leave no note, since the
  // tween has switched itself off.
  EXPECT_EQ(framesOf(0.25, 6), "25 50 75 100! finished");
  EXPECT_FALSE(tween->enabled());

  tween->play(false);
  EXPECT_EQ(TestStage::takeCalls(), "100");
  EXPECT_EQ(framesOf(0.4, 3), "60 20 0! finished");
  // Where it stands is where it goes on from; there is nothing left to play.
  tween->play(false);
  EXPECT_EQ(framesOf(0.4, 2), "0 0! finished");
  tween->play(true);
  stage.frame(0.5);
  tween->toggle();
  // In order: play() samples 0, the frame of 0.5 leads to 50, toggle() samples the same 50 again,
  // and 0.25 backwards leads to 25.
  EXPECT_EQ(framesOf(0.25, 1), "0 50 50 25");
  tween->reset();
  EXPECT_EQ(TestStage::takeCalls(), "100") << "the start of going back";
}

TEST_F(Tweens, RefuseAMethodThatAScriptHasMadeUp) {
  const auto tween = begin(1);
  tween->method = static_cast<Tween::Method>(40);
  EXPECT_THROW(tween->reset(), InvalidArgument);
}

TEST_F(Tweens, WaitAsLongAsTheDelaySaysButNotAtTheEnd) {
  const auto tween = begin(1, 0.5f);
  EXPECT_EQ(framesOf(0.2, 2), "");
  // The third frame ends at 0.6, which is 0.1 past the delay of 0.5, and so gives 10.
  EXPECT_EQ(framesOf(0.2, 2), "10 30") << "only the rest of the frame counts";
  tween->setFactor(1);
  tween->reset();
  tween->setFactor(1);
  tween->play(true);
  // The 0 is from reset(), the first 100 from play(). The frame then finishes at once, without
  // waiting out the delay of 0.5 again.
  EXPECT_EQ(framesOf(0.02, 1), "0 100 100! finished");
}

TEST_F(Tweens, GoRoundOrThereAndBack) {
  const auto tween = begin(1);
  tween->style = Tween::Style::Loop;
  // The third step would reach 120 and goes on at 20. Back and forth, the last step runs from 20
  // down to 0 and up again to 20.
  EXPECT_EQ(framesOf(0.4, 4), "40 80 20 60");
  tween->style = Tween::Style::PingPong;
  EXPECT_EQ(framesOf(0.4, 4), "100 60 20 20");
  // From 20 upwards 440 more make 460. A round there and back is 200, so 60 is left on the way up.
  EXPECT_EQ(framesOf(4.4, 1), "60") << "even in one very long frame";
}

TEST_F(Tweens, MayEndTheirObjectWhenTheyAreThrough) {
  const auto tween = begin(1);
  tween->onFinished->set([this] { destroyNow(object); });
  tween->onFinished->add([] { TestStage::note("others"); }, true);
  // The first callback destroys the tween's own object. The second must run all the same, and the
  // next frame must find nothing to play.
  EXPECT_EQ(framesOf(1, 2), "100! others");
}

TEST_F(Tweens, FollowTheScaledTimeOnlyIfTold) {
  begin(1);
  Clock::setTimeScale(0);
  EXPECT_EQ(framesOf(0.5, 1), "50");
  // The note is 0 and not 100, as the tween has started again and scaled time stands still.
  begin(1)->ignoresTimeScale = false;
  EXPECT_EQ(framesOf(0.5, 1), "0");
}

TEST_F(Tweens, BendTheFactorByAMethodOrACurve) {
  const auto tween = begin(1);
  for (const auto method : {Tween::Method::Linear, Tween::Method::EaseIn, Tween::Method::EaseOut,
                            Tween::Method::EaseInOut, Tween::Method::BounceIn, Tween::Method::BounceOut}) {
    tween->method = method;
    tween->sample(0, false);
    tween->sample(0.25f, false);
    tween->sample(1, false);
  }
  // Three notes for each method: all keep 0 and 1 where they are and differ at 0.25, which easing
  // in holds back to 8 and easing out brings forward to 38.
  EXPECT_EQ(TestStage::takeCalls(), "0 25 100 0 8 100 0 38 100 0 15 100 0 3 100 0 47 100");
  tween->curve = Curve::linear(0, 1, 1, 3);
  tween->sample(0.5f, false);
  EXPECT_EQ(TestStage::takeCalls(), "200") << "a curve may overshoot";
}

TEST_F(Tweens, ChangeWhatTheyAreFor) {
  const auto move = tweenTo<TweenPosition>(object, 1, Vector3(10, 20, 0));
  stage.frame(0.5);
  EXPECT_EQ(object->transform()->localPosition(), Vector3(5, 10, 0));
  move->setEndToCurrentValue();
  EXPECT_EQ(move->to, Vector3(5, 10, 0));

  const auto turn = tweenTo<TweenRotation>(object, 1, Vector3(0, 0, 270));
  stage.frame(0.5);
  EXPECT_NEAR(object->transform()->localEulerAngles().z, 135, 0.01);
  turn->takesShortestTurn = true;
  // A frame without time applies the rotation again at the same half. The short way to 270 is -90,
  // half of that is -45, and this reads as 315.
  stage.frame(0);
  EXPECT_NEAR(object->transform()->localEulerAngles().z, 315, 0.01);

  const auto panel = object->addComponent<UiPanel>();
  const auto fade = tweenTo<TweenAlpha>(object, 0, 0.5f);
  EXPECT_EQ(panel->alpha(), 0.5f) << "without a duration it is there at once";
  EXPECT_FALSE(fade->enabled());
}

TEST_F(Tweens, CopiesPlayTheSameButCallNobodyElsesCallbacks) {
  const auto tween = object->addComponent<TweenPosition>();
  tween->to = {8, 0, 0};
  tween->duration = 2;
  tween->useType = Tween::InSight;
  tween->onFinished->add([] { TestStage::note("finished"); });
  const auto copy = object->clone()->component<TweenPosition>();
  // With the original off, a "finished" in the log could only come from the copy, which plays to
  // its end below.
  tween->setEnabled(false);
  EXPECT_EQ(copy->useType, Tween::InSight);
  stage.frame(1);
  EXPECT_EQ(copy->transform()->localPosition(), Vector3(4, 0, 0));
  EXPECT_EQ(framesOf(1, 2), "");
}

TEST_F(Tweens, SpringsComeToRestAtTheirTarget) {
  const auto spring = UiSpring::begin<UiSpringPosition>(object, {100, 0, 0}, 10);
  spring->onFinished = [] { TestStage::note("there"); };
  stage.frame(0.1);
  EXPECT_NEAR(object->transform()->localPosition().x, 100 * (1 - std::exp(-1.0)), 0.001);
  // After 1.1 seconds the formula still leaves about 0.002 to go, so the exact 100 shows that the
  // spring jumps the last bit.
  stage.frames(10, 0.1);
  EXPECT_EQ(object->transform()->localPosition(), Vector3(100, 0, 0));
  EXPECT_EQ(TestStage::takeCalls(), "there");
  EXPECT_FALSE(spring->enabled());

  // The root makes a unit of the world 375 units: the spring does not jump the last of them.
  UiSpring::begin<UiSpringPosition>(object, {0, 0, 0}, 10)->isInWorld = true;
  // The 0.09 units left are only about 0.0002 in the world, yet they must not be jumped. Four more
  // frames bring it close enough to land on the target exactly.
  stage.frames(7, 0.1);
  EXPECT_NEAR(object->transform()->localPosition().x, 100 * std::exp(-7.0), 0.01);
  stage.frames(4, 0.1);
  EXPECT_EQ(object->transform()->position(), Vector3());
}

}  // namespace
}  // namespace engine
