/*
 * Tests what lights a scene: its controller and light maps, zones of fog and tint, lamps, timeline
 * tracks, light maps kept for templates, and sun shafts. The results are read from the current
 * Environment, the shader globals, the lights or the renderers, after a known number of frames.
 * Environment and the fog zones' shared object hold state across several objects, so the order in
 * which scenes open or the hero enters and leaves decides the outcome. The stage is made before
 * the objects that live on it.
 */
#include <gtest/gtest.h>

#include "engine/animation/TimelineDirector.h"
#include "engine/data/ImageFile.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "view/lighting/AtmosFogSunShaftCommon.h"
#include "view/lighting/EnviorenmentSettings.h"
#include "view/lighting/PrefabLightmapMono.h"
#include "view/lighting/SceneAmbientColorController.h"
#include "view/lighting/SceneFogController.h"
#include "view/lighting/SceneShaderController.h"
#include "view/lighting/props/LightProps.h"
#include "view/lighting/tracks/LightTracks.h"

namespace brelm {
namespace {

TEST(SceneLight, ASceneOnTopGivesTheMainSceneItsControllerAndLightMapsBack) {
  TestStage stage;
  SceneSet::addSource([](const std::string& name) -> SceneSet::Builder {
    return [name](Scene& scene) {
      // The object is made asleep, so the texture and the fog distance are set before its
      // controller starts to work with them.
      const auto object = SceneObject::createAsleep(name);
      const auto light = object->addComponent<SceneShaderController>();
      light->m_lightMapTexture = make<Texture>();
      light->m_FogEndDistance = name == "main" ? 100 : 7;
      Environment::of(scene).setLightMaps({LightMap()});
      scene.add(object);
    };
  });
  SceneSet::open("main");
  stage.frames(2);
  const Ptr<SceneShaderController> main = SceneShaderController::Instance();
  SceneSet::open("shop", SceneSet::Mode::Additive);
  stage.frames(2);
  EXPECT_NE(SceneShaderController::Instance(), main);
  SceneSet::close(SceneSet::find("shop"));
  stage.frames(2);
  ASSERT_EQ(SceneShaderController::Instance(), main);
  EXPECT_EQ(Environment::current().lightMaps().at(0).direction, main->m_lightMapTexture);
  EXPECT_EQ(Environment::current().fogEnd, 100);
  EXPECT_EQ(Shader::globals().getVector("_PlayerWorldPos").y, 1);

  main->SetOverrideLightStrength(true);
  main->m_LightStrength = 0.5f;
  stage.frame();
  // With the strength at 0.5 the fog ends at 1000 plus half its own distance: 1050 for 100, and
  // 1010 for 20 below. A value written from outside meanwhile becomes the new distance, so the end
  // of the override gives back 20 and not 100.
  EXPECT_EQ(Environment::current().fogEnd, 1050);
  EXPECT_TRUE(Shader::isKeywordEnabled("_KALVOREN"));
  Environment::current().fogEnd = 20;
  stage.frame();
  EXPECT_EQ(Environment::current().fogEnd, 1010) << "the hero has come into another fog";
  main->SetOverrideLightStrength(false);
  EXPECT_EQ(Environment::current().fogEnd, 20);
  main->SetOverrideLightStrength(true);
  stage.frame();
  // Destroyed in the middle of an override, the controller still has to take back its keyword and
  // its light maps, or they would go on in whatever comes next.
  destroyNow(main);
  EXPECT_FALSE(Shader::isKeywordEnabled("_KALVOREN"));
  EXPECT_TRUE(Environment::current().lightMaps().empty());
}

TEST(SceneLight, EachFaceOfACubeComesFromItsOwnBytes) {
  std::string faces;
  // A face has 2 * 2 pixels of 4 bytes, 16 bytes with the same value, from 0 for the first to 100
  // for the last. A face that took its bytes from the wrong offset would show the value of
  // another. For size 4 the six faces would need 384 bytes, but there are 96, so that call has to
  // throw.
  for (char side = 0; side < 6; ++side) faces.append(2 * 2 * 4, char(side * 20));
  const auto cube = SceneShaderController::CreateCubemap(faces, 2, PixelFormat::Rgba32);
  for (int side = 0; side < 6; ++side) EXPECT_EQ(cube->image(side).pixels, std::vector<uint8_t>(16, side * 20));
  EXPECT_THROW(SceneShaderController::CreateCubemap(faces, 4, PixelFormat::Rgba32), InvalidArgument);
}

struct FogZone : testing::Test {
  FogZone() {
    FogSettings{.fogColor = Color::white, .fogEndDistance = 100}.ApplyTo(Environment::current());
    // Who counts for the zones is asked through the shared object, so this one function holds for
    // the other zones made in the tests too. The colliders are told apart by the name of their
    // object.
    SceneFogController::Shared().checkFogAreaActive = [](const Ptr<SceneObject>& one) { return one->name() == "hero"; };
    zone->targetMode = Environment::FogMode::Linear;
    zone->targetEndDistance = 20;
    zone->targetColor = Color::black;
    zone->colorChangeSpeed = zone->densityChangeSpeed = 1;
  }
  // A frame lasts a quarter of a second here. At speed 1 a blend is done after four frames, and
  // two bring it halfway: from 100 towards 20 that is 60.
  float fogEndAfter(int frames) {
    stage.frames(frames, 0.25);
    return Environment::current().fogEnd;
  }
  TestStage stage;
  Ptr<SceneFogController> zone = SceneObject::create()->addComponent<SceneFogController>();
  Ptr<Collider> hero = SceneObject::create("hero")->addComponent<BoxCollider>(),
                soldier = SceneObject::create("soldier")->addComponent<BoxCollider>();
};

TEST_F(FogZone, BlendsInAndOutWithTheHeroWhoeverElseComesAndGoes) {
  zone->onTriggerEnter(soldier);
  EXPECT_EQ(fogEndAfter(2), 100);
  zone->onTriggerEnter(hero);
  EXPECT_EQ(fogEndAfter(2), 60);
  EXPECT_EQ(fogEndAfter(4), 20);
  zone->onTriggerExit(soldier);
  zone->onTriggerEnter(soldier);
  zone->onTriggerExit(hero);
  EXPECT_EQ(fogEndAfter(6), 100);
  EXPECT_EQ(Environment::current().fogColor, Color::white);
}

TEST_F(FogZone, ItsEndRestoresTheFogOnlyWhileTheHeroIsInside) {
  // A zone the hero has not entered must leave the fog alone when it goes. The one he stands in
  // has to put the old mode and colour back, for no exit will follow.
  destroyNow(SceneObject::create()->addComponent<SceneFogController>());
  EXPECT_EQ(fogEndAfter(1), 100);
  zone->targetMode = Environment::FogMode::Exponential;
  zone->targetDensity = 0.3f;
  zone->onTriggerEnter(hero);
  stage.frame();
  EXPECT_EQ(Environment::current().fogDensity, 0.3f);
  destroyNow(zone);
  EXPECT_EQ(Environment::current().fogMode, Environment::FogMode::Linear);
  EXPECT_EQ(Environment::current().fogColor, Color::white);
}

TEST_F(FogZone, WhereZonesTouchTheHeroSeesTheLastThatHeHasEntered) {
  const auto swamp = SceneObject::create()->addComponent<SceneFogController>();
  swamp->targetMode = Environment::FogMode::Linear;
  swamp->targetEndDistance = 5;
  swamp->colorChangeSpeed = swamp->densityChangeSpeed = 1;
  // The zone is entered a second time without an exit between, which makes it the last one again,
  // so its 20 wins over the swamp's 5. One exit is enough to leave it, and the swamp shows.
  for (const auto& entered : {zone, swamp, zone}) entered->onTriggerEnter(hero);
  EXPECT_EQ(fogEndAfter(6), 20);
  zone->onTriggerExit(hero);
  EXPECT_EQ(fogEndAfter(6), 5);
  swamp->onTriggerExit(hero);
  // Two frames leave the fog somewhere between 5 and 100 when he comes back. Had the zone taken
  // this passing value for the fog outside, the last check would not find 100.
  fogEndAfter(2);
  zone->onTriggerEnter(hero);
  EXPECT_EQ(fogEndAfter(6), 20);
  zone->onTriggerExit(hero);
  EXPECT_EQ(fogEndAfter(6), 100) << "not what was on its way when he came back";
}

TEST_F(FogZone, TheTintOfAPlaceStaysWithTheHeroWhoeverLeavesIt) {
  const auto scene = SceneObject::create()->addComponent<SceneShaderController>();
  const auto wood = SceneObject::create()->addComponent<SceneAmbientColorController>(),
             cave = SceneObject::create()->addComponent<SceneAmbientColorController>();
  wood->m_TargetColor = Color::red, cave->m_TargetColor = Color::black;
  // Twelve frames are three seconds, enough for the tint to settle; the fog distance is dropped.
  const auto tint = [&] { return fogEndAfter(12), scene->m_AmbientColor; };
  for (const auto& visitor : {hero, soldier}) wood->onTriggerEnter(visitor);
  wood->onTriggerExit(soldier);
  EXPECT_EQ(tint(), Color::red);
  cave->onTriggerEnter(hero);
  // He is in the cave before he leaves the wood, as where two places overlap. The late exit must
  // not take away the tint of the cave.
  wood->onTriggerExit(hero);
  EXPECT_EQ(tint(), Color::black);
  cave->onTriggerExit(hero);
  EXPECT_EQ(tint(), Color::white);
}

TEST(SceneLight, ALampNeverOvershootsInALongFrame) {
  TestStage stage;
  const auto light = SceneObject::create()->addComponent<Light>();
  light->object()->addComponent<WeatherSpotLight>();
  // The lamp gains 1 per second from darkness, so frames of 0.4 seconds give 0.4 and 0.8. The
  // third would give 1.2 and has to stop at 1, where it stays.
  for (const float expected : {0.4f, 0.8f, 1.0f, 1.0f}) {
    stage.frame(0.4);
    EXPECT_FLOAT_EQ(light->intensity, expected);
  }
}

TEST(SceneLight, ATrackBlendsALightWithWhatItWasAndPutsThatBack) {
  TestStage stage;
  const auto light = SceneObject::create()->addComponent<Light>();
  const auto clip = make<LightControlClip>();
  clip->length = 4, clip->blendIn = 2;
  clip->original->intensity = 5;
  const auto track = make<LightControlTrack>();
  track->name = "sun";
  track->clips.add(clip);
  const auto director = SceneObject::create()->addComponent<TimelineDirector>();
  director->timeline = make<Timeline>();
  director->timeline->tracks.add(track);
  director->bindings["sun"] = light;
  // At 0.5 a quarter of the blend of 2 seconds is done: 1 + (5 - 1) * 0.25 = 2. At 3 the clip has
  // full weight, so 5. A type cannot be mixed: it is still the light's own at a quarter and the
  // clip's at full weight.
  for (const auto& [time, intensity, type] :
       {std::tuple(0.5, 2.0f, Light::Type::Point), {3, 5, Light::Type::Directional}}) {
    director->setTime(time);
    director->evaluate();
    EXPECT_FLOAT_EQ(light->intensity, intensity);
    EXPECT_EQ(light->type, type);
  }
  director->stop();
  EXPECT_EQ(light->intensity, 1);
  EXPECT_EQ(light->type, Light::Type::Point);
}

TEST(SceneLight, ATemplateTakesTheLightMapsOfItsSceneOnce) {
  TestStage stage;
  const auto house = SceneObject::create()->addComponent<MeshRenderer>();
  const auto baked = house->object()->addComponent<PrefabLightmapMono>();
  const auto lit = SceneObject::create()->addComponent<MeshRenderer>();
  // The index starts at -1, so the passes offer 9 for scene 1, then 19 and 29 for scene 2. The
  // second offer for a scene is passed over, and 19 is kept.
  for (const int scene : {1, 2, 2}) {
    lit->lightMapIndex += 10;
    baked->StoreLightMapInfo(lit->object(), scene, false);
  }
  baked->ApplyBySceneID(2);
  // The template already has its light maps, so this call changes nothing; otherwise the index
  // would be 9.
  baked->ApplyBySceneID(1);
  EXPECT_EQ(house->lightMapIndex, 19);
}

TEST(SceneLight, TheSunMakesShaftsOnlyFromTheUpperHalfOfThePicture) {
  TestStage stage;
  const auto camera = SceneObject::create()->addComponent<Camera>();
  // The sun is ahead and above, ahead but below, behind, and far to the side, about 72 degrees
  // from straight ahead. The first alone gives shafts. sunDirection points the way the light
  // travels, hence the minus.
  for (const auto& [towardsSun, hasShafts] :
       {std::pair(Vector3(0, 0.3f, 1), true), {{0, -0.3f, 1}, false}, {{0, 0.3f, -1}, false}, {{3, 0.3f, 1}, false}}) {
    AtmosFogSunShaftCommon::Shared().sunDirection = -towardsSun.normalized();
    EXPECT_EQ(AtmosFogSunShaftCommon::ShouldRenderSunShaft({}, camera->projection() * camera->worldToCamera(), 1),
              hasShafts);
  }
}

}  // namespace

}  // namespace brelm
