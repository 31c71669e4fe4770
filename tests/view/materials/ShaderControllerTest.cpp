/*
 * Tests how a controller lays hit and rim lights, frost, ghosts, gray and window shaders over a
 * model and takes them off again. Requests go to looks, frames let time pass, and the result is
 * read from the renderer's own material or, if a BakedPlayer skins the model, from that player.
 * Lights compete by priority, and when one ends, what still lasts is seen again. The fixture's
 * destructor fails a test that has left errors behind.
 */
#include <gmock/gmock.h>

#include "engine/animation/BakedPlayer.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "view/lighting/SceneShaderController.h"
#include "view/materials/CharacterLightTools.h"
#include "view/materials/ShaderControllerDLL.h"

namespace brelm {
namespace {

struct ShaderController : testing::Test {
  static constexpr char kOwn[] = "trvn/CharactorStandardRoughness";

  ShaderController() {
    Layers::load("8 Player\n19 SafeArea");
    for (const char* name : {kOwn, "trvn/CharactorStandardRoughnessAlpha", "trvn/UICharactorStandardRoughness"})
      Shader::add(make<Shader>(name));
    renderer->setSharedMaterial(shared = make<Material>(Shader::find(kOwn)));
  }
  ~ShaderController() override { EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty()); }

  // Asks for a red light of power 3 and tells whether it was accepted. Red has 1 in its first
  // channel, so strength() reads 1 * 3 = 3 while the light is full. Without useLight it is a rim
  // light.
  bool light(int priority, float time, bool useLight = true) const {
    return looks->HitLightOn(priority, useLight, false, Color::red, 1, /*power=*/3, time, 1, {}, 0.25f, 2, 0);
  }
  Material& own() const { return *renderer->material(); }
  float strength() const { return own().getVector("_HitLightColor").x; }

  // Declared first, so that the stage exists before the objects below are made and outlives them
  // when the fixture is taken down.
  TestStage stage;
  Ptr<SceneObject> model = SceneObject::create("model");
  Ptr<MeshRenderer> renderer = model->addComponent<MeshRenderer>();
  Ptr<ShaderControllerDLL> looks = model->addComponent<ShaderControllerDLL>();
  Ptr<Material> shared;
};

TEST_F(ShaderController, AHitLightHoldsThenFadesThenGoes) {
  ASSERT_TRUE(light(100, 2));
  // After 20 frames the light is still full, after 63 it has fallen to about half of 3, and after
  // 103 it is gone. The shared material must stay without entries, as other models may use it.
  stage.frames(20);
  EXPECT_EQ(strength(), 3);
  stage.frames(43);
  EXPECT_NEAR(strength(), 1.5, 0.1);
  stage.frames(40);
  EXPECT_FALSE(looks->isHighLightOn);
  EXPECT_TRUE(own().keywords().empty());
  EXPECT_TRUE(shared->entries().empty());
}

TEST_F(ShaderController, PrioritiesDecideWhoLightsTheModel) {
  looks->EnableFrozon(true);
  // Frost turns away 300 but lets 450 pass. An equal priority replaces the running light, which
  // the new time of 5 shows, though the rim light is not seen through the frost. After the thaw
  // the 450 still lasts and keeps out 1, until HitLightOff makes room.
  EXPECT_FALSE(light(300, 1));
  EXPECT_TRUE(light(450, 1));
  EXPECT_TRUE(light(450, 5, /*useLight=*/false));
  EXPECT_EQ(looks->m_effectTime, 5);
  EXPECT_FALSE(own().isKeywordEnabled("_RIMLIGHT_ON"));
  looks->EnableFrozon(false);
  EXPECT_FALSE(light(1, 1));
  looks->HitLightOff();
  EXPECT_TRUE(light(1, 1));
}

TEST_F(ShaderController, WhatLastsIsSeenAgainAfterTheLightOfABlow) {
  const auto player = SceneObject::create()->addComponent<BakedPlayer>();
  for (const bool isBaked : {false, true}) {
    looks->SetSkinningPlayer(isBaked ? player : nullptr);
    ASSERT_TRUE(light(1, 1));
    ASSERT_TRUE(light(1, ShaderControllerDLL::kUntilSwitchedOff, /*useLight=*/false));
    EXPECT_FALSE(own().isKeywordEnabled("_HITLIGHT_ON"));
    // A short blow of higher priority covers the rim light that lasts until it is switched off.
    // After 70 frames the blow is over, and the rim light has to be back without a new request.
    ASSERT_TRUE(light(100, 1));
    stage.frames(70);
    EXPECT_TRUE(isBaked ? player->effect == BakedPlayer::Effect::RimLight : own().isKeywordEnabled("_RIMLIGHT_ON"));
    EXPECT_FALSE(own().isKeywordEnabled("_HITLIGHT_ON"));
    looks->HitLightOff();
  }
  // The loop ended with the baked player, so the effects from here on are read from it.
  light(0, 1);
  looks->EnableFrozon(true);
  stage.frames(70);
  EXPECT_EQ(player->effect, BakedPlayer::Effect::Frozen);
  EXPECT_FALSE(light(0, 1)) << "he would look thawed";
}

TEST_F(ShaderController, AGhostThatReturnsDuringItsFadeStays) {
  looks->EnableGhostLight(true, /*bToggleTransparent=*/true, false);
  EXPECT_EQ(own().shader()->name(), concat(kOwn, "Alpha"));
  looks->EnableGhostLight(false, true, /*bFading=*/true);
  stage.frames(25);
  EXPECT_NEAR(own().getVector("_ghostLightParam").x, 0.5, 0.01);
  // The ghost comes back with its fade half done. What is left of that fade must not switch it
  // off, so 50 more frames are run before the check.
  looks->EnableGhostLight(true, false, false);
  stage.frames(50);
  EXPECT_TRUE(own().isKeywordEnabled("_GHOST_ON"));
  looks->EnableGhostLight(false, false, false);
  stage.frame();
  EXPECT_FALSE(own().isKeywordEnabled("_GHOST_ON"));
}

TEST_F(ShaderController, SwitchingItOffTakesEverythingBackUnlessItIsPaused) {
  light(1, 5);
  looks->EnableFrozon(true);
  looks->EnableGhostLight(true, true, false);
  SceneShaderController::Shared().EnableSceneGray = true;
  stage.frame();
  looks->SetPause(true);
  model->setActive(false);
  // Hit light, frost, ghost and the scene's gray were switched on, and the pause keeps their four
  // keywords although the model goes inactive. Without the pause the same step clears them and
  // restores the shader.
  EXPECT_EQ(own().keywords().count(), 4);
  model->setActive(true);
  looks->SetPause(false);
  model->setActive(false);
  EXPECT_TRUE(own().keywords().empty());
  EXPECT_EQ(own().shader()->name(), kOwn);
}

TEST_F(ShaderController, PlayersKeepTheirColoursAndWindowsHaveShadersOfTheirOwn) {
  model->setLayer(Layers::number("Player"));
  looks->EnableGray(true);
  // The wish for gray is remembered, but on the Player layer it is not shown.
  EXPECT_TRUE(looks->isGrayOn);
  EXPECT_FALSE(own().isKeywordEnabled("_GRAYSURF_ON"));
  // The answer tells whether the shader was changed: there is nothing to take back before the
  // window shader has been put on.
  EXPECT_FALSE(looks->ToggleCharactorUIShader(false));
  EXPECT_TRUE(looks->ToggleCharactorUIShader(true));
  EXPECT_EQ(own().shader()->name(), "trvn/UICharactorStandardRoughness");
  EXPECT_TRUE(looks->ToggleCharactorUIShader(false));
  EXPECT_EQ(own().shader()->name(), kOwn);
}

TEST_F(ShaderController, ASkinnedModelKeepsItsSharedMaterial) {
  const auto player = model->addComponent<BakedPlayer>();
  looks->SetSkinningPlayer(player);
  light(1, 1);
  stage.frame();
  EXPECT_EQ(player->effect, BakedPlayer::Effect::HitLight);
  EXPECT_EQ(player->propertyBlock()->getVector("_HitLightColor").x, 3);
  looks->EnableGhostLight(true, true, false);
  EXPECT_TRUE(player->isTransparent);
  model->setActive(false);
  EXPECT_EQ(player->effect, BakedPlayer::Effect::None);
  EXPECT_FALSE(player->isTransparent);
  EXPECT_EQ(renderer->sharedMaterial(), shared);
}

TEST_F(ShaderController, TheLightToolWritesItsSlotOfTheSharedMaterial) {
  SceneObject::create("Root_node", model->transform())->transform()->setEulerAngles({0, 90, 0});
  const auto lamp = SceneObject::create("lamp");
  lamp->transform()->setPosition({4, 0, 0});
  lamp->addComponent<Light>();
  const auto tool = lamp->addComponent<CharacterLightTools>();
  tool->m_Target = model;
  tool->m_LightIndex = 2;
  stage.frame();
  // Slot 2 is the second component, and the lamp stands 4 away from the model, hence (0, 4). The
  // node is turned by 90 degrees and so faces positive x, where the lamp is; the 1 in w is the
  // cosine of the angle between them.
  EXPECT_EQ(shared->getVector("_LocalPointLightDistance"), Vector4(0, 4));
  EXPECT_NEAR(shared->getVector("_LocalPointLightInfo2").w, 1, 1e-4) << "the node looks at it already";
}

}  // namespace
}  // namespace brelm
