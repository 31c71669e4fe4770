/*
 * Tests the helpers that windows are built on: finding nodes, greying, playing tweens, centring
 * items and deciding whether a closed window is kept in memory. Most tests share a fixture with
 * one root object that carries a BaseUIViewComponent, and hang their own nodes below it. Several
 * call a helper twice or undo it, because these helpers keep state between calls.
 */
#include <gmock/gmock.h>

#include "engine/device/DeviceFacts.h"
#include "engine/physics/BoxCollider.h"
#include "engine/testing/TestStage.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/tweens/TweenAlpha.h"
#include "engine/ui/widgets/UiSprite.h"
#include "ui/BrelmUITools.h"
#include "ui/windows/BaseUIViewComponent.h"
#include "ui/windows/BrelmUIAttr.h"
#include "ui/windows/WindowMemoryPolicies.h"

namespace brelm {
namespace {

struct ViewTools : testing::Test {
  Ptr<Transform> add(const std::string& name, const Ptr<Transform>& parent) {
    return SceneObject::create(name, parent)->transform();
  }
  template <class T>
  Ptr<T> add(const std::string& name) {
    return SceneObject::create(name, root)->addComponent<T>();
  }

  // The order of these members matters: the stage must exist before objects are created, and the
  // view is added to the root.
  TestStage stage;
  Ptr<Transform> root = add("root", nullptr);
  Ptr<BaseUIViewComponent> view = root->object()->addComponent<BaseUIViewComponent>();
};

TEST_F(ViewTools, FindNodesDepthFirstAndRememberMisses) {
  const Ptr<Transform> deep = add("x", add("b", add("a", root))), shallow = add("x", add("c", root));
  // Depth first finds root/a/b/x before root/c/x, although the latter lies higher up.
  EXPECT_EQ(view->GetTrans("x"), deep);
  EXPECT_EQ(view->GetTrans("c", "x"), shallow);
  // A depth of 1 reaches the grandchildren of the root, so the deeper x is out of reach.
  EXPECT_EQ(BrelmUITools::GetTransByDepth(root, "x", 1), shallow);
  EXPECT_EQ(view->GetTrans("late"), nullptr);
  const Ptr<Transform> late = add("late", root);
  // The failed search is remembered, so a node added later stays unknown until true asks for a new
  // search.
  EXPECT_EQ(view->GetTrans("late"), nullptr);
  EXPECT_EQ(view->GetTrans("late", true), late);
}

TEST(WindowMemory, OnlyDevicesWithMoreThanAGigabyteKeepClosedWindows) {
  // The limit itself counts as too little: 1024 destroys the window, 1025 keeps it.
  for (const int megabytes : {1024, 1025}) {
    TestStage stage;
    DeviceFacts::current().systemMemory = megabytes;
    EXPECT_EQ(DefaultWindowMemoryOptmizePolicy().ShouldDestroyWindowOnClose(), megabytes == 1024);
  }
  EXPECT_TRUE(AlwaysDestroyPossibleWindowPolicy().ShouldDestroyWindowOnClose());
  EXPECT_FALSE(AlwaysDontDestroyWindowPolicy().ShouldDestroyWindowOnClose());
}

TEST_F(ViewTools, GreyComesAndGoesWithoutATrace) {
  const auto box = root->object()->addComponent<BoxCollider>();
  const auto icon = add<UiSprite>("icon"), spared = add<UiSprite>("seal_NOGRAY");
  const auto first = add<UiLabel>("first"), second = add<UiLabel>("second");
  icon->setColor(Color::red);
  second->setEffectColor(Color::blue), second->setHasGradient(true);
  // Nothing has been saved yet, so turning grey off must leave the colours alone.
  view->SetGray(root, false);
  EXPECT_EQ(second->effectColor(), Color::blue) << "it has never been grey";

  // The second pass finds a grey tree. If it saved those colours as the originals, the red and the
  // blue could not come back below.
  for (int twice = 0; twice < 2; ++twice) view->SetGray(root, true, /*Untouched=*/true);
  EXPECT_EQ(BaseUIViewComponent::GetColor(icon->transform()), "000000ff");
  EXPECT_EQ(BaseUIViewComponent::GetColor(second->transform(), true), "A1A1A1FF");
  // The label is greyed by a flag, the node with NOGRAY in its name is left out, and the collider
  // goes off so that a grey button can't be pressed.
  EXPECT_TRUE(first->isGray && !spared->isGray && !second->hasGradient() && !box->enabled());
  view->SetGray(root, false);
  EXPECT_EQ(BaseUIViewComponent::GetColor(icon->transform()), "ff0000ff");
  EXPECT_TRUE(second->effectColor() == Color::blue && second->hasGradient() && box->enabled());
}

TEST_F(ViewTools, TweensPlayOnTheirOccasions) {
  const auto settings = root->object()->addComponent<BrelmUIAttr>();
  const auto tween = [&](int useType, float duration) {
    const auto fade = add<UiSprite>("fading")->object()->addComponent<TweenAlpha>();
    fade->from = 0, fade->useType = useType, fade->duration = duration, fade->delay = 0.1f;
    // Switched off at first, so that a tween moves only when PlayUITweenByType starts it.
    fade->setEnabled(false);
    return fade;
  };
  const auto both = tween(Tween::InOrOutSight, 0.4f), out = tween(Tween::OutSight, 0.2f),
             endless = tween(Tween::Close, 9);
  endless->style = Tween::Style::Loop;
  settings->AddTweeners({both, out, endless});
  // Delay and duration add up to 0.1 + 0.4 = 0.5. The endless tween is left out, or the timer
  // would be 9.1.
  EXPECT_FLOAT_EQ(settings->closeTweenerTimer, 0.5f);
  EXPECT_EQ(settings->PlayUITweenByType(Tween::Normal), 0);
  // Pausing plays both tweens, and the result is the longer of 0.5 and 0.3.
  EXPECT_FLOAT_EQ(settings->PlayUITweenByType(Tween::Pause), 0.5f);
  stage.frames(30);
  EXPECT_TRUE(both->value() == 0 && out->value() == 1) << "one plays backward, the other forward";
  settings->PlayUITweenByType(Tween::Resume), stage.frames(30);
  EXPECT_EQ(both->value(), 1);
  both->object()->setActive(false);
  // With the longer tween's object inactive, only 0.1 + 0.2 = 0.3 remains, and the loop is still
  // not counted.
  EXPECT_FLOAT_EQ(settings->PlayUITweenByType(Tween::Close), 0.3f);
}

TEST_F(ViewTools, CentreItems) {
  for (int i = 0; i < 4; ++i) add("item", root);
  BaseUIViewComponent::SetItemsCentered(root, 100, 3, 1);
  // Three items 100 apart spread around zero, at 100, 0 and -100. The fourth child exceeds the
  // count and is switched off.
  EXPECT_EQ(root->child(0)->localPosition(), Vector3(0, 100, 0));
  EXPECT_EQ(root->child(2)->localPosition(), Vector3(0, -100, 0));
  EXPECT_FALSE(root->child(3)->object()->activeSelf());
}

}  // namespace
}  // namespace brelm
