/*
 * Checks two ways to draw less terrain: hiding meshes that baked data calls unseen from the
 * camera's cell, and baking ground into a cache of tiles found through a page table. The first
 * fixture writes a small data file, loads it and reads back which models still show a renderer
 * after a frame. The ground tests ask for tiles directly, or walk a hero over the ground and
 * follow page table entry, layer and last draw into that layer to see whether they agree.
 */
#include <gtest/gtest.h>

#include "core/files/ZipHelper.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawLog.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Render.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "view/terrain/MipLevel.h"
#include "view/terrain/OcclusionCulling.h"
#include "view/terrain/OcclusionData.h"
#include "view/terrain/PVT.h"

namespace brelm {
namespace {

/// Two by two cells of ten metres. From cell 1 the tower (0) is hidden behind wall (1) and gate (300) on one ray, and
/// the well (2) for good.
struct Occlusion : testing::Test {
  // Packs one ray as bits, given as offset, value and width: the number of blockers, 2, in bits 0
  // to 2, then wall 1 from bit 3 and gate 300 from bit 12. Nine bits hold numbers up to 511, so
  // 300 fits.
  Occlusion() {
    MeshRays rays{.meshId = 0, .numRays = 1};
    OcclusionDataBatch::SetBits(rays.rayList, 0, 2, 3);
    OcclusionDataBatch::SetBits(rays.rayList, 3, 1, 9);
    OcclusionDataBatch::SetBits(rays.rayList, 12, 300, 9);
    file = OcclusionDataBatch{{0, 0, 10, 2}, {{1, {rays}, "\x02"}}}.SerializeOcclusionData();
    culling->mainCamera = SceneObject::create()->addComponent<Camera>();
    stage.frame();
  }
  // The order counts: names and cells are loaded first, then the models are inserted, and only
  // then is the set declared ready.
  void load(const std::string& cells) {
    OcclusionCulling::Load(R"([{"meshId": 0, "nodeName": "tower/mesh"}, {"meshId": 1, "nodeName": "wall/mesh"},
                               {"meshId": 2, "nodeName": "well/mesh"}, {"meshId": 300, "nodeName": "gate/mesh"}])",
                           CompressTools::ZipHelper::Compress(cells));
    for (const Ptr<SceneObject>& model : {tower, wall, well, gate}) OcclusionCulling::InsertGameObject(model);
    OcclusionCulling::SetMeshGoInitializeState(true);
  }
  // The child's name makes the path from the model down, such as "tower/mesh", match the node
  // names listed in load.
  static Ptr<SceneObject> building(const char* name) {
    const auto model = SceneObject::create(name, SceneObject::create("site")->transform());
    SceneObject::create("mesh", model->transform())->addComponent<MeshRenderer>();
    return model;
  }
  // The camera's place takes effect in the frame that follows. Names come in a fixed order, each
  // with a blank behind it, so the results can be compared as text.
  std::string seenFrom(float x, float z) {
    culling->mainCamera->transform()->setPosition({x, 0, z});
    stage.frame();
    std::string names;
    for (const Ptr<SceneObject>& model : {tower, wall, well, gate}) {
      if (model->componentInChildren<MeshRenderer>()) names += model->name() + " ";
    }
    return names;
  }

  TestStage stage;
  std::string file;
  Ptr<OcclusionCulling> culling = SceneObject::create()->addComponent<OcclusionCulling>();
  Ptr<SceneObject> tower = building("tower"), wall = building("wall"), well = building("well"), gate = building("gate");
};

// With ten metre cells (15, 5) is column 1 of row 0, so cell 1. (-5, 15) is column -1 of row 1,
// and -1 + 1 * 2 is 1 as well, so the column itself must be checked and not just the number.
TEST_F(Occlusion, AMeshIsHiddenUntilAllThatBlocksOneOfItsRaysHasGone) {
  load(file);
  EXPECT_EQ(seenFrom(15, 5), "wall gate ");
  // Left of the second row, where the number would be that of cell 1.
  EXPECT_EQ(seenFrom(-5, 15), "tower wall well gate ");
  // One of the two blockers is left on the ray, so the tower stays hidden until the gate goes too.
  // Removal ends a model's part in the culling but keeps its object, which is why the wall is
  // still listed.
  OcclusionCulling::RemoveGameObject(wall);
  EXPECT_EQ(seenFrom(15, 5), "wall gate ");
  OcclusionCulling::RemoveGameObject(gate);
  EXPECT_EQ(seenFrom(15, 5), "tower wall gate ");
  // A removed model must be shown again, even one that was hidden for good.
  OcclusionCulling::RemoveGameObject(well);
  EXPECT_EQ(seenFrom(15, 5), "tower wall well gate ");
}

TEST_F(Occlusion, ADamagedFileHidesNothing) {
  std::string boasting = file;
  // One file has its full length but a changed byte; the others are cut off at each length from 0
  // up to one byte short.
  boasting[17] = '\x7f';
  List<std::string> damaged{boasting};
  for (size_t size = 0; size < file.size(); ++size) damaged.add(file.substr(0, size));
  for (const std::string& cells : damaged) {
    load(cells);
    // Taking the errors also empties the list, so each round must report exactly one of its own.
    EXPECT_EQ(TestStage::takeErrors().size(), 1u);
    EXPECT_EQ(seenFrom(15, 5), "tower wall well gate ");
  }
}

TEST(BakedGround, ACancelledTaskGivesItsTileBack) {
  // This cache has a single tile, layer 5, so a new request can only be met by taking it from its
  // holder.
  MipLevel cache(8, 8, 1, 5, 6);
  cache.DistributeTile(3);
  cache.RenderAndUpdateTile();
  // Place 4 takes the tile from 3 before anything is drawn. While that task waits, the tile cannot
  // be given on, so 6 is refused.
  EXPECT_TRUE(cache.DistributeTile(4));
  EXPECT_FALSE(cache.DistributeTile(6));
  EXPECT_EQ(cache.LayerOf(3), MipLevel::kNone);
  // The tile was never redrawn and still shows 3, so cancelling returns it to 3.
  cache.ClearTasks();
  EXPECT_EQ(cache.LayerOf(3), 5);
  EXPECT_EQ(cache.LayerOf(4), MipLevel::kNone);
}

TEST(BakedGround, ThePageTableAlwaysLeadsToTheTileThatShowsTheHerosPlace) {
  TestStage stage;
  registerRender();
  DeviceFacts::current().platform = Platform::Android;
  GraphicsDevice::current().shaderLevel = 50;
  const auto camera = SceneObject::create()->addComponent<Camera>();
  camera->object()->setTag("MainCamera");
  const auto ground = SceneObject::create()->addComponent<MeshRenderer>();
  ground->setSharedMesh(Mesh::shape(Mesh::Shape::Cube));
  ground->setSharedMaterial(make<Material>());
  ground->transform()->setLocalScale({64, 1, 64});
  // A cube 64 wide round 32 covers 0 to 64, so a place divided by 64 is its place on the ground's
  // texture.
  ground->transform()->setPosition({32, 0, 32});
  const auto baker = ground->object()->addComponent<PVT>();
  baker->mTerrainRender = ground;
  PVT::Shared().enablePVT = true;

  // Remembers for each layer the last rectangle drawn into it, as the texture array itself would.
  std::map<int, Vector4> shown;
  const auto frame = [&] {
    stage.frame();
    int draws = 0;
    for (const DrawEntry& entry : DrawLog::entries()) {
      // Draws without tile numbers give an empty list and are not counted.
      const std::vector<float> layers = entry.block.getFloats("_Tile_Idx");
      for (size_t i = 0; i < layers.size(); ++i) shown[int(layers[i])] = entry.block.getVectors("_Tile_ST")[i];
      draws += layers.empty() ? 0 : 1;
    }
    return draws;
  };
  frame();
  EXPECT_EQ(shown.size(), 64u);
  // There and back again, further than the page is wide.
  for (int step = 0; step < 110; ++step) {
    // Goes from 3 up to 57 and back to 3: steps 54 and 55 both give 57. The half added below puts
    // the hero in the middle of his metre.
    const int x = 3 + (step < 55 ? step : 109 - step), z = 20 + step % 3;
    PVT::Shared().heroPostion = {x + 0.5f, 0, z + 0.5f};
    camera->transform()->setPosition(PVT::Shared().heroPostion + Vector3(step < 55 ? -3 : 3, 9, 0));
    // A move may cost one draw at most, and the next frame none, as nothing is left to bake.
    ASSERT_LE(frame(), 1);
    ASSERT_EQ(frame(), 0);
    const Ptr<Material> material = ground->sharedMaterial();
    ASSERT_EQ(material->getInt("_CurrentSectorX"), x);
    // The table repeats every 32 metres, so 3 and 35 share an entry, which has to be rewritten on
    // the way.
    const Color entry = material->getTexture("_PageTableArray")->pixel(x % 32, z % 32);
    ASSERT_EQ(entry.a, 1);
    // The entry stores the layer as a fraction of the tile count. Rounding to the nearest number
    // makes up for what is lost in the colour.
    const int layer = int(std::lround(MipLevel::DecodeFloatRGBA(entry) * material->getFloat("_TileCount")));
    // At x 3 and z 20 the rectangle is (1, 1, 3, 20) / 64. Such fractions are exact in a float, so
    // no tolerance is needed.
    ASSERT_EQ(shown[layer] * 64, Vector4(1, 1, x, z)) << step;
  }
  baker->setEnabled(false);
  EXPECT_FALSE(ground->sharedMaterial()->isKeywordEnabled("_VIRTUAL_TEXTURE"));
  EXPECT_FALSE(ground->sharedMaterial()->getTexture("_TextureArray"));
}

}  // namespace

}  // namespace brelm
