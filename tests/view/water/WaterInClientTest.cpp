#include "client/MapStage.h"
#include "engine/render/DrawLog.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "view/passes/Decal.h"
#include "view/water/WaterRenderer.h"

namespace brelm {

namespace {

TEST(WaterInClient, TheGamesCameraDrawsWaterDecalsAndSmoothEdges) {
  MapStage map;
  map.enter();
  const int texturesBefore = RenderTexture::temporariesOut();
  const auto pond = SceneObject::create("Pond");
  pond->setActive(false);
  const auto surface = pond->addComponent<MeshRenderer>();
  surface->setSharedMesh(Mesh::shape(Mesh::Shape::Quad));
  surface->setSharedMaterial(make<Material>(make<Shader>("Water")));
  pond->addComponent("WaterRenderer");
  pond->addComponent<Decal>()->m_isParticleDecal = false;
  pond->setActive(true);
  map.script("WrapSys.EnableAntiAliasing(true)");
  map.run(0.1);

  EXPECT_TRUE(surface->material()->getTexture("_ReflectionTex"));
  EXPECT_TRUE(surface->material()->isKeywordEnabled("_USE_DEPTH_ON"));
  EXPECT_TRUE(surface->material()->isSet("_DecalWorldToLocalMatrix"));
  EXPECT_TRUE(std::ranges::any_of(
      DrawLog::entries(), [](const DrawEntry& entry) { return entry.shader && entry.shader->name() == "trvn/FXAA"; }));
  destroy(pond);
  map.run(0.1);
  EXPECT_EQ(RenderTexture::temporariesOut(), texturesBefore);
}

}  // namespace

}  // namespace brelm
