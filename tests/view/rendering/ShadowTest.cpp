/*
 * Checks sun shadows drawn in splits of the camera's view, the quad tree that culls their casters,
 * the choice of caster among detail levels, the shadow map of a single model, and a rig that
 * follows a target. One fixture holds the stage, a city to fill with blocks, a camera and a sun.
 * The cascade tests fill the city first and then call start, which builds the tree from it, adds
 * the component and runs a frame. What the frame leaves in shader globals, splits and the draw log
 * is then compared with plain geometry.
 */
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "engine/device/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawLog.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Render.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/LodGroup.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "view/effects/small/LODController.h"
#include "view/shadows/CSM.h"
#include "view/shadows/FollowPlayerOffset.h"
#include "view/shadows/ObjData.h"
#include "view/shadows/QuadTree.h"
#include "view/shadows/Shadows.h"

namespace brelm {
namespace {

Ptr<Renderer> block(const char* shaderName, const Vector3& at, const Vector3& size, const Ptr<SceneObject>& parent) {
  const auto shader = make<Shader>(shaderName);
  // Goes behind whatever passes a new shader starts with, so the shader's first pass keeps its
  // index.
  shader->passes.push_back({"SELFSHADOW_SHADOWCASTER", {{"LightMode", "SelfShadow"}}});
  const auto renderer = SceneObject::create(shaderName, parent->transform())->addComponent<MeshRenderer>();
  renderer->setSharedMesh(Mesh::shape(Mesh::Shape::Cube));
  renderer->setSharedMaterial(make<Material>(shader));
  renderer->transform()->setPosition(at);
  renderer->transform()->setLocalScale(size);
  return renderer;
}

struct Cascades : testing::Test {
  Cascades() {
    registerRender();
    camera->transform()->setPosition({3, 9, -20});
    camera->transform()->setEulerAngles({25, 15, 0});
    sun->transform()->setEulerAngles({50, 130, 0});
  }
  // Call this after the blocks are in the city: the tree is built from it here. The frame at the
  // end fills the splits that the tests read.
  Ptr<CSM> start() {
    CSM::CreateQuadTree(city);
    const auto cascades = camera->object()->addComponent<CSM>();
    cascades->mainlight = sun;
    stage.frame();
    return cascades;
  }
  // Both ends can be drawn, as the remainder runs from 0 to 10000. A remainder of 2500 in
  // between(-90, 90) gives -45.
  float between(float low, float high) { return lerp(low, high, static_cast<float>(random() % 10001) / 10000); }
  Vector3 within(float reach) { return {between(-reach, reach), between(-reach, reach), between(-reach, reach)}; }
  // The same across and up are used on the near and the far rectangle, so the point lies on the
  // line between matching spots of both, and the last draw sets how deep.
  Vector3 pointIn(const FrustumCorners& corners) {
    const float across = between(0, 1), up = between(0, 1);
    // Corners run round the rectangle: 0 to 1 is one upright edge and 3 to 2 the other. With
    // across and up both 1 the result is corner 2.
    const auto on = [&](const auto& end) {
      return Vector3::lerp(Vector3::lerp(end[0], end[1], up), Vector3::lerp(end[3], end[2], up), across);
    };
    return Vector3::lerp(on(corners.nearCorners), on(corners.farCorners), between(0, 1));
  }

  // Declared first, so that the stage exists before the scene objects below and is destroyed after
  // them.
  TestStage stage;
  std::mt19937 random{7};
  Ptr<SceneObject> city = SceneObject::create("city");
  Ptr<Camera> camera = SceneObject::create("camera")->addComponent<Camera>();
  Ptr<Light> sun = SceneObject::create("sun")->addComponent<Light>();
};

TEST_F(Cascades, EveryPointOfASliceFallsInsideItsMapWhereItsCasterIsDrawn) {
  // Both cubes enclose the camera, so there are casters around it whichever way a split lies.
  block("trvn/Terrain_RealTime2", {}, Vector3::one * 400, city);
  block("trvn/SceneElements", {}, Vector3::one * 300, city);
  const Ptr<CSM> cascades = start();
  // The two devices differ in the direction of depth, yet the published matrices must map a point
  // alike on both. With 3 and then 2 splits of 200 samples each, this makes 2000 points.
  for (const auto type : {GraphicsDevice::Type::OpenGlCore, GraphicsDevice::Type::Vulkan}) {
    GraphicsDevice::current().type = type;
    GraphicsDevice::current().hasReversedDepth = type == GraphicsDevice::Type::Vulkan;
    for (const int splits : {3, 2}) {
      CSM::Shared().numSplits = splits;
      stage.frame();
      const auto toMap = Shader::globals().getMatrices("_gWorld2Shadow");
      const auto planes = Shader::globals().getMatrices("_splitPlanes");
      const FrustumCorners& last = cascades->GetSplit(splits - 1).corners;
      // The splits together must reach exactly as far as the shadow distance, so the far end of
      // the last one is measured as depth before the camera.
      EXPECT_NEAR(camera->worldToViewport(last.farCorners[2]).z, CSM::Shared().shadowDistance, 0.01);
      for (int i = 0; i < splits; ++i) {
        const CSM::Split& split = cascades->GetSplit(i);
        for (int sample = 0; sample < 200; ++sample) {
          const Vector3 point = pointIn(split.corners), texel = toMap[i].point(point);
          ASSERT_TRUE(Bounds(Vector3::one / 2, Vector3::one).contains(texel)) << i << " of " << splits;
          // Projection gives -1 to 1, and halving and adding a half turns that into 0 to 1: -1
          // becomes 0, and 0 becomes 0.5. The distance below covers depth as well as the place on
          // the map.
          const Vector3 drawn = (split.projection * split.view).point(point) / 2 + Vector3::one / 2;
          ASSERT_LT(Vector3::distance(drawn, texel), 0.5f / 1024);
          // Each row is a plane whose product with the point is zero on the side itself and
          // positive within. Samples can lie right on a side, so rounding may take them slightly
          // below zero.
          for (int side = 0; side < 4; ++side) ASSERT_GE(Vector4::dot(planes[i].row(side), Vector4(point, 1)), -1e-3f);
        }
      }
    }
  }
}

TEST_F(Cascades, WhateverShadesTheGroundInViewIsDrawnAndLiesBeforeIt) {
  // A slab one metre thick with its centre at -0.5 has its upper face at height 0, where the
  // shadows are worked out below.
  block("trvn/Terrain_RealTime2", {0, -0.5f, 0}, {400, 1, 400}, city);
  List<Ptr<Renderer>> towers;
  for (int i = 0; i < 300; ++i)
    towers.add(block("trvn/SceneElements", {between(-90, 90), 10, between(-90, 90)}, {1, 20, 1}, city));
  const Ptr<CSM> cascades = start();

  int shading = 0;
  const Vector3 light = sun->transform()->forward();
  for (const Ptr<Renderer>& tower : towers) {
    // The point is one metre below the roof, at height 19, and is slid along the light to height
    // 0. Were light.y -0.5, the factor would be -38, and 38 steps along the light go down by 19.
    const Vector3 top = tower->bounds().center + Vector3(0, 9, 0), shadow = top - light * (top.y / light.y);
    const Vector3 seen = camera->worldToViewport(shadow);
    // Shadows outside the view or beyond the shadow distance need no caster, so those towers are
    // passed over.
    if (!Bounds::fromCorners({0, 0, 1}, {1, 1, CSM::Shared().shadowDistance}).contains(seen)) continue;
    ++shading;
    // As a shader does: the first split whose sides hold the point.
    int index = 0;
    // The product of plane matrix and point holds one signed distance per side, so the smallest
    // decides.
    const auto holds = [&](const Vector4& sides) { return std::min({sides.x, sides.y, sides.z, sides.w}) >= 0; };
    while (!holds(cascades->GetSplit(index).planes * Vector4(shadow, 1))) ++index;
    const CSM::Split& split = cascades->GetSplit(index);
    EXPECT_TRUE(split.casters.contains(tower));
    // Top and shadow lie on one ray of light, so they must share a place on the map, with the
    // caster at the smaller depth.
    const Vector3 caster = split.world2Shadow.point(top), receiver = split.world2Shadow.point(shadow);
    EXPECT_LT(Vector2::distance(caster.xy(), receiver.xy()), 1e-3f);
    EXPECT_TRUE(0 <= caster.z && caster.z < receiver.z && receiver.z <= 1);
  }
  // Without this the loop could pass by skipping the towers. The next line asks for real culling:
  // fewer than 150 of the 300 towers may be casters of the third split.
  EXPECT_GT(shading, 10);
  EXPECT_LT(cascades->GetSplit(2).casters.count(), towers.count() / 2);
}

TEST_F(Cascades, CloseWhenTheyAreNotWantedAndLeaveNothingBehind) {
  block("trvn/Terrain_RealTime2", {0, -0.5f, 0}, {400, 1, 400}, city);
  const auto house = block("trvn/SceneElements", {5, 2, 0}, {4, 4, 4}, city);
  const Ptr<CSM> cascades = start();
  // Runs a frame on each call, so drawsMap must come after it to see that frame's log. The keyword
  // counts as 1 or 0 and must agree with the number of buffers on the camera.
  const auto isOpen = [&] {
    stage.frame();
    EXPECT_EQ(camera->buffers(Camera::Event::BeforeOpaque).count(), Shader::isKeywordEnabled("_CSM_SHADOW"));
    return Shader::isKeywordEnabled("_CSM_SHADOW");
  };
  const auto drawsMap = [] { return DrawLog::text().find("CSMShadowMap") != std::string::npos; };
  EXPECT_TRUE(isOpen() && drawsMap());
  Preferences::set("DisableShadow", 1);
  EXPECT_FALSE(isOpen() || drawsMap());
  Preferences::set("DisableShadow", 0);
  // With the house gone only the ground is left: the shadows stay switched on, but no map is
  // drawn.
  CSM::RemoveGameObject(house->object());
  EXPECT_TRUE(isOpen() && !drawsMap());
  cascades->setEnabled(false);
  EXPECT_FALSE(isOpen());
}

TEST_F(Cascades, TheTreeCullsAsAPlainTestOfAllBoxesDoes) {
  QuadTree tree(Bounds({}, {160, 40, 160}), 5);
  List<Ptr<ObjData>> all;
  // Some reach beyond the tree, or lie outside of it.
  for (int i = 0; i < 1500; ++i) {
    // Centres reach 100 metres sideways and 25 in height, while the tree ends at 80 and 20.
    const Vector3 at = Vector3::scale(within(100), {1, 0.25f, 1});
    all.add(make<ObjData>(block("any", at, Vector3::one * between(0.5f, 9), city)));
    tree.InsertObj(all.back());
  }
  // The first block is taken out of the tree by a call, the second is merely destroyed. Neither
  // may be found again, so the plain test below starts at 2.
  tree.RemoveObj(city->transform()->child(0)->object());
  destroy(city->transform()->child(1)->object());
  camera->far = 90;
  for (int view = 0; view < 30; ++view) {
    camera->transform()->setPosition(within(90));
    camera->transform()->lookAt(within(60));
    const Frustum frustum = Frustum::ExtractFrustumPlanes(camera->projection() * camera->worldToCamera());
    std::set<ObjData*> plain;
    for (int i = 2; i < all.count(); ++i) {
      // A box whose centre is in view may not be excluded. The reverse is not asked, since a plane
      // test may keep a box that is out of view. The 90 is the camera's far distance set above.
      const bool isSeen =
          Bounds::fromCorners({0, 0, 1}, {1, 1, 90}).contains(camera->worldToViewport(all[i]->bounds.center));
      ASSERT_FALSE(isSeen && frustum.Excludes(all[i]->bounds));
      if (!frustum.Excludes(all[i]->bounds)) plain.insert(all[i].raw());
    }
    const List<ObjData*>& found = tree.Cull(frustum);
    // Sizes are compared too, because a set would hide an object that was found twice.
    EXPECT_EQ(found.size(), plain.size());
    EXPECT_EQ(std::set<ObjData*>(found.begin(), found.end()), plain);
  }
}

TEST_F(Cascades, TheCoarseModelCastsForTheFineOneAndAsItDoes) {
  const auto fine = block("a", {}, Vector3::one, city), coarse = block("b", {}, Vector3::one, city);
  fine->sharedMaterial()->setName("roof");
  coarse->sharedMaterial()->setName("roof_low");
  // Starts switched off, so that the On expected below must have been carried over by the record.
  coarse->shadowMode = Renderer::ShadowMode::Off;
  const auto group = city->addComponent<LodGroup>();
  group->setLevels({{0.5f, {fine}}, {0, {coarse}}});
  const auto controller = city->addComponent<LODController>();
  const auto record = make<ObjData>(group);
  EXPECT_EQ(record->GetRenderers(), List<Ptr<Renderer>>{coarse});
  EXPECT_EQ(coarse->shadowMode, Renderer::ShadowMode::On);
  // Set after the record was made, so GetRenderers has to look at the switch when it is called.
  controller->UseGaoMoCastShadow = true;
  EXPECT_EQ(record->GetRenderers(), List<Ptr<Renderer>>{fine});
}

TEST_F(Cascades, ASelfShadowFitsTightlyRoundItsModelFromAnySide) {
  const auto shadows = city->addComponent<Shadows>();
  for (int round = 0; round < 50; ++round) {
    const Bounds box(within(30), {between(1, 3), between(1, 6), between(1, 3)});
    shadows->SetupPerObjectProjection(box, within(1).normalized());
    // Starts as a single point inside the box, so nothing but the eight corners can widen it.
    Bounds covered(shadows->subjectMatrix.point(box.center), {});
    for (int corner = 0; corner < 8; ++corner) {
      // The three bits of the number choose the signs: corner 5 has bits 0 and 2 set and gives (1,
      // -1, 1).
      const Vector3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
      covered.encapsulate(shadows->subjectMatrix.point(box.center + Vector3::scale(box.extents, side)));
    }
    // Neither term can be negative, so a small sum means that both ends fit: the least corner at 0
    // and the greatest at 1, depth included.
    EXPECT_LT(covered.min().length() + Vector3::distance(covered.max(), Vector3::one), 1e-3f);
  }
}

TEST_F(Cascades, AModelDrawsItsSelfShadowOnceInAFrameAndTakesItsKeywordBack) {
  const auto body = block("trvn/CharactorUnite", {}, Vector3::one, city);
  const auto hat = block("trvn/CharactorUnite", {0, 1, 0}, Vector3::one, city);
  // Kept from before the component exists. It must still lack the keyword later, which shows that
  // the switch went to a material of the renderer's own.
  const Ptr<Material> shared = body->sharedMaterial();
  // With two cameras a pass drawn for each camera would be counted four times instead of twice,
  // once for each of the two renderers.
  SceneObject::create("second")->addComponent<Camera>();
  Shadows::Shared().mainLight = sun;
  const auto shadows = city->addComponent<Shadows>();
  stage.frames(3);
  EXPECT_EQ(std::ranges::count_if(DrawLog::entries(), [](const DrawEntry& entry) { return entry.pass == 1; }), 2);
  EXPECT_TRUE(hat->sharedMaterial()->isKeywordEnabled("_SELFSHADOW"));
  EXPECT_FALSE(shared->isKeywordEnabled("_SELFSHADOW"));

  shadows->SetCharRenders({body});
  EXPECT_FALSE(hat->sharedMaterial()->isKeywordEnabled("_SELFSHADOW"));
  // Ends with true, so that the keyword is on when the component is destroyed and there is
  // something to take back.
  for (const bool isAfforded : {false, true}) {
    Shadows::Shared().enableSelfShadow = isAfforded;
    stage.frame();
    EXPECT_EQ(body->sharedMaterial()->isKeywordEnabled("_SELFSHADOW"), isAfforded);
  }
  destroy(shadows);
  stage.frames(2);
  EXPECT_FALSE(body->sharedMaterial()->isKeywordEnabled("_SELFSHADOW"));
  EXPECT_TRUE(TestStage::takeErrors().empty());
}

TEST_F(Cascades, TheHerosRigFollowsStepsSoftlyAndFallsAtOnce) {
  const auto rig = SceneObject::create("rig")->addComponent<FollowPlayerOffset>();
  stage.frames(3);
  EXPECT_FALSE(rig->isStart);
  FollowPlayerOffset::Shared().target = city;
  stage.frame();
  city->transform()->setPosition({2, 1, 0});
  stage.frame(0.1);
  // The rig stands off by (10, 15, 5). Sideways it follows at once, from 10 to 12, but of the one
  // metre step up it has taken only 0.1 after a tenth of a second.
  EXPECT_LT(Vector3::distance(rig->transform()->position(), {12, 15.1f, 5}), 1e-4f);
  city->transform()->setPosition({2, -8, 0});
  stage.frame();
  // Going down is not softened: -8 plus the offset of 15 is 7 within a single frame.
  EXPECT_FLOAT_EQ(rig->transform()->position().y, 7);
}

}  // namespace

}  // namespace brelm
