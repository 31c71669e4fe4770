/*
 * Drives the effect components one by one on a bare stage, with no game around them. A test sets a
 * component's public fields and then reads the outcome from the scene: rotation, mesh, alpha,
 * active state, scene roots. The look-at and spring helpers are called directly, while the others
 * react as the stage's frames pass, so frames must run between a change and its check. All tests
 * share one fixture with a stage and a node that serves as bone, holder or emitter.
 */
#include <gmock/gmock.h>

#include "engine/effects/ParticleSystem.h"
#include "engine/effects/SpringManager.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "engine/ui/widgets/UiSprite.h"
#include "view/effects/BoneLookAt.h"
#include "view/effects/ParticleSystemReverseMono.h"
#include "view/effects/RoundAreaRandomFx.h"
#include "view/effects/SectorConstructor.h"
#include "view/effects/SfxVerticalBillboard.h"
#include "view/effects/SpringBoneSys.h"

namespace brelm {
namespace {

struct EffectComponents : testing::Test {
  // Runs while the stage still lives, so a logged error fails a test whose own checks all held.
  ~EffectComponents() override { EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty()); }

  /// Degrees by which the bone has come to be turned, with an animation that puts it back in every frame.
  float settle(BoneLookAtBase& lookAt, const Rotation& away) const {
    lookAt.lookAtBone = node->transform();
    for (int frame = 0; frame < 300; ++frame) {
      // With the bone put back first, the angle must come from what lookAt remembers and not from
      // turns piling up. 300 steps of 0.02 make six seconds, time enough to settle.
      node->transform()->setRotation(Rotation::identity);
      lookAt.UpdateLookAt(away * Vector3::left, 0.02f);
    }
    return Rotation::angle(node->transform()->rotation(), Rotation::identity);
  }

  // Declared before node, hence built before it and destroyed after it.
  TestStage stage;
  Ptr<SceneObject> node = SceneObject::create("node");
};

TEST_F(EffectComponents, AHeadFollowsHoldsAndLetsGo) {
  const auto head = make<HeadLookAt>();
  // One head goes through the cases in this order and carries its state along: at 60 degrees it is
  // held at 36, at 85 it gives up and turns back to 0.
  for (const auto& [degrees, turn, state] : {std::tuple{24.f, 20.f, eLookAtState::following},
                                             {60, 36, eLookAtState::stay},
                                             {85, 0, eLookAtState::recover},
                                             {3, 0, eLookAtState::none}}) {
    EXPECT_NEAR(settle(*head, Rotation::euler(0, degrees, 0)), turn, 0.3) << degrees;
    EXPECT_EQ(head->lookAtState, state) << degrees;
  }
  const auto eye = make<EyeLookAt>();
  EXPECT_NEAR(settle(*eye, Rotation::euler(0, 50, 0)), 18, 0.3);
  EXPECT_NEAR(settle(*eye, Rotation::euler(0, 0, 50)), 1.6, 0.3);
}

TEST_F(EffectComponents, SpringsAreSwitchedByKind) {
  List<Ptr<SpringManager>> springs;
  for (const int type : {16, 1, 16}) {
    springs.add(node->addComponent<SpringManager>());
    springs.back()->type = type;
  }
  const auto enabled = [&] { return List<bool>{springs[0]->enabled(), springs[1]->enabled(), springs[2]->enabled()}; };
  const auto bones = make<SpringBoneSys>();
  bones->Init(node);
  bones->SetEnable(ESpringManagerType::AllRibbon, true);
  EXPECT_EQ(enabled(), (List<bool>{true, false, true}));
  EXPECT_EQ(springs[0]->presentStiffness(), 1);
  bones->EnableSingle(ESpringManagerType::Head, true);
  bones->EnableSingle(ESpringManagerType::Ribbon, false);
  EXPECT_EQ(enabled(), (List<bool>{false, true, true})) << "the second of a kind is left alone";
  // Switching the ribbon off does not change the state, which keeps the kind last switched on.
  EXPECT_EQ(bones->m_enableState, ESpringManagerType::Head);
  EXPECT_EQ(bones->m_enableSpringNum, 1);
}

TEST_F(EffectComponents, ASectorFollowsItsFields) {
  const auto sector = node->addComponent<SectorConstructor>();
  stage.frame();
  // Fetched once, so the later checks need the sector to rewrite this same mesh.
  const Ptr<Mesh> mesh = node->component<MeshRenderer>()->sharedMesh();
  // Corners come in pairs: 10 segments give (10 + 1) * 2 = 22 corners and 10 * 2 triangles, or 60
  // indices. The 2 segments below give 6 corners.
  EXPECT_EQ(mesh->vertexCount(), 22);
  EXPECT_EQ(mesh->triangles().size(), 60u);
  sector->m_angle = 180;
  stage.frame();
  EXPECT_NEAR(Vector3::distance(mesh->vertices()[1], Vector3::left * 5), 0, 1e-4);
  EXPECT_NEAR(mesh->bounds().size().x, 10, 1e-4);
  for (const auto& [segments, corners] : {std::pair{0, 0}, {-3, 0}, {2, 6}}) {
    sector->m_subSectorCnt = segments;
    stage.frame();
    EXPECT_EQ(mesh->vertexCount(), corners);
  }
}

TEST_F(EffectComponents, TheCurtainClosesLoadsOpensAndGoes) {
  const auto raise = [](const Ptr<SceneObject>& holder, bool hasParticles) {
    const auto effect = SceneObject::create("curtain", holder->transform());
    if (hasParticles) effect->addComponent<ParticleSystem>();
    effect->addComponent<UiSprite>();
    effect->addComponent<ParticleSystemReverseMono>()->Init(
        effect, 1, 1, [] { TestStage::note("load"); }, [] { TestStage::note("close"); });
    return effect->component<UiSprite>();
  };
  const Ptr<UiSprite> background = raise(node, true);
  // Closing lasts one second, and an alpha of 0.8 after 40 frames fits steps of 0.02 s, so "load"
  // is due about frame 60.
  stage.frames(40);
  EXPECT_NEAR(background->alpha(), 0.8, 0.03);
  stage.frames(20);
  EXPECT_EQ(TestStage::takeCalls(), "load");
  stage.frames(50);
  EXPECT_EQ(TestStage::takeCalls(), "close");
  // The holder is destroyed together with its curtain, so the fixture's node is null from here on.
  EXPECT_FALSE(node);

  // Without particles there is nothing to wait for, and both callbacks come in the first frame, in
  // their order.
  raise(SceneObject::create("empty"), false);
  stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "load close");
}

TEST_F(EffectComponents, DropsFallWithinTheirTimeAndRadius) {
  // Kept off during set-up, so that the fields and Init are in place before the node becomes
  // active.
  node->setActive(false);
  const auto rain = node->addComponent<RoundAreaRandomFx>();
  rain->FxObject = SceneObject::create("drop");
  rain->time = 2, rain->radius = 3, rain->init_num = 1;
  rain->Init();
  node->setActive(true);
  // 48 steps of 0.1 are 4.8 s and four more make 5.2 s, so the node goes off at about 5 s, well
  // after the time of 2.
  stage.frames(48, 0.1);
  EXPECT_TRUE(node->activeSelf());
  stage.frames(4, 0.1);
  EXPECT_FALSE(node->activeSelf());
  List<Ptr<SceneObject>> drops = SceneSet::active()->roots();
  // The copies are scene roots and outlast the node's switching off. The prototype has no
  // "(Clone)" in its name and is dropped here.
  drops.removeIf([](const auto& object) { return object->name() != "drop(Clone)" || !object->isActive(); });
  ASSERT_EQ(drops.count(), 2);
  EXPECT_LE(std::abs(drops[0]->transform()->position().x), 3);
}

TEST_F(EffectComponents, ABillboardStaysUpright) {
  const auto camera = SceneObject::create("camera");
  camera->setTag("MainCamera");
  // The height of 9 must not tilt the node: seen from the origin the camera lies along x, hence a
  // plain turn of 90 degrees about y.
  camera->addComponent<Camera>()->transform()->setPosition({5, 9, 0});
  node->addComponent<SfxVerticalBillboard>();
  stage.frame();
  EXPECT_EQ(node->transform()->rotation(), Rotation::euler(0, 90, 0));
}

}  // namespace
}  // namespace brelm
