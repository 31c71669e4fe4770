/*
 * Moves a simulated finger over windows of the sample game and compares the calls that the
 * handlers note with an expected string. Handlers are registered with the shared WindowEventLister
 * or bound to areas made by BrelmUIEventComponent. A touch runs a frame before the next one, and
 * takeCalls() hands out the notes so far and empties them, so each expectation covers just the
 * touches since the one before. Clicks without a handler go to the window's script and are read
 * with takeHeard() instead.
 */
#include "engine/physics/BoxCollider.h"
#include "ui/events/BrelmUIEventComponent.h"
#include "ui/windows/WindowStage.h"

namespace brelm {
namespace {

using WidgetEvents = WindowStage;

// The generic parameter list lets one helper serve click, drag and parameterless callbacks alike.
// The text is captured by value because the handlers run long after the argument is gone.
auto noting(const std::string& call) {
  return [call](const auto&...) { TestStage::note(call); };
}

TEST_F(WidgetEvents, ReachHandlersOrElseTheView) {
  addRows("ResConstantList", R"(- {ID: 30017, value: 0.5, symbol: ""})");
  begin();
  // Dropping the notes of the opening leaves the last check of this test with nothing but clicks
  // that reached the script.
  open(kPopup), takeHeard();
  WindowEventLister& events = *WindowEventLister::Instance();
  const Ptr<SceneObject> left = node(kPopup, "left")->object();
  const Vector2 place = placeOf(left->transform()) - Vector2(60, 0);
  events.RegisterOnClick(left, noting("replaced"));
  // A second click handler takes the place of the first, so "replaced" must not turn up below. It
  // notes the string set by SetEventData, which is where "click" comes from.
  events.RegisterOnClick(left, [](const auto&, const Ptr<UIEventData>& data) { TestStage::note(data->StrParam); });
  events.RegisterOnPress(left,
                         [](const auto&, bool pressed, const auto&) { TestStage::note(pressed ? "down" : "up"); });
  // Unlike click handlers, drag handlers add up and run in the order of their registration.
  events.RegisterOnDrag(left, noting("drag1")), events.RegisterOnDrag(left, noting("drag2"));
  left->component<UIBrEventTigger>()->SetEventData(1, "click");

  tap(place), tap(place);
  EXPECT_EQ(TestStage::takeCalls(), "down up click down up") << "the second click is too soon";
  // Called directly, the click gets through although the last tap was just refused for coming too
  // soon.
  events.OnClickWithFrameCount(left, left->component<UIBrEventTigger>()->m_data, false);
  EXPECT_EQ(TestStage::takeCalls(), "click");
  touch(TouchPhase::Began, place);
  EXPECT_TRUE(BrelmUITools::CheckClickUI());
  // The finger lifts 80 away from where it began, so this counts as a drag: "up" is noted, but no
  // click.
  touch(TouchPhase::Moved, place + Vector2(0, 80)), touch(TouchPhase::Ended, place + Vector2(0, 80));
  EXPECT_EQ(TestStage::takeCalls(), "down drag1 drag2 up");
  touch(TouchPhase::Began, place);
  // Disabling the collider between press and release must still deliver the "up", or the button
  // would stay pressed, but must suppress the click.
  left->component<BoxCollider>()->setEnabled(false);
  touch(TouchPhase::Ended, place);
  EXPECT_EQ(TestStage::takeCalls(), "down up") << "it was greyed meanwhile";
  left->component<BoxCollider>()->setEnabled(true);

  run(0.5);
  // The exception has to end up among the logged errors and not break the handling of later
  // touches, which the next tap proves.
  events.RegisterOnClick(left, [](const auto&, const auto&) { throw InvalidOperation("boom"); });
  tap(place), run(0.5);
  EXPECT_FALSE(TestStage::takeErrors().empty());
  events.UnRegisterClick(left), tap(place);
  // The notes were last taken before any tap, so this single entry also shows that clicks with a
  // handler never reached the script.
  EXPECT_EQ(takeHeard(), "HandleWidgetClick:left");
}

TEST_F(WidgetEvents, AreasHearWhileTheirWindowIsOnTopAndOutliveEachOther) {
  begin();
  const Ptr<BrWindow> sheet = open(kSheet);
  // The sheet grows while it opens; waiting that out keeps the places of its nodes steady.
  run(0.4);
  const auto area = [&](const char* name, const char* call) {
    return BrelmUIEventComponent::Create(sheet, node(kSheet, name), {100, 50}, noting(call));
  };
  // Creating an area twice on one node leaves only the later callback, so "replaced" must not be
  // heard.
  area("home", "replaced"), area("home", "home");
  const auto again = area("again", "again");
  const auto tapBoth = [&] {
    // The title has no area and must add nothing to the calls.
    tap(kSheet, "home"), tap(kSheet, "again"), tap(kSheet, "title");
    return TestStage::takeCalls();
  };
  EXPECT_EQ(tapBoth(), "home again");
  destroyNow(again);
  // The tap is aimed at the node's current position, so this checks that the area moves along with
  // its node.
  node(kSheet, "home")->setLocalPosition({0, -30, 0});
  EXPECT_EQ(tapBoth(), "home");
  open(kPopup);
  EXPECT_EQ(tapBoth(), "");
}

TEST_F(WidgetEvents, TellThatAFingerLiftsWhileAFullScreenWindowOpens) {
  begin();
  const Ptr<SceneObject> button = node("PlayUIWindow", "leave")->object();
  const Vector2 place = placeOf(button->transform());
  WindowEventLister::Instance()->RegisterOnPress(
      button, [](const auto&, bool pressed, const auto&) { TestStage::note(pressed ? "down" : "up"); });
  touch(TouchPhase::Began, place);
  open(kFull);
  // Without this the release might come when input is open again, and the test would prove
  // nothing.
  ASSERT_FALSE(WindowEventLister::m_canReceiveUIEvent());
  touch(TouchPhase::Ended, place);
  EXPECT_EQ(TestStage::takeCalls(), "down up");
}

TEST_F(WidgetEvents, AreasHearTheEndOfEachTouchThatBeginsInThem) {
  begin();
  const Ptr<BrWindow> sheet = open(kSheet);
  run(0.4);
  const auto area = [&](const std::string& name) {
    // The click callback stays empty; the other two note the start of a drag as "+" and its end as
    // "-".
    return BrelmUIEventComponent::Create(sheet, node(kSheet, name), {100, 50}, nullptr, noting(name + "+"),
                                         noting(name + "-"));
  };
  area("home");
  const Ptr<BrelmUIEventComponent> again = area("again");
  const Vector2 place = placeOf(node(kSheet, "again"));
  // The callback runs between the first small move and the long one, thus while the drag is under
  // way.
  const auto drag = [&](const Delegate<void()>& meanwhile = nullptr) {
    touch(TouchPhase::Began, place), touch(TouchPhase::Moved, place + Vector2(0, 15));
    if (meanwhile) meanwhile();
    touch(TouchPhase::Moved, place + Vector2(0, 300)), touch(TouchPhase::Ended, place + Vector2(0, 300));
    return TestStage::takeCalls();
  };
  EXPECT_EQ(drag(), "again+ again-");
  EXPECT_EQ(drag([&] { open(kPopup); }), "again+ again-") << "another window is on top by then";
  close(kPopup), frame();

  again->Release();
  EXPECT_EQ(drag(), "");
  // Only the end is bound again after Release() has cleared the callbacks, so the start of the
  // next drag stays silent.
  again->m_currentDragLister->m_dragEndCB = noting("bound again");
  EXPECT_EQ(drag(), "bound again");
  // Both areas now lie at the same place. If the hidden one still took touches, its "home+" and
  // "home-" would show up.
  node(kSheet, "home")->setPosition(node(kSheet, "again")->position());
  node(kSheet, "home")->object()->setActive(false);
  EXPECT_EQ(drag(), "bound again") << "an area on a hidden page takes no touches";

  // The press area takes over the node: "bound again" is heard no more.
  BrelmUIEventComponent::CreatePress(sheet, node(kSheet, "again"), {100, 50},
                                     [](const auto&, bool pressed) { TestStage::note(pressed ? "down" : "up"); });
  EXPECT_EQ(drag(), "down up");
  EXPECT_EQ(drag([&] { open(kPopup); }), "down up") << "another window is on top by then";
}

}  // namespace
}  // namespace brelm
