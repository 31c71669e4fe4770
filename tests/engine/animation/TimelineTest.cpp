/*
 * Plays a timeline of two overlapping clips and checks when their behaviours are told to begin,
 * pause and end, and how their values are mixed. The director turns its time into weights and
 * hands these with the behaviours to the track's mixer, which sets the height of the bound object.
 * When the timeline ends, is stopped or is destroyed, the mixer's onDestroy puts the object back.
 */
#include <gtest/gtest.h>

#include "engine/animation/AnimationStage.h"
#include "engine/animation/TimelineDirector.h"

namespace engine {
namespace {

/// What a clip contributes: a height.
class Height : public TimelineBehaviour {
 public:
  void onPlay() override { TestStage::note(concat("play", value)); }
  void onPause() override { TestStage::note(concat("pause", value)); }
  void onDestroy() override { TestStage::note(concat("end", value)); }
  float value = 0;
};
class HeightClip : public TimelineClipOf<Height> {};

/// Lifts the bound object and puts it back.
class HeightMixer : public TimelineBehaviour {
 public:
  // The bound object is kept here because onDestroy is not given it.
  void onMix(std::span<const Input> inputs, const Ptr<Object>& bound) override {
    lifted_ = as<SceneObject>(bound);
    float height = 0;
    for (const Input& input : inputs) height += input.weight * as<Height>(input.behaviour)->value;
    if (lifted_) lifted_->transform()->setPosition({0, height, 0});
  }
  // No mix of these clips gives -1, so the tests can tell the putting back from an empty mix at 0.
  void onDestroy() override { lifted_->transform()->setPosition({0, -1, 0}); }

 private:
  Ptr<SceneObject> lifted_;
};
class HeightTrack : public TimelineTrack {
 public:
  Ptr<TimelineBehaviour> createMixer() override { return make<HeightMixer>(); }
};

class TimelineTest : public testing::Test {
 protected:
  TimelineTest() {
    // The file below names these types and fields, so they are registered before it is loaded.
    TypeBuilder<Height>("Height").field("value", &Height::value);
    TypeBuilder<HeightClip>("HeightClip").base<TimelineClip>().field("template", &HeightClip::original);
    TypeBuilder<HeightTrack>("HeightTrack").base<TimelineTrack>();
    lift = SceneObject::create("lift");
    director = SceneObject::create("director")->addComponent<TimelineDirector>();
    // The first clip runs from 1 to 3 and the second from 2 to 4; they blend during the second
    // they share.
    director->timeline = stage.file<Timeline>("scene.timeline", R"(
timeline: opening
tracks:
  - HeightTrack:
      name: lift
      clips:
        - HeightClip: {start: 1, length: 2, blendOut: 1, template: {value: 4}}
        - HeightClip: {start: 2, length: 2, blendIn: 1, template: {value: 8}}
)");
    // The key is the name of the track, which is how the track comes to its object.
    director->bindings["lift"] = lift;
  }
  ~TimelineTest() override { EXPECT_EQ(stage.takeErrors(), std::vector<std::string>()); }
  float height() const { return lift->transform()->position().y; }

  AnimationStage stage;
  Ptr<SceneObject> lift;
  Ptr<TimelineDirector> director;
};

TEST_F(TimelineTest, ClipsPlayAndAreMixed) {
  EXPECT_DOUBLE_EQ(director->duration(), 4);
  director->play();
  stage.frame(0.5);
  EXPECT_EQ(height(), 0);
  EXPECT_EQ(stage.takeCalls(), "");
  stage.frame(0.5);
  EXPECT_EQ(height(), 4);
  EXPECT_EQ(stage.takeCalls(), "play4");
  stage.frame(1.25);
  // 2.25 is a quarter into the blend, which gives 3 + 2 = 5.
  EXPECT_EQ(height(), 4 * 0.75f + 8 * 0.25f);
  EXPECT_EQ(stage.takeCalls(), "play8");

  director->pause();
  stage.frame(1);
  EXPECT_DOUBLE_EQ(director->time(), 2.25);
  director->play();
  // At 3.25 the first clip is over. The second one was not begun anew by going on after the pause.
  stage.frame(1);
  EXPECT_EQ(stage.takeCalls(), "pause4");
  EXPECT_EQ(height(), 8);
  stage.frame(1);
  EXPECT_EQ(stage.takeCalls(), "pause8 end4 end8");
  EXPECT_EQ(height(), -1) << "the mixer puts back what it changed";
  EXPECT_FALSE(director->isPlaying());

  director->play();
  stage.frame(5);
  EXPECT_EQ(stage.takeCalls(), "play4 pause4 play8 pause8 end4 end8") << "a long frame leaves no clip out";
}

TEST_F(TimelineTest, EndsWhenItIsToldOrDestroyed) {
  director->timeline->holds = true;
  director->play();
  stage.frame(9);
  stage.frame(1);
  EXPECT_EQ(height(), 8) << "held at its end";
  director->stop();
  EXPECT_EQ(height(), -1);
  director->setTime(1.5);
  // Shows a moment without play(). 1.5 lies before the blend, so the first clip has its full
  // weight.
  director->evaluate();
  EXPECT_EQ(height(), 4);
  destroyNow(director->object());
  EXPECT_EQ(height(), -1);
}

}  // namespace
}  // namespace engine
