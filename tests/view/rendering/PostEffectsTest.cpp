/*
 * Runs full-screen effects on a scene camera and on a windows camera and judges them by the shader
 * names in the draw log, by pixels of the finished picture and by what the components expose. The
 * fixture supplies a bare camera, and each test adds the component it drives. Requests are made
 * first, frames are run next and results are read last; only the track test needs no frames, as it
 * calls the mixer itself. Three tests also check that temporary textures and camera buffers are
 * given back.
 */
#include <gtest/gtest.h>

#include "engine/data/ImageFile.h"
#include "engine/device/DeviceFacts.h"
#include "engine/picture/FramePicture.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawLog.h"
#include "engine/render/Render.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "view/lighting/AtmosFogSunShaftCommon.h"
#include "view/post/DummyBlurComponent.h"
#include "view/post/DummyMotionBlurComponent.h"
#include "view/post/PostEffectControlTrack.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/post/PostShaders.h"
#include "view/post/UICameraPostEffects.h"
#include "view/quality/ResolutionSys.h"

namespace brelm {
namespace {

struct ScreenEffects : testing::Test {
  ScreenEffects() {
    registerRender();
    // A shader made from its name alone is enough here, since the tests only look for that name in
    // the log.
    for (const char* name : {PostShaders::Combined, PostShaders::Bloom, PostShaders::SunShaft, PostShaders::Blur,
                             PostShaders::RadialBlur, PostShaders::Skin})
      Shader::add(shaders.emplace_back(make<Shader>(name)));
    camera = SceneObject::create("main")->addComponent<Camera>();
  }
  // Runs after the test's body while the members still exist, so an error collected at any point
  // of the test fails it.
  ~ScreenEffects() override { EXPECT_TRUE(TestStage::takeErrors().empty()); }
  static bool drew(const char* shader) { return DrawLog::text().find(shader) != std::string::npos; }
  // The four frames come first, so that what is released over the next frames still counts as
  // given back.
  void expectAllGivenBack() {
    stage.frames(4);
    EXPECT_EQ(RenderTexture::temporariesOut(), 0);
    for (const auto event : {Camera::Event::AfterOpaque, Camera::Event::AfterTransparent})
      EXPECT_TRUE(camera->buffers(event).empty());
  }

  // Declared first, so it is built before the shaders and the camera and outlives both.
  TestStage stage;
  List<Ptr<Shader>> shaders;
  Ptr<Camera> camera;
};

TEST_F(ScreenEffects, AllAtOnceStillShowTheSceneAndGiveEverythingBackWhenInterrupted) {
  DeviceFacts& device = DeviceFacts::current();
  // The platform and screen size must be in place before ResolutionSys is first asked for below.
  device.platform = Platform::Android;
  device.screenWidth = 1280, device.screenHeight = 720;
  ResolutionSys::Instance();
  const auto box = SceneObject::create()->addComponent<MeshRenderer>();
  box->setSharedMesh(Mesh::shape(Mesh::Shape::Cube));
  box->setSharedMaterial(make<Material>());
  box->sharedMaterial()->setColor(Color::red);
  box->transform()->setPosition({0, 0, 3});

  const auto driver = camera->object()->addComponent<PostEffectsBehaviour>();
  AtmosFogSunShaftCommon::Shared().sunDirection = {0, -0.3f, -1};
  PostEffectsBehaviour::SwithPostEffects({.bloom = true, .skin = true, .sunShafts = true});
  PostEffectsBehaviour::HandleScreenGray(true);
  PostEffectsBehaviour::HandleRadialBlur(RadialBlurType::enhance, 1, 0, 0, 1, nullptr);
  PostEffectsBehaviour::Shared().DoGrabSceneTexture = true;
  stage.frame();
  EXPECT_EQ(PostEffectsBehaviour::SceneRTWidth(), 1024);
  for (const char* shader : {PostShaders::Bloom, PostShaders::SunShaft, PostShaders::RadialBlur, PostShaders::Skin})
    EXPECT_TRUE(drew(shader)) << shader << "\n" << DrawLog::text();
  const Image picture = FramePicture::take();
  // Row 360, column 640, four bytes a pixel: the centre of the 1280 by 720 picture, where the red
  // cube has to show through all the effects.
  const uint8_t* middle = &picture.pixels[(360 * 1280 + 640) * 4];
  EXPECT_TRUE(middle[0] > 250 && middle[2] < 5);
  // Byte 2 is the blue of the first pixel, in a corner away from the cube.
  EXPECT_GT(picture.pixels[2], 100);

  // The platform changes under a running component, which must go from the reduced width of 1024
  // to the full 1280 with the next frame.
  DeviceFacts::current().platform = Platform::Linux;
  stage.frame();
  EXPECT_EQ(PostEffectsBehaviour::SceneRTWidth(), 1280);
  driver->SetNeedSceneRT(true);
  EXPECT_EQ(driver->GetRenderRT(), camera->target);
  // The scene texture is still requested here, so the component has to let go of the camera's
  // target while it is in use.
  destroy(driver);
  expectAllGivenBack();
  EXPECT_FALSE(camera->target);
}

TEST_F(ScreenEffects, ARadialBlurThatStaysIsEndedOnlyByAReduction) {
  const auto blur = camera->object()->addComponent<PostEffectsBehaviour>()->motionBlurComponent;
  // Each call continues from the state the last one left, so the order of the four expectations
  // matters. With a peak of 2 and a rise of 0.5 seconds, one frame of 0.25 gives 2 * 0.25 / 0.5 =
  // 1.
  const auto distanceAfter = [&](RadialBlurType type, int frames) {
    PostEffectsBehaviour::HandleRadialBlur(type, 2, 0.5f, 1, 1, nullptr);
    stage.frames(frames, 0.25);
    return blur->BlurDistance();
  };
  EXPECT_EQ(distanceAfter(RadialBlurType::enhance, 1), 1);
  // The blur that stays is not replaced by this request: 2.25 seconds later it is still at its
  // full 2.
  EXPECT_EQ(distanceAfter(RadialBlurType::vary, 9), 2);
  EXPECT_EQ(distanceAfter(RadialBlurType::reduce, 2), 1);
  // Asked for during the reduction, this one is dropped too, and the reduction runs on to 0.
  EXPECT_EQ(distanceAfter(RadialBlurType::vary, 6), 0);
  expectAllGivenBack();
}

TEST_F(ScreenEffects, TheBlurBehindWindowsFadesInStaysAndFadesOut) {
  const auto blur = camera->object()->addComponent<PostEffectsBehaviour>()->dummyBlurComponent;
  blur->model->isEnabled = blur->model->m_IsForward = true;
  stage.frames(30);
  EXPECT_EQ(blur->BlurRT()->width(), DeviceFacts::current().screenWidth / 4);
  blur->model->m_IsForward = false;
  // The way back is counted from 0 again, so the progress left by the fade in has to be cleared.
  blur->model->m_Process = 0;
  stage.frames(30);
  // Both must be gone: the end of the fade switches the model off and gives up the texture.
  EXPECT_FALSE(blur->model->isEnabled || blur->BlurRT());
}

TEST_F(ScreenEffects, ThoseOfAWindowsCameraRunOnlyWhileOneIsAskedFor) {
  const auto effects = camera->object()->addComponent<UICameraPostEffects>();
  stage.frame();
  // With nothing asked for, the component switches itself off; the next request has to switch it
  // on again.
  EXPECT_FALSE(effects->enabled());
  effects->EnableMotionBlur(RadialBlurType::vary, 1, 0.1f, 0.1f, 1, nullptr);
  stage.frame();
  EXPECT_TRUE(drew(PostShaders::RadialBlur));
  stage.frames(15);
  EXPECT_FALSE(effects->enabled());

  effects->SetEnableUISkin(true);
  effects->SetEnableUIBloom(true);
  for (const bool isAfforded : {true, false}) {
    // The shared switch overrules the component's own wish for skin, while the combining pass goes
    // on because bloom is still wanted.
    UICameraPostEffects::Shared().EnableSkin = isAfforded;
    stage.frame();
    EXPECT_EQ(drew(PostShaders::Skin), isAfforded);
    EXPECT_TRUE(drew(PostShaders::Combined));
  }
  expectAllGivenBack();
}

TEST_F(ScreenEffects, ATrackGreysThePictureOnceAClipDominatesAndNotBeyondItsEnd) {
  const auto driver = camera->object()->addComponent<PostEffectsBehaviour>();
  const ColorAdjustModel& model = *driver->profile->colorAdjust;
  const auto gray = make<PostEffectControlBehaviour>();
  gray->enableGray = true;
  const auto mixer = make<PostEffectControlTrack>()->createMixer();
  // At exactly 0.5 the clip does not dominate yet, so the model stays off although the intensity
  // is already written as 1 - 0.5. At 0.75 it is on with 0.25.
  for (const float weight : {0.5f, 0.75f}) {
    const TimelineBehaviour::Input clip{gray, weight};
    mixer->onMix({&clip, 1}, driver);
    EXPECT_EQ(model.isEnabled, weight > 0.5f);
    EXPECT_FLOAT_EQ(model.settings.grayItensity, 1 - weight);
  }
  mixer->onDestroy();
  EXPECT_FALSE(model.isEnabled);
  EXPECT_EQ(model.settings.grayItensity, 1);
}

}  // namespace

}  // namespace brelm
