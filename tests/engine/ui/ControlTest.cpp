/*
 * Drives buttons, sliders, toggles and input fields through a stage that plays touches, keys and
 * frames, and checks both what they show and what they report. Callbacks leave notes with the
 * stage; takeCalls returns them in order, joined by spaces, and empties the list, so each check
 * covers what happened since the one before. Typed text and keys wait in Input until a frame is
 * run, whereas a value set by code shows at once.
 */
#include <gtest/gtest.h>

#include "engine/ui/TouchStage.h"
#include "engine/ui/controls/UiButton.h"
#include "engine/ui/controls/UiInputField.h"
#include "engine/ui/controls/UiSlider.h"
#include "engine/ui/controls/UiToggle.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/text/UiLabel.h"

namespace engine {
namespace {

class Controls : public testing::Test {
 protected:
  TouchStage stage;
};

TEST_F(Controls, BarsShowTheirValue) {
  const auto bar = stage.add<UiProgressBar>("bar");
  const auto picture = stage.add<UiTexture>("picture", bar->transform());
  const auto thumb = stage.add<UiWidget>("thumb", bar->transform());
  picture->setSize(200, 20);
  bar->foreground = picture;
  bar->thumb = thumb->transform();
  bar->onChange->add([&] { TestStage::note(std::to_string(std::lround(bar->value() * 100))); });
  // The picture is 200 wide around 0, from -100 to 100. A quarter of it ends at -100 + 50 = -50,
  // and the thumb stands there.
  bar->setValue(0.25f);
  EXPECT_EQ(picture->drawnRect().z, -50);
  EXPECT_EQ(thumb->transform()->localPosition(), Vector3(-50, 0, 0));
  bar->direction = UiProgressBar::Direction::RightToLeft;
  // From the right, three quarters begin at 100 - 150 = -50, so the thumb has the same place as
  // before.
  bar->setValue(0.75f);
  EXPECT_EQ(picture->drawnRect().x, -50);
  EXPECT_EQ(thumb->transform()->localPosition(), Vector3(-50, 0, 0));
  // A filled picture shows the value through its fill amount instead of a smaller rectangle.
  picture->setType(UiPicture::Type::Filled);
  // Values are cut to the range from 0 to 1 and NaN counts as 0. The second 7 changes nothing and
  // is not reported, which leaves "100 0 50 0".
  for (const float value : {7.0f, 7.0f, -1.0f, 0.5f, std::nanf("")}) bar->setValue(value);
  EXPECT_EQ(picture->fillAmount(), 0);
  EXPECT_EQ(TestStage::takeCalls(), "25 75 100 0 50 0");
}

TEST_F(Controls, SlidersFollowTheTouchAndTheirThumb) {
  const auto track = stage.addTouchable<UiTexture>("track", {100, 0}, {200, 20});
  const auto slider = track->object()->addComponent<UiSlider>();
  // The track reaches from 0 to 200, so a touch at 50 is a quarter.
  stage.press({50, 0});
  EXPECT_NEAR(slider->value(), 0.25f, 1e-4);
  // A touch that began on the track is followed beyond its end; the value stops at 1 and the
  // height does not matter.
  stage.move({500, 40});
  EXPECT_EQ(slider->value(), 1);
  stage.release({500, 40});

  // Taken away because it covers the point that is pressed below.
  slider->object()->setActive(false);
  const auto thumb = stage.addTouchable("thumb", {0, 100}, {20, 20});
  const auto bar = stage.add<UiTexture>("bar");
  bar->setSize(200, 20);
  // The object sleeps until the thumb is assigned, so that the slider finds it on waking and moves
  // it from its old place to the end of the bar.
  bar->object()->setActive(false);
  const auto pulled = bar->object()->addComponent<UiSlider>();
  pulled->thumb = thumb->transform();
  bar->object()->setActive(true);
  EXPECT_EQ(thumb->transform()->localPosition(), Vector3(100, 0, 0)) << "where the bar ends";
  stage.press({100, 0});
  // The thumb is pulled from 100 to 50 on a bar from -100 to 100: 150 of 200 is 0.75.
  stage.move({50, 0});
  EXPECT_NEAR(pulled->value(), 0.75f, 1e-4);
  EXPECT_TRUE(TestStage::takeErrors().empty());
}

TEST_F(Controls, ButtonsGiveWayAndComeBack) {
  const auto button = stage.addTouchable("button")->object()->addComponent<UiButton>();
  button->onClicked->add([] { TestStage::note("clicked"); });
  const auto scale = [&] { return button->transform()->localScale().x; };
  // The button has to shrink from its own scale, not from 1: 2 * 0.95 = 1.9.
  button->transform()->setLocalScale({2, 2, 2});
  stage.press({0, 0});
  stage.frame(0.1);
  EXPECT_FLOAT_EQ(scale(), 1.9f);
  stage.release({0, 0});
  stage.frame(0.1);
  EXPECT_EQ(scale(), 2);
  EXPECT_EQ(TestStage::takeCalls(), "clicked");

  stage.press({0, 0});
  stage.frame(0.1);
  // Switched off while pressed, it gets no release and must return to its scale at once.
  button->object()->setActive(false);
  EXPECT_EQ(scale(), 2);

  // A tween is at work on the same object.
  button->object()->setActive(true);
  button->transform()->setLocalScale(Vector3::one * 0.5f);
  stage.press({0, 0});
  stage.frame(0.1);
  // Somebody else has set the scale during the press, so the release must leave the 3 and not
  // bring back 0.5.
  button->transform()->setLocalScale({3, 3, 3});
  stage.release({0, 0});
  stage.frames(2, 0.1);
  EXPECT_EQ(scale(), 3);
}

TEST_F(Controls, OneToggleOfAGroupIsOn) {
  const auto add = [&](const std::string& name, float x) {
    const auto toggle = stage.addTouchable(name, {x, 0})->object()->addComponent<UiToggle>();
    toggle->group = 3;
    // The callback lives in the toggle itself, so it takes a plain pointer; an owning one would
    // keep the toggle alive for ever. The name is copied, since the argument is gone by then.
    toggle->onChange->add([=, one = toggle.get()] { TestStage::note(name + (one->value() ? "+" : "-")); });
    return toggle;
  };
  const auto a = add("a", 0), b = add("b", 200);
  b->mark = b->object()->component<UiWidget>();
  stage.tap({0, 0});
  stage.tap({200, 0});
  EXPECT_EQ(b->mark->alpha(), 1);
  // Tapping the one that is on does nothing as long as canBeNone is false. The old choice reports
  // "a-" before the new one reports "b+".
  stage.tap({200, 0});
  EXPECT_EQ(TestStage::takeCalls(), "a+ a- b+");
  b->canBeNone = true;
  stage.tap({200, 0});
  EXPECT_EQ(TestStage::takeCalls(), "b-");
  EXPECT_EQ(b->mark->alpha(), 0);

  a->setValue(true);
  a->object()->setActive(false);
  // The inactive a cannot be told now, so it gives way only when it comes back.
  b->setValue(true);
  a->object()->setActive(true);
  EXPECT_EQ(TestStage::takeCalls(), "a+ b+ a-") << "the choice was made while it was away";
}

TEST_F(Controls, InputFieldsTakeWhatIsTypedWhileSelected) {
  const auto label = stage.addTouchable<UiLabel>("name");
  label->setText("your name");
  const auto field = label->object()->addComponent<UiInputField>();
  // The limit counts UTF-16 units: a Chinese character takes one, the emoji two. After "赵云ab" one
  // place is free, which is too little for it.
  field->characterLimit = 5;
  field->onChange->add([&] { TestStage::note(field->value()); });
  field->onSubmitted->add([&] { TestStage::note("submitted"); });
  const auto type = [&](const std::string& text) {
    Input::type(text);
    stage.frame();
  };
  const auto hit = [&](Key key) {
    Input::press(key);
    Input::release(key);
    stage.frames(2);
  };
  // Typed before the field is selected, so it is lost and the label keeps its hint.
  type("x");
  EXPECT_EQ(label->text(), "your name");
  stage.tap({0, 0});
  EXPECT_EQ(label->text(), "");
  // The line break is dropped and does not submit the field.
  type("赵\n云");
  type("ab😀");
  EXPECT_EQ(label->text(), "赵云ab") << "half a character does not fit";
  hit(Key::Backspace);
  hit(Key::Backspace);
  hit(Key::Backspace);
  field->isSecret = true;
  // The label shows one star per character while the value stays "赵龙".
  type("龙");
  EXPECT_EQ(label->text(), "**");
  hit(Key::Return);
  EXPECT_FALSE(field->isSelected());
  type("y");
  EXPECT_EQ(TestStage::takeCalls(), "赵云 赵云ab 赵云a 赵云 赵 赵龙 submitted");
}

TEST_F(Controls, TheCaretOfAnInputFieldGoesWithTheArrows) {
  const auto label = stage.addTouchable<UiLabel>("name");
  const auto field = label->object()->addComponent<UiInputField>();
  field->characterLimit = 6;
  field->caret = SceneObject::create("caret", label->transform());
  const auto caretX = [&] { return field->caret->transform()->localPosition().x; };
  field->caret->setActive(false);
  stage.tap({0, 0});
  EXPECT_TRUE(field->caret->activeSelf());
  const auto hit = [&](Key key) {
    Input::press(key);
    Input::release(key);
    stage.frames(2);
  };
  Input::type("a😀d");
  stage.frame();
  const float end = caretX();
  // Two steps lead from the end to just behind "a", since the emoji is passed in one although it
  // takes two units.
  hit(Key::Left);
  hit(Key::Left);
  EXPECT_LT(caretX(), end);
  // Four of six units are used, so "bc" fits in at the caret and both x are dropped.
  Input::type("bcxx");
  stage.frame();
  EXPECT_EQ(field->value(), "abc😀d") << "what does not fit pushes nothing out";
  // Backspace removes "c" and Delete the whole emoji, leaving "abd". Delete at the start takes
  // "a", Backspace at the end takes "d", and "b" remains.
  hit(Key::Backspace);
  hit(Key::Delete);
  hit(Key::Home);
  hit(Key::Delete);
  hit(Key::End);
  hit(Key::Backspace);
  EXPECT_EQ(field->value(), "b");
  hit(Key::Return);
  EXPECT_FALSE(field->caret->activeSelf());
}

TEST_F(Controls, InputFieldsKeepTheOrderOfLettersAndKeys) {
  const auto add = [&](const std::string& name, float x) {
    const auto field = stage.addTouchable<UiLabel>(name, {x, 0})->object()->addComponent<UiInputField>();
    field->onSubmitted->add([one = field.get()] { TestStage::note(one->value()); });
    return field;
  };
  const auto first = add("first", 0), second = add("second", 200);
  // Moves the selection as soon as Return is handled, so letters that follow it in the same frame
  // belong to the second field.
  first->onSubmitted->add([=] { UiCamera::select(second->object()); });
  stage.tap({0, 0});
  // All in one frame, as on a slow machine; the last Backspace is held.
  Input::type("hellx");
  Input::press(Key::Backspace);
  Input::release(Key::Backspace);
  Input::type("o");
  Input::press(Key::Return);
  Input::type("abcd");
  // Two presses without a release are two deletions, "abcd" to "ab". The held key must not repeat
  // within these few frames.
  Input::press(Key::Backspace);
  Input::press(Key::Backspace);
  stage.frames(4);
  EXPECT_EQ(first->value(), "hello");
  EXPECT_EQ(second->value(), "ab");
  EXPECT_EQ(TestStage::takeCalls(), "hello");
}

TEST_F(Controls, WindowsAreWrittenAsTextAndCopied) {
  // "./thumb" is a path from the object that holds the slider, so a copy must find its own thumb
  // and not that of the original.
  AssetStore::addFile("window.prefab", R"(
object: window
components: [UiScrollView: {movement: Vertical, dragEffect: Momentum}]
children:
  - object: volume
    components:
      - UiTexture: {width: 200, height: 20}
      - UiSlider: {thumb: ./thumb, value: 0.75}
    children: [{object: thumb, components: [UiWidget]}]
  - object: list
    components: [UiGrid: {arrangement: Vertical, cellHeight: 30, pivot: Center}]
    children: [{object: a}, {object: b}]
  - object: mark
    components: [TweenScale: {from: [0, 0, 0], style: PingPong, curve: [[0, 0], [1, 2]], duration: 2}]
)");
  const auto window = AssetStore::load<Template>("window.prefab")->create(stage.root->transform());
  const auto copy = window->clone(stage.root->transform());
  EXPECT_NE(copy->component<UiPanel>(), nullptr) << "a scroll view needs one";
  EXPECT_EQ(copy->component<UiScrollView>()->movement, UiScrollView::Movement::Vertical);
  // Only the thumb of the copy goes to -100; the original stays at -100 + 0.75 * 200 = 50.
  copy->componentInChildren<UiSlider>()->setValue(0);
  EXPECT_EQ(copy->transform()->find("volume/thumb")->localPosition(), Vector3(-100, 0, 0));
  EXPECT_EQ(window->transform()->find("volume/thumb")->localPosition(), Vector3(50, 0, 0));
  // One of two seconds is half of the tween, where the curve from 0 to 2 gives 1 and so the full
  // scale. The two cells of 30 lie around the middle, which puts b at -15.
  stage.frame(1);
  EXPECT_EQ(copy->transform()->find("list/b")->localPosition(), Vector3(0, -15, 0));
  EXPECT_EQ(copy->transform()->find("mark")->localScale(), Vector3::one);
  EXPECT_TRUE(TestStage::takeErrors().empty());
}

}  // namespace
}  // namespace engine
