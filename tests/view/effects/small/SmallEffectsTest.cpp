/*
 * Checks the small, mostly free-standing effect components and two static helpers, the joining of
 * terrain textures and the box intersection tests. Components are either placed on a new object or
 * cloned from a template written as text in the test, and then run by stage frames. The expected
 * numbers follow from distances, delays and block positions, with frame counts chosen just before
 * and just after a change. Several tests switch an object off and on again, because effects are
 * reused and must not carry over an unfinished run.
 */
#include <gmock/gmock.h>

#include "client/Modules.h"
#include "core/tools/M2Util.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/base/Random.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/shapes/LodGroup.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "engine/ui/widgets/UiPanel.h"
#include "view/effects/small/BezierCurveAnimation.h"
#include "view/effects/small/BrelmTerrainAutoCombine.h"
#include "view/effects/small/DelayedFx.h"
#include "view/effects/small/IntersectBox.h"
#include "view/effects/small/LODController.h"
#include "view/effects/small/MaterialAnimations.h"
#include "view/effects/small/RepeateConstructor.h"

namespace brelm {

namespace {

struct SmallEffects : testing::Test {
  // The stage is a member and therefore already exists when the modules are registered.
  SmallEffects() { registerModules(); }

  template <class T>
  static Ptr<T> placed(const Vector3& position = {}) {
    const Ptr<SceneObject> object = SceneObject::create();
    object->transform()->setPosition(position);
    return object->addComponent<T>();
  }

  /// A copy of a template, as the pool makes them.
  static Ptr<SceneObject> effect(const std::string& text) {
    const std::string path = concat("effect", std::hash<std::string>()(text), ".prefab");
    AssetStore::addFile(path, text);
    return AssetStore::load<Template>(path)->object()->clone();
  }

  // Joins the names of the direct children that are switched on, in their order: "ab" means both,
  // an empty string none. The parent's own state does not matter.
  static std::string shownChildren(const Ptr<SceneObject>& object) {
    std::string names;
    for (const auto& child : object->transform()->children())
      names += child->object()->activeSelf() ? child->object()->name() : "";
    return names;
  }

  TestStage stage;
};

TEST_F(SmallEffects, DetailFollowsTheCameraOnlyWhenThatMoves) {
  const Ptr<Transform> camera = SceneObject::create()->transform();
  M2Util::Shared().GetFollowCameraFunc = [=] { return camera; };
  const auto house = placed<LODController>();
  const auto group = house->object()->addComponent<LodGroup>();
  group->setLevels({{}, {}});
  house->lod_distance = 10;
  house->distance = 20;
  // Moves the camera, gives the check two frames of 0.11 s, and returns the level of detail or -1
  // for a house that is switched off.
  const auto seenFrom = [&](float distance) {
    camera->setPosition({distance, 0, 0});
    stage.frames(2, 0.11);
    return house->object()->activeSelf() ? house->GetLodIndex() : -1;
  };
  EXPECT_EQ(seenFrom(9), 0);
  // Both limits belong to the farther side: at exactly 10 the coarser level begins, at exactly 20
  // the house vanishes.
  EXPECT_EQ(seenFrom(10), 1);
  EXPECT_EQ(seenFrom(20), -1);
  // The house returns although its object was off, so the check cannot depend on the house being
  // active.
  EXPECT_EQ(seenFrom(19), 1);
  EXPECT_EQ(group->forced(), 1);
  LODControllerMgr::Instance()->CullingDistanceScale = 0.7f;
  // The scale brings the limit down to 20 * 0.7 = 14, but the camera stands where it stood and
  // nothing is evaluated anew. The step to 18 makes the new limit count.
  EXPECT_EQ(seenFrom(19), 1);
  EXPECT_EQ(seenFrom(18), -1);
}

TEST_F(SmallEffects, EveryBlockOfFourSplatsLandsInItsQuadrantAtEveryLevel) {
  constexpr int kSide = 16;
  for (const auto& [format, bytes] :
       {std::pair{PixelFormat::Dxt1, 8}, {PixelFormat::Dxt5, 16}, {PixelFormat::PvrtcRgb4, 8}}) {
    // Each block is filled with its source and its number.
    const auto mark = [](int source, int block) { return static_cast<uint8_t>(source * 64 + block + 1); };
    Ptr<Texture> sources[4];
    for (int k = 0; k < 4; ++k) {
      sources[k] = make<Texture>(kSide, kSide, format, true);
      std::vector<uint8_t> data(sources[k]->data().size());
      for (size_t i = 0; i < data.size(); ++i) data[i] = mark(k, static_cast<int>(i) / bytes);
      sources[k]->setData(data);
    }
    const auto combined = BrelmTerrainAutoCombine::Combine1(sources[0], sources[1], sources[2], sources[3]);
    EXPECT_EQ(combined->width(), kSide * 2);
    // The finished texture cannot be read back, so the copying is repeated below into an array
    // that can be inspected.
    EXPECT_FALSE(combined->isReadable());

    std::vector<uint8_t> data(make<Texture>(kSide * 2, kSide * 2, format, true)->data().size());
    const bool isInterleaved = format == PixelFormat::PvrtcRgb4;
    for (int k = 0; k < 4; ++k) {
      // PVRTC keeps its blocks in interleaved order, where a quadrant is one unbroken run and an
      // offset is enough. The DXT formats run row by row and need the quadrant's x and y.
      if (isInterleaved) {
        BrelmTerrainAutoCombine::iOSCombineBlocks(sources[k]->data(), data, kSide, 4, bytes,
                                                  k * BrelmTerrainAutoCombine::BlcokOffset(kSide, bytes));
      } else {
        BrelmTerrainAutoCombine::CombineBlocks(sources[k]->data(), data, k / 2 * kSide, k % 2 * kSide, kSide, 4, bytes,
                                               kSide * 2);
      }
    }
    // Sides are counted in blocks: 4, 2, 1. Per source, 0, 16 and 20 blocks precede these levels,
    // and four times as many in the target. The sum must be updated before side is halved.
    for (int side = kSide / 4, before = 0; side >= 1; before += side * side, side /= 2) {
      for (int at = 0; at < 4 * side * side; ++at) {
        const int x = at % (2 * side), y = at / (2 * side);
        // For side 4 and block 13 of the row-wise case, x = 5 and y = 1: source 5 / 4 * 2 + 0 = 2,
        // block 1 * 4 + 1 = 5, so the mark is 2 * 64 + 5 + 1 = 134.
        const uint8_t wanted = isInterleaved ? mark(at / (side * side), before + at % (side * side))
                                             : mark(x / side * 2 + y / side, before + y % side * side + x % side);
        ASSERT_EQ(data[(before * 4 + at) * bytes], wanted) << bytes << " bytes, side " << side << ", block " << at;
      }
    }
  }
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST_F(SmallEffects, ASplatThatDoesNotFitIsLoggedAndNotRead) {
  const auto whole = make<Texture>(16, 16, PixelFormat::Dxt5, true), small = make<Texture>(8, 8, PixelFormat::Dxt5);
  // The small DXT5 texture has 2 * 2 blocks of 16 bytes, 64 in all, so index 64 is the first
  // beyond its end and copying stops there. A missing source is accepted without an error, and a
  // texture is still returned.
  EXPECT_TRUE(BrelmTerrainAutoCombine::Combine1(whole, small, nullptr, whole));
  EXPECT_THAT(TestStage::takeErrors(),
              testing::ElementsAre("i:1,minwidth:16", testing::StartsWith("src lencth:64, srcIndex:64")));
  EXPECT_TRUE(BrelmTerrainAutoCombine::Combine1(make<Texture>(8, 8), nullptr, nullptr, nullptr));
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre("Not supported."));
}

TEST_F(SmallEffects, AStripReachesTheOffsetEndAndStaysWhenAnEndGoes) {
  const auto beam = effect("{components: [{RepeateConstructor: {m_count: 3}}], children: [{object: strip}]}");
  const auto from = SceneObject::create(), to = SceneObject::create();
  to->transform()->setPosition({4, 0, 0});
  // With the offset the end lies at (4, 3, 0), a distance of 5, which is the z of the far corner
  // below. The direction stays along x, so the offset counts for the length and not for the aim.
  beam->component<RepeateConstructor>()->Init(from->transform(), to->transform(), {}, {0, 3, 0});
  stage.frame();
  // Once an end is gone the strip must keep its last shape and still get through a frame.
  destroy(to);
  stage.frame();
  const Ptr<Mesh> mesh = beam->componentInChildren<MeshRenderer>()->sharedMesh();
  EXPECT_EQ(beam->transform()->forward(), Vector3::right);
  EXPECT_EQ(mesh->vertices()[3], Vector3(0.5f, 0, 5));
  // The texture repeats m_count times along the strip, hence 3 at the far end.
  EXPECT_EQ(mesh->uv()[3], Vector2(1, 3));
}

TEST(IntersectBox, SkewEdgesSeparateWhatNoFaceDoes) {
  // An edge along x faces an edge along z, so only the axis perpendicular to both can separate the
  // boxes. IntersectBoxBox counts the sizes from centre to face: each box reaches 1.414 towards
  // the other, together 2.828, which lies between the two heights tried.
  const SBox lower{{}, Rotation::euler(45, 0, 0), Vector3::one};
  const auto upperAt = [](float height) { return SBox{{0, height, 0}, Rotation::euler(0, 0, 45), Vector3::one}; };
  EXPECT_TRUE(IntersectBox::IntersectBoxBox(lower, upperAt(2.8f)));
  EXPECT_FALSE(IntersectBox::IntersectBoxBox(lower, upperAt(2.86f)));
  const SBox cube{{}, {}, Vector3::one};
  // Boxes that just touch count as intersecting: 1 + 1 = 2.
  EXPECT_TRUE(IntersectBox::IntersectBoxBox(cube, {{2, 0, 0}, {}, Vector3::one}));
  // Here and in GetIncludePos the size is the whole edge, so the face lies at 0.5. The result
  // leads from the centre at x = 1 back to that face.
  EXPECT_EQ(IntersectBox::IntersectBoxSphere(cube, {{1, 0.2f, 0}}), Vector3(-0.5f, 0, 0));
  // The point is 0.2 from the lower face and 0.45 from the nearest side, so it moves down. From
  // the very centre all faces are equally near and +x is taken.
  EXPECT_EQ(IntersectBox::GetIncludePos(cube, {{0.05f, -0.3f, 0}}), Vector3(0.05f, -0.5f, 0));
  EXPECT_EQ(IntersectBox::GetIncludePos(cube, {}), Vector3(0.5f, 0, 0));
}

TEST_F(SmallEffects, ADropSearchesTheSectorsForAFreeWayAndFliesThere) {
  const auto drop =
      effect("children: [{object: model, components: [{BezierCurveAnimation: {_animationTime: 10}}]}, {object: glow}]");
  const auto flight = drop->componentInChildren<BezierCurveAnimation>();
  // Four walls enclose the start. They are 1 thick with centres 2 away, so they begin at 1.5, and
  // their length of 9 closes the corners.
  for (const Vector3& side : {Vector3::left, Vector3::right, Vector3::forward, Vector3::back})
    placed<BoxCollider>(side * 2)->size = Vector3(side.x == 0 ? 9 : 1, 9, side.z == 0 ? 9 : 1);
  const auto ground = [](const Vector3&, const Ptr<SceneObject>&) { return -1.0f; };

  int asked = 0;
  // A way that is refused every time must still end the search, after TIME_LIMIT questions.
  flight->ExposureParms(drop, 1, ground, [&](const Vector3&, const Vector3&) { return ++asked, false; });
  EXPECT_EQ(asked, BezierCurveAnimation::TIME_LIMIT);

  const auto isWest = [](const Vector3&, const Vector3& to) { return to.x < -2; };
  const List<Vector3> points = flight->ExposureParms(drop, 1, ground, isWest);
  EXPECT_LT(points[2].x, -2);
  flight->PlayBezierAnimation(points, 1, isWest);
  EXPECT_EQ(shownChildren(drop), "model");
  // The glow leaves the drop: its child is hidden and a copy waits at the landing point, at height
  // 0. ClearEffects has to remove that copy, as it is not part of the drop.
  EXPECT_EQ(SceneObject::find("glow(Clone)")->transform()->position(), Vector3(points[2].x, 0, points[2].z));
  stage.frames(5);
  EXPECT_NEAR(drop->transform()->position().y, 2.25f, 1e-3);
  flight->ClearEffects();
  EXPECT_FALSE(SceneObject::find("glow(Clone)"));
}

TEST_F(SmallEffects, AReusedDropLandsAtItsNewHeight) {
  const auto flight = placed<BezierCurveAnimation>();
  flight->_gravityOption = true;
  flight->_endAnimationTime = 1.5f;
  flight->YCurve = Curve::linear(0, 1, 1, 0);
  // The same component flies twice, the second time from where it landed, so a height kept from
  // the first flight would show. 80 frames of 0.02 s are 1.6 s, just past the end time of 1.5.
  for (const float height : {2.0f, -3.0f}) {
    const auto ground = [=](const Vector3&, const Ptr<SceneObject>&) { return height; };
    flight->PlayBezierAnimation(flight->ExposureParms(nullptr, 0, ground, nullptr), 0, nullptr);
    stage.frames(80);
    EXPECT_NEAR(flight->transform()->position().y, height, 1e-3);
  }
}

TEST_F(SmallEffects, ADropThatIsPickedUpInTheAirFliesNoFurther) {
  const auto flight = placed<BezierCurveAnimation>();
  flight->TestPlay();
  stage.frames(30);
  // Switching off in mid-flight must cancel the flight, or the remaining 200 frames would pull the
  // object away from its new place.
  flight->object()->setActive(false);
  flight->transform()->setPosition({50, 0, 50});
  flight->object()->setActive(true);
  stage.frames(200);
  EXPECT_EQ(flight->transform()->position(), Vector3(50, 0, 50));
}

TEST_F(SmallEffects, DelayedPartsKeepToSpeedAndPauseAndBeginAnewAtEachUse) {
  const auto listed = [](const char* kind) {
    return effect(
        concat("components: [{", kind,
               ": {isNew: true, delayFxList: [{trans: ./a, delayTime: 0.2}, {trans: ./b, delayTime: 0.6}]}}]\n"
               "children: [{object: a}, {object: b}]"));
  };
  const auto show = listed("BrelmDelayShowFx"), death = listed("BrelmDelayDeathFx");
  const auto first = effect("{components: [{BrelmDelayDeathFx: {delayShowTime: 0.3}}], children: [{object: a}]}");
  const auto shownAfter = [&](int frames) {
    stage.frames(frames);
    return concat(shownChildren(show), "|", shownChildren(death), "|", shownChildren(first));
  };
  // Speed 2 halves the waits of the show list: its a is due after 0.1 s, between frames 4 and 10,
  // and its b after 0.3 s. The third effect runs at normal speed and hides its child after 0.3 s.
  for (const auto& one : {show, death}) one->component<DelayedFx>()->m_speed = 2;
  EXPECT_EQ(shownAfter(0), "||a");
  EXPECT_EQ(shownAfter(4), "|a|a");
  EXPECT_EQ(shownAfter(6), "a|ab|a");
  // Pausing holds back b in the first effect, while the others go on.
  show->component<DelayedFx>()->isPause = true;
  EXPECT_EQ(shownAfter(20), "a|ab|");

  show->component<DelayedFx>()->isPause = false;
  // Off and on again stands for a new use from the pool, which starts the delays afresh.
  for (const auto& one : {show, death}) one->setActive(false), one->setActive(true);
  show->component<DelayedFx>()->SetIgnoreDelayTime();
  death->component<BrelmDelayDeathFx>()->SetFxActive(true);
  // Ignoring the delay drops the wait for the first part, so b follows 0.6 - 0.2 = 0.4 s later, at
  // frame 20. That is normal speed: the 2 set earlier did not survive the reuse.
  EXPECT_EQ(shownAfter(19), "a|ab|");
  EXPECT_EQ(shownAfter(2), "ab|ab|");
}

TEST_F(SmallEffects, ASheetThatIsSwitchedOffWhileItRestsRunsOnAfterwards) {
  const auto sheet = placed<BrelmSpriteAnimator>();
  sheet->object()->addComponent<MeshRenderer>()->setSharedMaterial(make<Material>());
  sheet->scrollSpeed = 10, sheet->countX = 4, sheet->invertalTime = 100;
  // The offset is a fraction of the sheet, so times 4 it gives the column, from 0 to 3.
  const auto column = [&] {
    return sheet->object()->component<Renderer>()->material()->getTextureOffset("_MainTex").x * 4;
  };
  // Ten columns a second for 0.44 s is more than one pass over four, so the sheet now rests on its
  // last column for an interval of 100.
  stage.frames(22);
  EXPECT_EQ(column(), 3);
  sheet->object()->setActive(false);
  sheet->object()->setActive(true);
  // One frame is enough to move on, so the long rest was dropped when the sheet was switched off.
  stage.frame();
  EXPECT_EQ(column(), 1);
}

TEST_F(SmallEffects, ScrollingAndTheQueueUnderAPanelGoToTheSharedMaterial) {
  const auto shared = make<Material>();
  const auto band = SceneObject::create("band", placed<UiPanel>()->transform());
  band->addComponent<MeshRenderer>()->setSharedMaterial(shared);
  band->addComponent<BrelmUVController>();
  band->addComponent<BrelmRenderQueueController>()->m_rendererQueue = 10;
  stage.frames(10);
  EXPECT_NEAR(shared->getTextureOffset("_MainTex").x, 0.1f, 1e-4);
  // The 10 is added to a base of 3000.
  EXPECT_EQ(shared->queue(), 3010);
  band->setActive(false);
  // The offset was written to a material that others may share, so it has to be cleared when the
  // band is switched off.
  EXPECT_EQ(shared->getTextureOffset("_MainTex"), Vector2::zero);
}

}  // namespace

}  // namespace brelm
