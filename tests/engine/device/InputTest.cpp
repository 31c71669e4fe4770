#include "engine/device/Input.h"

#include <gtest/gtest.h>

#include "engine/device/DebugGui.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "engine/testing/TestStage.h"

using namespace engine;

namespace {

/// What a frame sees of the touches, in short.
std::string nextFrame() {
  Input::beginFrame();
  std::string seen;
  for (const Touch& touch : Input::touches()) {
    seen += concat(touch.finger, "BMSEC"[static_cast<int>(touch.phase)], touch.position.x, "+", touch.delta.x, " ");
  }
  return seen;
}

TEST(Input, TouchesPassThroughTheirPhases) {
  const TestStage stage;
  using enum TouchPhase;
  Input::touch(1, Began, {10, 0});
  EXPECT_EQ(nextFrame(), "1B10+0 ");
  EXPECT_EQ(nextFrame(), "1S10+0 ");
  Input::touch(1, Moved, {13, 0});
  Input::touch(2, Began, {50, 0});
  Input::touch(1, Moved, {15, 0});
  EXPECT_EQ(nextFrame(), "1M15+5 2B50+0 ");
  Input::touch(1, Ended, {16, 0});
  Input::touch(7, Moved, {16, 0});
  EXPECT_EQ(nextFrame(), "1E16+1 2S50+0 ");
  EXPECT_EQ(nextFrame(), "2S50+0 ");
}

TEST(Input, NothingIsSwallowedWithinOneFrame) {
  const TestStage stage;
  using enum TouchPhase;
  Input::touch(1, Began, {1, 0});
  Input::touch(1, Moved, {2, 0});
  Input::touch(1, Ended, {2, 0});
  Input::touch(1, Began, {9, 0});
  Input::press(Key::Space);
  Input::release(Key::Space);
  EXPECT_EQ(nextFrame(), "1B1+0 ");
  EXPECT_TRUE(Input::isHeld(Key::Space) && Input::wentDown(Key::Space) && !Input::wentUp(Key::Space));
  EXPECT_EQ(nextFrame(), "1M2+1 ");
  EXPECT_TRUE(!Input::isHeld(Key::Space) && !Input::wentDown(Key::Space) && Input::wentUp(Key::Space));
  EXPECT_EQ(nextFrame(), "1E2+0 ");
  EXPECT_FALSE(Input::wentUp(Key::Space));
  EXPECT_EQ(nextFrame(), "1B9+0 ");
}

TEST(Input, WheelAndTypedTextLastOneFrame) {
  const TestStage stage;
  Input::turn("Mouse ScrollWheel", 0.1f);
  Input::type("a");
  Input::type("三");
  Input::moveMouse({3, 4});
  EXPECT_EQ(Input::axis("Mouse ScrollWheel"), 0);
  Input::beginFrame();
  EXPECT_EQ(Input::axis("Mouse ScrollWheel"), 0.1f);
  EXPECT_EQ(Input::typedText(), "a三");
  Input::beginFrame();
  EXPECT_EQ(Input::axis("Mouse ScrollWheel"), 0);
  EXPECT_EQ(Input::typedText(), "");
  EXPECT_EQ(Input::mousePosition(), Vector2(3, 4));

  Input::touch(7, TouchPhase::Began, {5, 6});
  Input::touch(8, TouchPhase::Began, {9, 9});
  Input::beginFrame();
  EXPECT_EQ(Input::mousePosition(), Vector2(5, 6)) << "the mouse goes with the first finger";
}

class Watcher : public Component {
 public:
  void onFrame() override { sawKey = Input::wentDown(Key::Escape); }
  void onDebugGui() override { DebugGui::label("here"); }
  bool sawKey = false;
};

TEST(Input, IsThereBeforeTheComponentsLook) {
  TestStage stage;
  const auto watcher = SceneObject::create()->addComponent<Watcher>();
  Input::press(Key::Escape);
  stage.frame();
  EXPECT_TRUE(watcher->sawKey);
  stage.frame();
  EXPECT_FALSE(watcher->sawKey);
  EXPECT_EQ(DebugGui::controls().count(), 1);
}

TEST(DebugGui, AnswersWhatTheTestDoes) {
  const TestStage stage;
  const auto ask = [](bool flag, float speed) {
    DebugGui::beginFrame();
    const DebugGui::Group window(DebugGui::Kind::Window, "Camera", {0, 0, 200, 100});
    DebugGui::label("Speed");
    flag = DebugGui::toggle("Follow", flag);
    return concat(DebugGui::button("Reset"), " ", flag, " ", DebugGui::slider("Speed", speed, 0, 10));
  };
  EXPECT_EQ(ask(false, 5), "False False 5");
  DebugGui::click("Reset");
  DebugGui::click("Follow");
  DebugGui::enter("Speed", "12");
  EXPECT_EQ(ask(false, 5), "True True 10");
  EXPECT_EQ(ask(true, 5), "False True 5");
  ASSERT_EQ(DebugGui::controls().count(), 5);
  EXPECT_EQ(DebugGui::controls()[4].depth, 1);
}

}  // namespace
