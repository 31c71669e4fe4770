/*
 * Checks that fog and light maps belong to a scene and are reached through the active one, and
 * that choosing a quality preset overwrites the values in use.
 */
#include "engine/render/lights/Environment.h"

#include <gtest/gtest.h>

#include "RenderStage.h"
#include "engine/render/QualitySettings.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Scene.h"

using namespace engine;

namespace {

TEST(Environment, BelongsToItsSceneAndThatOfTheActiveOneCounts) {
  RenderStage stage;
  AssetStore::add("baked.png", make<Texture>(2, 2));
  AssetStore::addFile("village.scene", R"(
scene: village
environment:
  fog: true
  fogMode: Linear
  fogEnd: 80
  lightMaps: [{color: $baked.png}]
)");
  const Ptr<Scene> before = SceneSet::active();
  Environment::current().fogEnd = 5;
  ASSERT_TRUE(SceneSet::open("village", SceneSet::Mode::Additive));
  // An additively opened scene does not become the active one, so the value set above must still
  // be read after a frame.
  stage.frame();
  EXPECT_EQ(Environment::current().fogEnd, 5);

  SceneSet::setActive(SceneSet::find("village"));
  // Fetched only after the change of scene, because current() follows the active scene.
  Environment& village = Environment::current();
  EXPECT_TRUE(village.fog);
  EXPECT_EQ(village.fogMode, Environment::FogMode::Linear);
  EXPECT_EQ(village.fogEnd, 80);
  List<LightMap> maps = village.lightMaps();
  ASSERT_EQ(maps.count(), 1);
  EXPECT_TRUE(maps[0].color);
  maps.clear();
  EXPECT_EQ(village.lightMaps().count(), 1) << "what comes out is a copy";
  village.setLightMaps(maps);
  EXPECT_EQ(village.lightMaps().count(), 0);
}

TEST(QualitySettings, APresetReplacesAllValues) {
  RenderStage stage;
  QualitySettings high, low;
  low.shadows = QualitySettings::Shadows::Off;
  QualitySettings::setPresets({high, low});
  QualitySettings::current().pixelLights = 0;
  // There are two presets, so 8 is brought down to the last index, 1. The pixelLights set by hand
  // give way to the 4 that preset holds.
  QualitySettings::choose(8);
  EXPECT_EQ(QualitySettings::preset(), 1);
  EXPECT_EQ(QualitySettings::current().shadows, QualitySettings::Shadows::Off);
  EXPECT_EQ(QualitySettings::current().pixelLights, 4);
}

}  // namespace
