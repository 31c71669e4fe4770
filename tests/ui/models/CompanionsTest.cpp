/*
 * Tries the helpers around a model view: the blurred background, clicks on the model, weapons that
 * take turns, fading, and cameras that draw into textures. The first four tests share the stage of
 * ViewStage and start with begin(), while the two camera tests build a bare TestStage. Where
 * events matter, a handler notes them and takeCalls() returns the notes and empties them, so each
 * check sees only what happened since the one before.
 */
#include "core/events/EventSys.h"
#include "core/time/ActorClock.h"
#include "core/tools/M2Util.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/effects/Projector.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "ui/BrelmUITools.h"
#include "ui/models/BlurBackgroundRender.h"
#include "ui/models/CDragRotate.h"
#include "ui/models/UIShadowRender.h"
#include "ui/models/UITextureRendererImage.h"
#include "ui/models/ViewStage.h"
#include "ui/models/views/Brelm3DHeroRenderer.h"
#include "ui/models/views/Brelm3DWeaponFadeRender.h"
#include "view/post/DummyBlurComponent.h"
#include "view/post/PostEffectsBehaviour.h"

namespace brelm {

namespace {

struct ViewCompanions : ViewStage {};

TEST_F(ViewCompanions, TheBlurLastsUntilTheLastBackgroundEnds) {
  begin();
  // Notes the kind of each blur event: 1 when a background begins and 2 when the blur ends.
  EventSys::AddHandler(EEventType::UIBlur,
                       [](const Ptr<Object>& kind, const Ptr<Object>&) { TestStage::note(toText(kind)); });
  const auto first = widget->object()->addComponent<BlurBackgroundRender>();
  const auto second = addWidget("second")->object()->addComponent<BlurBackgroundRender>();
  const auto picture = second->object()->component<UiTexture>();
  const auto blur = PostEffectsBehaviour::GetActivePostEffects()->dummyBlurComponent;
  // The second background still needs the blur, so this must not add a 2 to the notes.
  first->setEnabled(false);
  run(0.2);
  EXPECT_EQ(TestStage::takeCalls(), "1 1");
  ASSERT_TRUE(blur->BlurRT());
  EXPECT_EQ(picture->mainTexture(), blur->BlurRT());

  DeviceFacts::current().screenWidth = 2340, DeviceFacts::current().screenHeight = 1080;
  run(0.1);
  // The height is always 750 and the width follows the screen: 750 * 2340 / 1080 = 1625.
  EXPECT_EQ(Vector2(static_cast<float>(picture->width()), static_cast<float>(picture->height())), Vector2(1625, 750));
  second->setEnabled(false);
  EXPECT_EQ(TestStage::takeCalls(), "2");
  EXPECT_FALSE(blur->model->isEnabled);

  second->setEnabled(true);
  // Switches the blur off behind the background's back, so there is no blurred picture to show.
  // The background then takes a ready-made texture, or shows nothing at all if its flag forbids
  // that.
  blur->model->isEnabled = false;
  frame();
  second->SetTexture();
  EXPECT_EQ(picture->mainTexture()->name(), "fade_blur");
  second->isShowBlurBgOnLowPerformanceDevice = false;
  second->SetTexture();
  EXPECT_FALSE(picture->enabled());
}

TEST_F(ViewCompanions, ClicksPlayTheListInTurnButNotTooOften) {
  begin();
  script("showHero(101)");
  awaitShown();
  const Ptr<Animator> animator = widget->object()->componentInChildren<Animator>();
  // The list names idle and has victory twice, yet clicks only go back and forth between victory
  // and roll.
  widget->object()->component<CDragRotate>()->InitPlayerModel(widget, nullptr, "",
                                                              {"idle", "victory", "roll", "victory"}, nullptr, "");
  const auto clickAfter = [&](double seconds) {
    // Back to idle first, so a click that is ignored can be told from one that plays something.
    animator->play("idle");
    run(seconds);
    // A drag without any length counts as a click.
    drag({}, 0), frame();
    return animator->currentState().clip->name();
  };
  const std::string one = clickAfter(1);
  // A click too soon after the last one does nothing. It does not use up a turn either, as the
  // next one plays the other animation.
  EXPECT_EQ(clickAfter(0.25), "idle");
  EXPECT_THAT(std::vector({one, clickAfter(1)}), testing::UnorderedElementsAre("victory", "roll"));
  EXPECT_EQ(clickAfter(1), one);
}

TEST_F(ViewCompanions, TheWeaponsTakeTurnsUntilTheViewGoes) {
  addRows("ResShowmodelList", "- {ID: {weapon: 77, title: 1}, model: [axe]}");
  begin();
  script("showHero(101, {extras = {superWeaponID = '77'}})");
  awaitShown();
  const Ptr<SceneObject> holder = SceneObject::create();
  const Ptr<Component> loop = holder->addComponent("UILoopChangeWeaponController");
  const Value arguments[] = {widget->object()->component<Brelm3DHeroRenderer>(), 77};
  loop->callMethod("InitSuperWeaponData", arguments);
  // Waits for the weapon and returns the last digit of the clock's second at which it came. The
  // results 5 and 0 mean that the weapons change every five seconds by the clock, not by the time
  // since the start; 12 seconds cover a full round of ten.
  const auto secondOf = [&](const char* weapon) {
    EXPECT_TRUE(runUntil([&] { return bool(BrelmUITools::GetTrans(widget, weapon)); }, 12));
    return ActorClock::Now().scalari() % 10;
  };
  EXPECT_EQ(secondOf("axe(Clone)"), 5);
  EXPECT_EQ(secondOf("spear(Clone)"), 0);
  // The loop sits on an object of its own and would outlive the view. It has to notice the loss
  // and remove itself within about a second.
  destroy(widget->object());
  run(1.1);
  EXPECT_FALSE(loop);
}

TEST_F(ViewCompanions, FadesKeepTheFirstShaderAndGiveItBack) {
  begin();
  // The fade looks for a shader with the same name and "_Alpha" behind it, so this one has to be
  // known beforehand. "Other" has no such partner and must stay as it is.
  Shader::add(make<Shader>("Morva2/Character_Low_Quality_Alpha"));
  M2Util::Shared().m_getShaderCb = &M2Util::FindByName;
  const auto own = make<Shader>("Morva2/Character_Low_Quality"), other = make<Shader>("Other");
  const auto renderer = SceneObject::create()->addComponent<MeshRenderer>();
  renderer->setSharedMaterials({make<Material>(own), make<Material>(other)});
  const auto fade = renderer->object()->addComponent<Brelm3DWeaponFadeRender>();
  fade->StartFade(true, 1);
  // Starts while the first fade has already put its shader in. If it took that one for the
  // original, StopFade would give back the wrong shader.
  fade->StartFade(false, 2);
  run(0.5);
  // Fading out from 1 over 2 seconds leaves 1 - 0.5 / 2 = 0.75 after half a second.
  EXPECT_NEAR(renderer->material()->getFloat("_AlphaValue"), 0.75f, 0.03f);
  EXPECT_NE(renderer->material()->shader(), own);
  EXPECT_EQ(renderer->materials()[1]->shader(), other);
  fade->StopFade();
  frame();
  EXPECT_EQ(renderer->material()->getFloat("_AlphaValue"), 1);
  EXPECT_EQ(renderer->material()->shader(), own);
}

TEST(CameraPictures, AWidgetShowsACameraOnlyWhileItIsEnabled) {
  TestStage stage;
  const auto camera = SceneObject::create()->addComponent<Camera>();
  // Nothing else here ties the camera to the image, which has to find it by this tag.
  camera->object()->setTag("MainCamera");
  const auto widget = SceneObject::create()->addComponent<UiTexture>();
  widget->setMainTexture(Texture::black());
  const auto image = widget->object()->addComponent<UITextureRendererImage>();
  // The second round shows that the widget's own texture is remembered anew each time and that a
  // camera once released can be used again.
  for (int round = 0; round < 2; ++round) {
    image->setEnabled(true);
    EXPECT_EQ(camera->target->format(), PixelFormat::Rgb565);
    EXPECT_EQ(widget->mainTexture(), camera->target);
    image->setEnabled(false);
    EXPECT_FALSE(camera->target);
    EXPECT_EQ(widget->mainTexture(), Texture::black());
  }
}

TEST(CameraPictures, AShadowsCameraAndProjectorChangeTheirTextureTogether) {
  TestStage stage;
  const auto camera = SceneObject::create()->addComponent<Camera>();
  const auto projector = SceneObject::create("", camera->transform())->addComponent<Projector>();
  projector->material = make<Material>();
  const auto shadow = camera->object()->addComponent<UIShadowRender>();
  // The shadow gives the camera its texture in this frame; before it there is none to compare
  // with.
  stage.frame();
  const Ptr<RenderTexture> first = camera->target;
  shadow->ChangeTextureSize(512);
  // The texture already has this size, so it is kept and not made again.
  EXPECT_EQ(camera->target, first);
  shadow->ChangeTextureSize(256);
  // A new size releases the old texture. Camera and projector must both move to the new one, or
  // the shadow would be drawn from a texture that is gone.
  EXPECT_FALSE(first->isCreated());
  EXPECT_EQ(camera->target->width(), 256);
  EXPECT_EQ(projector->material->getTexture("_ShadowTex"), camera->target);
}

}  // namespace

}  // namespace brelm
