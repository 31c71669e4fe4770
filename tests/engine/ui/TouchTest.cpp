/*
 * Checks which object a touch, the mouse or a key reaches and which events it gets, in which
 * order. The listener on each widget writes its events as "name.event" to one shared log, and
 * reading that log with takeCalls() empties it, so each check sees only what came after the last
 * one. Every press, move or release runs a frame in which the camera handles the input. Other
 * tests ask the camera directly who is hit at a place and need no frame for it.
 */
#include <gtest/gtest.h>

#include "engine/render/surfaces/RenderTexture.h"
#include "engine/ui/TouchStage.h"
#include "engine/ui/touch/UiEventReceiver.h"
#include "engine/ui/touch/UiTouch.h"

namespace engine {
namespace {

/// Notes every event with the name of its object.
class Listener : public Component, public UiEventReceiver {
 public:
  void onPress(bool pressed) override { note(pressed ? "press" : "release"); }
  void onClick() override { note("click"); }
  void onDoubleClick() override { note("double"); }
  void onDragStart() override { note("start"); }
  // Only the way to the side is noted, rounded to whole units, so the tests drag along x.
  void onDrag(const Vector2& way) override { note("drag" + std::to_string(std::lround(way.x))); }
  void onDragEnd() override { note("end"); }
  void onDragOver() override { note("over"); }
  void onDragOut() override { note("out"); }
  void onDrop(const Ptr<SceneObject>& dropped) override { note("drop(" + dropped->name() + ")"); }
  void onHover(bool hovered) override { note(hovered ? "hover" : "leave"); }
  void onTooltip(bool shown) override { note(shown ? "tip" : "untip"); }
  void onScroll(float wheel) override { note(wheel > 0 ? "up" : "down"); }
  void onSelect(bool selected) override { note(selected ? "select" : "deselect"); }
  void onKey(Key key) override { note("key" + std::to_string(static_cast<int>(key))); }
  void onSubmit() override { note("submit"); }

 private:
  void note(const std::string& event) { TestStage::note(object()->name() + "." + event); }
};

class Touches : public testing::Test {
 protected:
  Ptr<UiWidget> add(const std::string& name, const Vector2& place = {}, const Vector2& size = {100, 100},
                    const Ptr<Transform>& parent = nullptr) {
    const auto widget = stage.addTouchable(name, place, size, parent);
    widget->object()->addComponent<Listener>();
    return widget;
  }
  /// Who is hit there.
  std::string at(const Vector2& place) {
    // An empty name stands for a place where nothing is hit.
    const Ptr<SceneObject> object = UiCamera::hit(TouchStage::pixel(place)).object;
    return object ? object->name() : "";
  }

  TouchStage stage;
};

TEST_F(Touches, ClickWhatTheyLetGoWhereTheyPressedIt) {
  add("a");
  add("b", {200, 0});
  stage.tap({10, 10});
  EXPECT_EQ(TestStage::takeCalls(), "a.press a.release a.select a.click");
  // The object is selected already, so no second select comes. The quick second click is told as a
  // click first and then as a double one.
  stage.tap({10, 10});
  EXPECT_EQ(TestStage::takeCalls(), "a.press a.release a.click a.double");
  stage.press({10, 10});
  stage.release({15, 10});
  EXPECT_EQ(TestStage::takeCalls(), "a.press a.release a.click") << "a finger is never quite still";
  stage.tap({200, 0});
  EXPECT_EQ(TestStage::takeCalls(), "a.deselect b.press b.release b.select b.click");
  stage.press({200, 0});
  // A canceled touch still releases what it pressed, so that no button stays down, but it does not
  // click.
  stage.touch(TouchPhase::Canceled, {200, 0});
  EXPECT_EQ(TestStage::takeCalls(), "b.press b.release");
  // A tap on nothing takes the selection away from b and tells no one else.
  stage.tap({0, 300});
  EXPECT_EQ(TestStage::takeCalls(), "b.deselect");
}

TEST_F(Touches, DragWhatTheyPressedWhereverTheyGo) {
  const auto a = add("a");
  add("b", {200, 0});
  stage.press({0, 0});
  // Eight units are still within what a press may wander; twelve begin a drag, and its first event
  // brings the whole 12 and not just the last 4.
  stage.move({8, 0});
  EXPECT_EQ(TestStage::takeCalls(), "a.press");
  stage.move({12, 0});
  EXPECT_EQ(TestStage::takeCalls(), "a.start a.over a.drag12") << "the whole way until then";
  stage.frame();
  // Without its collider a can no longer be hit, yet the finger keeps what it pressed. The resting
  // frame before this adds no event either.
  a->object()->component<BoxCollider>()->setEnabled(false);
  stage.move({200, 0});
  EXPECT_TRUE(UiCamera::currentTouch()->isDragging);
  EXPECT_EQ(UiCamera::currentTouch()->object, a->object());
  EXPECT_EQ(TestStage::takeCalls(), "a.out b.over a.drag188");
  stage.release({200, 0});
  // The object below is left before the drag ends, and the drop comes last, on b with a as what
  // was dropped. There is no click after a drag.
  EXPECT_EQ(TestStage::takeCalls(), "b.out a.end a.release b.drop(a)");
}

TEST_F(Touches, TellTheHooksOfEverythingAfterTheObject) {
  add("a");
  UiCamera::hooks().press = [](const Ptr<SceneObject>& object, bool) { TestStage::note("hook:" + object->name()); };
  // The hook throws on both moves. Each time the object has had its event already, the error is
  // logged, and the next move is handled as usual.
  UiCamera::hooks().drag = [](const Ptr<SceneObject>&, const Vector2&) { throw InvalidOperation("broken hook"); };
  UiCamera::pressNotice() = [] { TestStage::note("any"); };
  stage.press({0, 0});
  stage.move({30, 0});
  stage.move({40, 0});
  EXPECT_EQ(TestStage::takeCalls(), "any a.press hook:a a.start a.over a.drag30 a.drag10");
  EXPECT_EQ(TestStage::takeErrors().size(), 2);
  // Where nothing lies only the general notice comes, neither an event nor the hook for presses.
  stage.press({0, 300}, 1);
  EXPECT_EQ(TestStage::takeCalls(), "any");
}

TEST_F(Touches, FollowSeveralFingersAndSurviveWhatTheyPress) {
  add("a");
  const auto b = add("b", {200, 0});
  stage.press({0, 0}, 4);
  stage.press({200, 0}, 7);
  stage.move({20, 0}, 4);
  EXPECT_EQ(TestStage::takeCalls(), "a.press b.press a.start a.over a.drag20");
  // b goes while finger 7 holds it. The release of that finger must then tell no one and cause no
  // error, and finger 4 goes on with a undisturbed.
  destroy(b->object());
  stage.release({200, 0}, 7);
  stage.release({20, 0}, 4);
  // The finger is still over a itself, and an object dropped on itself gets no drop event.
  EXPECT_EQ(TestStage::takeCalls(), "a.out a.end a.release");
  EXPECT_TRUE(TestStage::takeErrors().empty());
}

TEST_F(Touches, ReachTheWidgetThatIsDrawnLast) {
  const auto a = add("a"), b = add("b");
  // At equal depth the younger widget is drawn later and so is hit first.
  EXPECT_EQ(at({}), "b");
  a->depth = 1;
  EXPECT_EQ(at({}), "a");
  const auto window = stage.add<UiPanel>("window");
  // The panel's depth decides before the widget's: c has no depth of its own and still wins over a
  // with its 1.
  window->depth = 1;
  add("c", {}, {100, 100}, window->transform());
  EXPECT_EQ(at({}), "c");

  window->clip = UiPanel::Clip::Soft;
  // The region reaches 20 to each side of the middle, so 10 is inside and 30 is not, although c
  // itself reaches to 50.
  window->baseRegion = {0, 0, 40, 40};
  EXPECT_EQ(at({10, 0}), "c");
  EXPECT_EQ(at({30, 0}), "a") << "outside of the region";
  window->setAlpha(0);
  EXPECT_EQ(at({10, 0}), "a");

  // A bare collider lies where the lowest widget below it is.
  const auto group = stage.add<BoxCollider>("group");
  group->size = {100, 100, 0};
  EXPECT_EQ(at({}), "a");
  stage.add<UiWidget>("x", group->transform())->depth = 9;
  // With x at 9 and y at 0 the group counts as 0, below a with its 1. Once y is gone only the 9 is
  // left, and the group comes out on top.
  stage.add<UiWidget>("y", group->transform())->depth = 0;
  EXPECT_EQ(at({}), "a");
  destroyNow(group->transform()->child(1)->object());
  EXPECT_EQ(at({}), "group");
  group->setEnabled(false);
  EXPECT_EQ(at({}), "a");
}

TEST_F(Touches, GoToTheCameraOnTopThatFindsSomething) {
  const auto a = add("a");
  const auto far = SceneObject::create("far"), near = SceneObject::create("near");
  for (const auto& object : {far, near}) object->addComponent<BoxCollider>();
  far->transform()->setPosition({0, 0, 5});
  near->transform()->setPosition({0, 0, 2});
  const auto world = SceneObject::create("world camera")->addComponent<UiCamera>();
  world->kind = UiCamera::Kind::World;
  // The cameras are put in order when one is enabled. A new depth alone changes nothing, as the
  // check before the first call shows.
  const auto bringDepthIntoForce = [&] {
    world->setEnabled(false);
    world->setEnabled(true);
  };
  world->camera()->depth = 5;
  EXPECT_EQ(at({}), "a");
  bringDepthIntoForce();
  EXPECT_EQ(at({}), "near");
  world->camera()->depth = -1;
  bringDepthIntoForce();
  EXPECT_EQ(at({}), "a");
  EXPECT_EQ(UiCamera::main(), stage.camera);

  // The upper camera no longer finds a, which is on another layer, so the search goes on to the
  // world camera below it.
  stage.camera->receiverMask = 1 << 5;
  EXPECT_EQ(at({}), "near");
  a->object()->setLayer(5);
  EXPECT_EQ(at({}), "a");
  stage.view->cullingMask = ~(1u << 5);
  EXPECT_EQ(at({}), "near") << "what is not drawn cannot be touched";
  // The world camera now covers just a corner of the screen, which the middle is not part of, and
  // so no camera finds anything.
  world->camera()->viewport = {0, 0, 0.25f, 0.25f};
  EXPECT_EQ(at({}), "");
}

TEST_F(Touches, MouseAndKeysCountToo) {
  add("a");
  add("b", {200, 0});
  stage.tap({200, 0});
  stage.frame();
  UiCamera::select(nullptr);
  EXPECT_EQ(TestStage::takeCalls(), "b.press b.release b.select b.click b.deselect") << "a finger is no mouse";
  Input::moveMouse(TouchStage::pixel({0, 0}));
  stage.frame();
  Input::turn("Mouse ScrollWheel", -0.1f);
  // One long frame of a second lets the mouse rest over a until its tooltip is due.
  stage.frame(1);
  EXPECT_EQ(TestStage::takeCalls(), "a.hover a.down a.tip");
  Input::press(Key::MouseRight);
  stage.frame();
  EXPECT_EQ(UiCamera::currentTouch()->id, -2);
  Input::moveMouse(TouchStage::pixel({200, 0}));
  stage.frame();
  Input::release(Key::MouseRight);
  stage.frames(2);
  // The mouse jumps 200 at once, so the drag starts and is over b in the same frame, without ever
  // being over a.
  EXPECT_EQ(TestStage::takeCalls(), "a.untip a.press a.start b.over a.drag200 b.out a.end a.release b.drop(a)");
  // Hovering does not change during a drag or right after it. The mouse has to move once more
  // before a is left and b hovered.
  Input::moveMouse(TouchStage::pixel({201, 0}));
  stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "a.leave b.hover");

  // The root's first child is a. Keys go to what is selected, not to b under the mouse, and Return
  // is told as a key first and then as a submit.
  UiCamera::select(stage.root->transform()->child(0)->object());
  Input::press(Key::Return);
  stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "a.select a.key" + std::to_string(static_cast<int>(Key::Return)) + " a.submit");
}

TEST_F(Touches, TheCameraCanDrawIntoATextureThatFollowsTheScreen) {
  UiCamera::resizeNotice() = [] { TestStage::note("resized"); };
  stage.frame();
  stage.camera->drawIntoTexture();
  EXPECT_EQ(stage.view->target, stage.camera->texture());
  DeviceFacts::current().screenWidth = 1000;
  stage.frame();
  // The two frames give a single notice, for the new width, and the texture has been made anew to
  // match it.
  EXPECT_EQ(TestStage::takeCalls(), "resized");
  EXPECT_EQ(stage.camera->texture()->width(), 1000);
  stage.camera->releaseTexture();
  EXPECT_EQ(stage.camera->texture(), nullptr);
  EXPECT_EQ(stage.view->target, nullptr);
}

}  // namespace
}  // namespace engine
