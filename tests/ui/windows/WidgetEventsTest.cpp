#include "ui/events/BrelmUIEventComponent.h"
#include "ui/windows/WindowStage.h"

namespace brelm {
namespace {

using WidgetEvents = WindowStage;

auto noting(const std::string& call) {
  return [call](const auto&...) { TestStage::note(call); };
}

TEST_F(WidgetEvents, ReachHandlersOrElseTheView) {
  addRows("ResConstantList", R"(- {ID: 30017, value: 0.5, symbol: ""})");
  begin();
  open(kPopup), takeHeard();
  WindowEventLister& events = *WindowEventLister::Instance();
  const Ptr<SceneObject> left = node(kPopup, "left")->object();
  const Vector2 place = placeOf(left->transform()) - Vector2(60, 0);
  events.RegisterOnClick(left, noting("replaced"));
  events.RegisterOnClick(left, [](const auto&, const Ptr<UIEventData>& data) { TestStage::note(data->StrParam); });
  events.RegisterOnPress(left,
                         [](const auto&, bool pressed, const auto&) { TestStage::note(pressed ? "down" : "up"); });
  events.RegisterOnDrag(left, noting("drag1")), events.RegisterOnDrag(left, noting("drag2"));
  left->component<UIBrEventTigger>()->SetEventData(1, "click");

  tap(place), tap(place);
  EXPECT_EQ(TestStage::takeCalls(), "down up click down up") << "the second click is too soon";
  events.OnClickWithFrameCount(left, left->component<UIBrEventTigger>()->m_data, false);
  EXPECT_EQ(TestStage::takeCalls(), "click");
  touch(TouchPhase::Began, place);
  EXPECT_TRUE(BrelmUITools::CheckClickUI());
  touch(TouchPhase::Moved, place + Vector2(0, 80)), touch(TouchPhase::Ended, place + Vector2(0, 80));
  EXPECT_EQ(TestStage::takeCalls(), "down drag1 drag2 up");

  run(0.5);
  events.RegisterOnClick(left, [](const auto&, const auto&) { throw InvalidOperation("boom"); });
  tap(place), run(0.5);
  EXPECT_FALSE(TestStage::takeErrors().empty());
  events.UnRegisterClick(left), tap(place);
  EXPECT_EQ(takeHeard(), "HandleWidgetClick:left");
}

TEST_F(WidgetEvents, AreasHearWhileTheirWindowIsOnTopAndOutliveEachOther) {
  begin();
  const Ptr<BrWindow> sheet = open(kSheet);
  run(0.4);
  const auto area = [&](const char* name, const char* call) {
    return BrelmUIEventComponent::Create(sheet, node(kSheet, name), {100, 50}, noting(call));
  };
  area("home", "replaced"), area("home", "home");
  const auto again = area("again", "again");
  const auto tapBoth = [&] {
    tap(kSheet, "home"), tap(kSheet, "again"), tap(kSheet, "title");
    return TestStage::takeCalls();
  };
  EXPECT_EQ(tapBoth(), "home again");
  destroyNow(again);
  node(kSheet, "home")->setLocalPosition({0, -30, 0});
  EXPECT_EQ(tapBoth(), "home");
  open(kPopup);
  EXPECT_EQ(tapBoth(), "");
}

}  // namespace
}  // namespace brelm
