/*
 * Checks scroll views together with what works on them: dragging, gliding, springs, the wheel,
 * centering on a child and wrapping a short list into an endless one. Tests call fill() first,
 * which builds the list and resets the view, then send touches or the wheel through the stage and
 * run frames until the motion has died down. The view's y position is the measure: it rises as
 * later items come into sight, and the panel's clip offset runs against it so that the region
 * stays in place.
 */
#include <gtest/gtest.h>

#include "engine/ui/TouchStage.h"
#include "engine/ui/layout/UiCenterOnChild.h"
#include "engine/ui/layout/UiDragScrollView.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/layout/UiWrapContent.h"
#include "engine/ui/tweens/UiSpringPanel.h"

namespace engine {
namespace {

/// A vertical list of items of 100 x 100 in a view that is 300 high.
class Scrolling : public testing::Test {
 protected:
  void fill(int count) {
    view->movement = UiScrollView::Movement::Vertical;
    view->panel()->clip = UiPanel::Clip::Soft;
    view->panel()->baseRegion = {0, 0, 100, 308};
    content = stage.add<UiGrid>("content", view->transform());
    content->cellHeight = 100;
    content->perLine = 1;
    for (int i = 0; i < count; ++i) {
      const auto item = stage.addTouchable(std::to_string(i), {}, {100, 100}, content->transform());
      item->object()->addComponent<UiDragScrollView>();
    }
    content->layOut();
    // The reset has to follow layOut(), since it aligns the view by where the items lie. The
    // region of 308 has a soft edge of 4 above and below, which leaves 300 for three items.
    view->reset();
  }
  float y() const { return view->transform()->localPosition().y; }
  /// The finger goes over ten pixels first, which the view ignores.
  void drag(float way, int steps = 1) {
    stage.press({0, 0});
    stage.move({0, way > 0 ? 11.0f : -11.0f});
    const float start = way > 0 ? 11 : -11;
    // Each step is a frame of its own, so more steps for the same way mean a slower finger and
    // less momentum.
    for (int i = 1; i <= steps; ++i) stage.move({0, start + way * static_cast<float>(i) / static_cast<float>(steps)});
    stage.release({0, start + way});
  }

  TouchStage stage;
  Ptr<UiScrollView> view = stage.add<UiScrollView>("view");
  Ptr<UiGrid> content;
};

TEST_F(Scrolling, ContentFollowsTheFingerGlidesAndSpringsBack) {
  fill(10);
  EXPECT_EQ(y(), 100) << "the first item begins at the upper edge, inside of the soft part";
  view->onDragStarted = [] { TestStage::note("start"); };
  view->onDragFinished = [] { TestStage::note("finish"); };
  view->onStoppedMoving = [] { TestStage::note("stop"); };
  stage.press({0, 0});
  stage.move({30, 20});
  EXPECT_EQ(y(), 100);
  // The first move only starts the drag. From there the finger goes from 20 to 60, and the content
  // follows by these 40; the 30 to the side are ignored by a vertical view.
  stage.move({30, 60});
  EXPECT_EQ(y(), 140);
  EXPECT_EQ(view->panel()->clipOffset, Vector2(0, -140));
  EXPECT_EQ(view->transform()->localPosition().x, 0);
  stage.release({30, 60});
  stage.frames(200);
  const float keptUnderTheFinger = std::exp(-9 * 0.02f);
  // This comes to a glide of about 52 units, so the content rests near 192.
  EXPECT_NEAR(y(), 140 + 40 * 0.35f * 0.67f * keptUnderTheFinger * 60 / 9, 0.1) << "the momentum in all";
  EXPECT_EQ(TestStage::takeCalls(), "start finish stop");

  view->reset();
  drag(-80);
  EXPECT_LT(y(), 100);
  stage.frames(200);
  EXPECT_NEAR(y(), 100, 0.1);
  // The end of the list: ten items are 1000 high, the view shows 300, and so the content can go
  // 700 further than the 100 it starts at.
  view->showPart(0, 1);
  EXPECT_NEAR(y(), 800, 0.01);
  drag(200);
  stage.frames(200);
  EXPECT_NEAR(y(), 800, 0.1);
  EXPECT_EQ(TestStage::takeCalls(), "start finish stop start finish stop");
}

TEST_F(Scrolling, StopsAtTheEndWithoutASpringAndStaysIfItFits) {
  fill(10);
  view->dragEffect = UiScrollView::DragEffect::Momentum;
  drag(-80);
  EXPECT_FLOAT_EQ(y(), 100);
  view->dragEffect = UiScrollView::DragEffect::None;
  drag(50);
  stage.frames(10);
  EXPECT_FLOAT_EQ(y(), 150);

  // Three items of 100 remain and fill the 300 exactly, which still counts as fitting.
  for (int i = 3; i < 10; ++i) content->transform()->child(i)->object()->setActive(false);
  view->isFixedIfContentFits = true;
  view->reset();
  drag(50);
  EXPECT_FLOAT_EQ(y(), 100);
}

TEST_F(Scrolling, ContentThatIsPushedBackInsideGlidesOn) {
  fill(10);
  stage.press({0, 0});
  for (const float place : {-11, -60, -20}) stage.move({0, place});
  // Set by hand to point back inside. On release the content must keep this momentum past the edge
  // at 100 instead of being caught there by the spring.
  view->momentum = {0, 10};
  EXPECT_LT(y(), 100);
  stage.release({0, -20});
  stage.frames(200);
  EXPECT_GT(y(), 140);
}

TEST_F(Scrolling, OneFingerAtATimeHoldsTheContentAndTouchingStopsIt) {
  fill(10);
  drag(100, 4);
  stage.frame();
  EXPECT_GT(view->momentum.y, 1);
  stage.press({0, 0}, 1);
  // Read after the press, which has ended the glide. From here only finger 1 may move the content,
  // by its way from 20 to 40.
  const float held = y();
  stage.press({0, 50}, 2);
  stage.move({0, 100}, 2);
  stage.move({0, 150}, 2);
  EXPECT_EQ(y(), held);
  stage.release({0, 150}, 2);
  stage.move({0, 20}, 1);
  stage.move({0, 40}, 1);
  EXPECT_EQ(y(), held + 20);

  // The item under the finger goes, and with it the hold.
  UiCamera::currentTouch()->object->setActive(false);
  stage.move({0, 80}, 1);
  // Finger 1 was never lifted, but this drag with finger 0 has to take hold. Without it the
  // content would stay at held + 20.
  drag(30);
  EXPECT_GT(y(), held + 40);
}

TEST_F(Scrolling, APageThatIsHiddenUnderTheFingerReturnsWithItsContentInPlace) {
  fill(10);
  const auto hideWhileDragged = [&](float way) {
    stage.press({0, 0});
    stage.move({0, way / 10});
    stage.move({0, way});
    view->object()->setActive(false);
    stage.release({0, way});
    // Switching the view on, off and on again also catches leftovers of the broken drag that would
    // come back only the second time.
    for (const bool isShown : {true, false, true}) view->object()->setActive(isShown);
    stage.frame();
  };
  hideWhileDragged(-400);
  EXPECT_NEAR(y(), 100, 0.01);

  content->object()->addComponent<UiCenterOnChild>()->centersWhenEnabled = false;
  stage.frames(100);
  hideWhileDragged(230);
  stage.frames(200);
  // Items are 100 apart and the first is in the middle at 0, so a child is in the middle whenever
  // y is a multiple of 100.
  EXPECT_NEAR(y(), std::round(y() / 100) * 100, 0.01) << "a child comes to the middle";
}

TEST_F(Scrolling, TheWheelMovesWhatLiesUnderTheMouse) {
  fill(10);
  Input::moveMouse(TouchStage::pixel({0, 0}));
  Input::turn("Mouse ScrollWheel", -1);
  stage.frames(200);
  // The glide comes to 100 units, from 100 to about 200. The strong turn upwards afterwards runs
  // past the start, and the spring brings the content back to 100.
  EXPECT_NEAR(y(), 100 + 0.25 * 3 * 20 * 60 / 9, 1) << "turned down it shows what is below";
  stage.frames(1);
  Input::turn("Mouse ScrollWheel", 5);
  stage.frames(200);
  EXPECT_NEAR(y(), 100, 0.1);
}

TEST_F(Scrolling, SpringsMoveThePanelUnderItsRegion) {
  fill(10);
  const auto spring = UiSpring::begin<UiSpringPanel>(view->object(), {0, 300, 0}, 13);
  stage.frames(5);
  EXPECT_FLOAT_EQ(view->panel()->clipOffset.y, -y());
  view->stopSpring();
  const float stopped = y();
  stage.frames(5);
  EXPECT_EQ(y(), stopped);
  EXPECT_FALSE(spring->enabled());
}

TEST_F(Scrolling, AChildComesToRestInTheMiddle) {
  fill(10);
  const auto centering = content->object()->addComponent<UiCenterOnChild>();
  centering->onCenter = [](const Ptr<SceneObject>& child) { TestStage::note(child ? child->name() : "none"); };
  centering->onFinished = [] { TestStage::note("there"); };
  stage.frames(100);
  EXPECT_NEAR(y(), 100, 0.01) << "the second item lies there already";
  EXPECT_EQ(TestStage::takeCalls(), "1 there");
  drag(120, 2);
  stage.frames(200);
  EXPECT_NEAR(y(), std::round(y() / 100) * 100, 0.01);
  const std::string calls = TestStage::takeCalls();
  // The child named by the callback must be the one that ends up in the middle: at y = 300 it is
  // "3".
  EXPECT_EQ(calls, std::to_string(std::lround(y() / 100)) + " there");

  centering->offset = {0, 20, 0};
  centering->center(content->transform()->child(5), 10);
  stage.frames(200);
  EXPECT_NEAR(y() - 500, -10, 0.01) << "ends 10 below the middle";
  centering->center(nullptr);
  EXPECT_EQ(centering->centered(), nullptr);
  EXPECT_EQ(TestStage::takeCalls(), "5 there none");
}

TEST_F(Scrolling, AFewChildrenServeAnEndlessList) {
  fill(5);
  const auto wrap = content->object()->addComponent<UiWrapContent>();
  wrap->onInitializeItem = [](const Ptr<SceneObject>& item, int wrapIndex, int realIndex) {
    EXPECT_EQ(item->name(), std::to_string(wrapIndex));
    TestStage::note(item->name() + ":" + std::to_string(realIndex));
  };
  stage.frame();
  // Each child is told its index once, then the wrapping begins. At y = 100 item 1 is in the
  // middle, and five children cover two to each side, -1 to 3, so child 4 moves to -1.
  EXPECT_EQ(TestStage::takeCalls(), "0:0 1:1 2:2 3:3 4:4 4:-1");
  view->move({0, 120});
  stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "4:4");
  view->move({0, 100});
  stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "0:5");
  // This leads to y = 10320, with 103.2 in the middle. The five indices within 2.5 of it are 101
  // to 105, and each goes to the child that matches it modulo 5, such as 105 to child 0.
  view->move({0, 10000});
  stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "0:105 1:101 2:102 3:103 4:104") << "a jump calls each once";
  view->move({0, -11000});
  stage.frames(100);
  EXPECT_EQ(TestStage::takeCalls(), "0:-5 1:-9 2:-8 3:-7 4:-6") << "nothing pulls it back";
}

}  // namespace
}  // namespace engine
