/*
 * Plays skill effects, summons, light changes, ghosts, held poses and air walls inside a running
 * game and checks what appears in the scene and what is gone afterwards. Most tests write a
 * display row for the hero's skill, enter a map, cast, let game time pass and then search the
 * scene by component or object name. Some skip the cast and call the effect class directly, to
 * reach an exact moment or a lockstep tick. The last test compares counts of borrowed resources
 * before and after a dungeon, which covers the clean-up of several effects at once.
 */
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorComponent.h"
#include "client/Player.h"
#include "combat/skills/entries/CFx.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/summons/StoneThrowerFX.h"
#include "combat/summons/SummonCollider.h"
#include "combat/summons/SummonItemManager.h"
#include "core/time/LockStep.h"
#include "engine/animation/Animator.h"
#include "engine/base/SharedLogic.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/lights/Environment.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "resources/instances/InstanceObject.h"
#include "schema/tables/buildings.h"
#include "schema/tables/models.h"
#include "tables/TableLoader.h"
#include "view/effects/AirWallFXMono.h"
#include "view/effects/CProgramAni.h"
#include "view/effects/GhostMeshUtil.h"
#include "view/effects/skills/CFXHandle.h"
#include "view/effects/skills/LookEntries.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {
namespace {

// Player supplies the running game: entering maps, spawning actors, advancing time and running
// scripts. The helpers here add the skill under test and the searches for what it shows. Rows are
// added before the map is entered, as in the tests that add their own.
struct SkillEffects : testing::Test, Player {
  /// The spearman's first blow becomes a skill of two seconds with these columns.
  void enterWith(const std::string& columns, int mapId = kYard) {
    addRows("ResSkillDisplayList", concat("- {ID: 10101, HardTime: [0, 2000, 2000], ", columns, "}"));
    sitDown(mapId);
  }
  /// Also before the dungeon's battle has begun.
  static void cast() { hero()->CastSkill("A", false, false, nullptr, /*ingoreGameState=*/true); }
  // Forces the hero into idle, which ends the running skill before its two seconds are over.
  static void cutShort() {
    IdleEvent idle;
    idle.IsForce = true;
    hero()->TryChangeState(idle);
  }
  // Finds an effect by its place in the Effect column, counted from 0, which is not its Position
  // value: in the first test index 6 has Position 9. Effects without a skill sequence are passed
  // over. The result is null if none matches, so callers must know that the effect is there.
  static Ptr<Transform> effect(int index) {
    for (const auto& one : SceneObject::findComponents<ActorEffectController>()) {
      if (one->m_displayIndex == index && one->SkillSeq() > 0) return one->transform();
    }
    return nullptr;
  }
  // Matches the plain name and that of a copy, among active objects alone, so an effect that lies
  // switched off in a pool counts as gone.
  static List<Ptr<SceneObject>> shown(std::string_view name) {
    List<Ptr<SceneObject>> found;
    for (const auto& node : SceneObject::findComponents<Transform>()) {
      if (node->object()->name() == name || node->object()->name() == concat(name, "(Clone)"))
        found.add(node->object());
    }
    return found;
  }
};

TEST_F(SkillEffects, EachPositionPutsItsEffectWhereItSays) {
  std::string effects;
  for (const int position : {0, 1, 2, 3, 4, 5, 9, 10, 14})
    effects += concat("{Type: fx_ring, Time: [0, 1000], BoneName: bone_RF_Head, Position: ", position, "},");
  enterWith(concat("Effect: [", effects, "]"));
  SceneActor* target = spawn(kSoldier, {2, 0, 6});
  hero()->behaviorComponent->SetAttackTarget(target);
  // Has to listen before the cast, since the message is sent while the effects are being set up.
  const auto windows = Heard::of(EEventType::UI_Msg_SetFXParent);
  // Other effects may be alive already, so the wait below counts nine on top of this number.
  const int before = CFXHandle::m_fxCount();
  const Vector3 start = hero()->GetPosition();
  cast();
  ASSERT_TRUE(runUntil([&] { return CFXHandle::m_fxCount() == before + 9; }, 0.6));
  // Moving the hero by 3 after the effects have appeared tells those that stay behind from those
  // that go along.
  hero()->moveComponent->SetPostion(start.x - 3, start.y, start.z, true);
  run(0.1);

  // Position 0 stays where the skill began, whereas 2 follows the hero without being his child.
  EXPECT_LT(Vector3::distance(effect(0)->position(), start), 0.5);
  EXPECT_EQ(effect(1)->parent(), hero()->gameObject()->transform());
  EXPECT_FALSE(effect(2)->parent());
  EXPECT_LT(Vector3::distance(effect(2)->position(), hero()->GetPosition()), 0.3);
  EXPECT_EQ(effect(3)->parent()->object()->name(), "bone_RF_Head");
  EXPECT_LT(Vector3::distance(effect(4)->position(), target->GetPosition()), 0.01);
  // Position 5 may scatter by up to 3 around the target, and 0.01 is left for rounding.
  EXPECT_LT(Vector3::distance(effect(5)->position(), target->GetPosition()), 3.01);
  EXPECT_EQ(effect(6)->parent(), camera().transform());
  // Index 8, with Position 14, is handed to the interface through the event and is the one effect
  // announced there.
  EXPECT_THAT(windows->first, testing::ElementsAre(Ptr<Object>(effect(8))));
  // Together with the time already run this passes the 1000 ms at which the windows end.
  run(1.5);
  EXPECT_THAT(shown("fx_ring"), testing::IsEmpty()) << "also that of the summon which had no kind";
}

TEST_F(SkillEffects, AnEffectThatLoadsPastTheEndOfItsSkillNeverShows) {
  enterWith("Effect: [{Type: fx_stone, Time: [0, 1500], Position: 1}]");
  cast();
  // No time passes between cast and cut, so the effect can finish loading only after its skill is
  // over. The 0.3 s that follow give it the chance to appear wrongly.
  cutShort();
  run(0.3);
  EXPECT_THAT(shown("fx_stone"), testing::IsEmpty());
}

TEST_F(SkillEffects, ASkillThrowsAStoneThatHits) {
  // The attack is set for 9000 ms, later than the 6.2 s to which the waits below add up, so it
  // cannot strike by its own timing during the test.
  enterWith(R"(Effect: [{Type: fx_stone, Time: [0, 5000], Position: 13, BoneName: bone_RF_Head}],
               Attack: [{ID: 10105, Time: [9000, 9000], RepeatTime: 1}])");
  SceneActor* victim = spawn(kBoss, {0, 0, 8});
  hero()->behaviorComponent->SetAttackTarget(victim);
  cast();
  ASSERT_TRUE(runUntil([] { return !SummonItemManager::Instance()->AllSummons().empty(); }, 0.2));
  // This pointer turns false once the stone has ended, which the wait for !stone below depends on.
  const LifePtr<StoneThrowerFX> stone = as<StoneThrowerFX>(SummonItemManager::Instance()->AllSummons()[0]);
  // The summon is listed before its model has loaded, so the collider is checked only after this
  // wait.
  ASSERT_TRUE(runUntil([&] { return stone->m_instanceObject() != nullptr; }, 1));
  EXPECT_TRUE(stone->m_collider);
  ASSERT_TRUE(runUntil([&] { return stone->m_hasTrigger; }, 3));
  EXPECT_LT(Vector3::distance(shown("fx_stone")[0]->transform()->position(), victim->GetPosition()), 3);
  EXPECT_TRUE(runUntil([&] { return !stone; }, 2));
  EXPECT_THAT(shown("fx_stone"), testing::IsEmpty());
}

TEST_F(SkillEffects, ASkillSummonsABallByTheNumberInPlaceOfItsBone) {
  enterWith(R"(Effect: [{Type: fx_ball, Time: [0, 1000], Position: 10, BoneName: "1"}])");
  cast();
  ASSERT_TRUE(runUntil([] { return !shown("fx_ball").empty(); }, 0.5));
  // The "1" in BoneName selects this kind. The first test gives the same Position a real bone name
  // and gets no kind.
  EXPECT_EQ(SummonItemManager::Instance()->AllSummons().at(0)->m_type(), SummonAIType::TaveshQiu);
  EXPECT_TRUE(runUntil([] { return shown("fx_ball").empty(); }, 2));
}

TEST_F(SkillEffects, AScriptHearsOfItsCurtain) {
  sitDown();
  const auto curtain = SceneObject::create("curtain", SceneObject::create("holder")->transform());
  // The chunk returns a function, which is then called with the component. The second callback
  // appends to what the first one stored: in the wrong order Lua would fail on joining nil to a
  // string.
  const Value begin = script(R"(return function(curtain)
    curtain:Init(nil, 1, 1, function() Heard = 'load' end, function() Heard = Heard .. ' close' end)
  end)");
  // The curtain has no particle system, so a single frame is enough for both callbacks.
  as<Callable>(begin.object())->invoke(curtain->addComponent("ParticleSystemReverseMono"));
  frame();
  EXPECT_EQ(script("return Heard"), Value("load close"));
}

TEST_F(SkillEffects, OnLockstepMapsASummonIsWholeInItsTickWhateverIsShown) {
  sitDown();
  SceneActor* thrower = spawn(kSoldier, {0, 0, 5});
  // Built by hand instead of read from a row, so that HandleEffect can be called inside a logic
  // tick.
  const auto fx = make<CFx>();
  fx->m_fxName = "fx_stone";
  fx->m_position = static_cast<int>(CFXHandle::FxPosType::FPT_StoneThrowerFX);
  fx->m_time = {VInt::zero, VInt::Two};
  LockStep::Current().isOn = true;
  {
    // Marks the scope as game logic. The summon has to exist when it closes, because no frame runs
    // before the checks.
    const SharedLogic::Tick inLogic;
    thrower->fightLogicComponent->HandleEffect(true, false, *fx);
  }
  EXPECT_EQ(SummonItemManager::Instance()->AllSummons().at(0)->m_ai->GetForward(), VInt3::zero) << "not its model's";
  // Lockstep is a global switch and has to be off again for whatever runs next.
  LockStep::Current().isOn = false;
  const Ptr<SummonItem> stone = SummonItemManager::Instance()->AllSummons().at(0);
  EXPECT_TRUE(stone->m_instanceObject());
  // Without its object, as on a client that is catching up, it touches the same.
  stone->m_instanceObject()->Recycle();
  stone->ForgetModel();
  // Placed right on the hero, so one collider update of zero length must find the touch from logic
  // positions alone.
  stone->m_ai->m_logicPos = hero()->GetLogicPosition();
  stone->m_collider->UpdateLogic(VInt::zero);
  EXPECT_TRUE(as<StoneThrowerFX>(stone)->m_hasTrigger);
}

TEST_F(SkillEffects, TheLightGoesDownAndComesBackAndWeaponsVanishForTheirWindow) {
  enterWith(R"(lightChanges: [{Strength: 300, StartTime: 0, EndTime: 1000}],
               MeshDisappear: [{Type: 2, StartTime: 0, EndTime: 1000}])",
            kDungeon);
  const SceneShaderController& scene = *SceneShaderController::Instance();
  const float fogEnd = Environment::current().fogEnd;
  cast();
  run(0.5);
  // Strength 300 means 0.3. Halfway through the 1000 ms the light has gone half of the way down
  // from 1: 1 - 0.7 * 0.5 = 0.65.
  EXPECT_NEAR(scene.m_LightStrength, 0.65, 0.06);
  EXPECT_FALSE(hero()->weaponControllerComponent->IsShowWeapon());
  run(1);
  // At 1.5 s both windows are over: the weapons are back, but the light stays down for as long as
  // the skill lasts.
  EXPECT_FLOAT_EQ(scene.m_LightStrength, 0.3f);
  EXPECT_TRUE(hero()->weaponControllerComponent->IsShowWeapon());

  // Cleared twice and dimmed again: neither revert may light the scene up.
  cutShort();
  LightDownEffectHandle::RevertLightDownInfo();
  cast();
  // The wait is expected to fail: it would end early if the light rose above 0.31 while the second
  // cast holds it down.
  EXPECT_FALSE(runUntil([&] { return scene.m_LightStrength > 0.31f; }, 0.5));
  cutShort();
  run(0.2);
  EXPECT_EQ(scene.m_LightStrength, 1);
  EXPECT_EQ(Environment::current().fogEnd, fogEnd);
}

TEST_F(SkillEffects, GhostsTrailForTheirWindowAndAStillCopyReplacesTheLast) {
  enterWith("Ghost: [{Type: 2, StartTime: 0, EndTime: 500}]");
  // Counts enabled renderers by the shader of their trail material. Renderers without material or
  // shader are skipped before the name is read.
  const auto ghosts = [] {
    return std::ranges::count_if(SceneObject::findComponents<Renderer>(), [](const auto& renderer) {
      const Ptr<Material> material = renderer->sharedMaterial();
      return renderer->enabled() && material && material->shader() &&
             material->shader()->name() == "Glow/Particles/GhostTrail";
    });
  };
  EXPECT_EQ(ghosts(), 0);
  cast();
  EXPECT_TRUE(runUntil([&] { return ghosts() > 0; }, 0.3));
  EXPECT_TRUE(runUntil([&] { return ghosts() == 0; }, 1));

  const auto body = hero()->gameObject()->componentInChildren<SkinnedRenderer>();
  // The second copy replaces the first, and the third, with a time of 0, shows nothing and leaves
  // the second alone. One copy at x = 2 remains.
  for (const auto& [x, time] : {std::pair{1.f, 1.f}, {2, 1}, {3, 0}})
    GhostMeshUtil::ShowGhost(body, {x, 0, 0}, Rotation::identity, time);
  frame();
  ASSERT_EQ(shown("Ghost").count(), 1);
  const auto copy = shown("Ghost")[0]->component<MeshRenderer>();
  EXPECT_EQ(copy->transform()->position().x, 2);
  EXPECT_EQ(copy->sharedMesh()->vertexCount(), body->mesh->vertexCount());
  EXPECT_TRUE(copy->sharedMaterial()->shader());
}

TEST_F(SkillEffects, AHeldVictimIsPosedTurnedAndLetGo) {
  // Row 1 holds a pose and turns by 90 degrees, row 2 starts far in the future, row 3 has nothing
  // to play and is over at once, and row 4 is already due when it starts.
  addRows("ResProgramAniConfigList", R"(
- {ID: 1, Ani: [{Name: hit_, EndProcess: 500}], RAni: [{Duration: 500, Y: 90}]}
- {ID: 2, Ani: [{Name: hit_, StartTime: 900000}]}
- {ID: 3, Ani: [{Name: ""}], RAni: [{Duration: 0}]}
- {ID: 4, Ani: [{Name: hit_, StartTime: -1}]})");
  sitDown();
  SceneActor* victim = spawn(kSoldier, {0, 0, 2});
  run(1);
  // The clip name is completed by the hit position, so "hit_" with B becomes "hit_B". The caller
  // keeps the program and drives it, since Play alone does not carry it on.
  const auto play = [&](int id) {
    const auto program = make<CProgramAni>();
    program->Attach(victim, TableLoader::Instance()->GetEntry<ResProgramAniConfigList>(id));
    program->Play(1, BeHitPos::B);
    return program;
  };
  EXPECT_TRUE(play(3)->isEnd());
  EXPECT_FALSE(play(2)->isEnd()) << "its pose is yet to come";

  const Ptr<Transform> model = victim->viewComponent->ActorTransform();
  const Rotation before = model->rotation();
  const auto program = play(1);
  // The program is updated by hand after each frame. The 7 degrees allowed below make room for a
  // turn that is not quite finished.
  for (int i = 0; i < 25; ++i) frame(), program->Update();
  const Ptr<Animator> animator = victim->viewComponent->m_animationComponent->m_animator();
  EXPECT_NEAR(Rotation::angle(before, model->rotation()), 90, 7);
  // The pose is held by stopping the animator, so End has to set the speed back to 1 or the victim
  // would stay frozen.
  EXPECT_EQ(animator->speed, 0);
  program->End();
  EXPECT_EQ(animator->speed, 1);

  // On lockstep maps the logic, which asks whether he lies, hears nothing of a pose.
  ActorAnimationComponent& animation = *victim->viewComponent->m_animationComponent;
  animation.PlayAnimator("die", 1);
  ASSERT_TRUE(animation.IsInDownGroundAni());
  LockStep::Current().isOn = true;
  // No update runs in between: the start time of -1 makes the pose due at once. The shown state
  // changes to "hit_B", while the answer on lying down stays that of "die".
  play(4)->End();
  LockStep::Current().isOn = false;
  EXPECT_EQ(animation.m_AnimationContext()->m_currentStateName, "hit_B");
  EXPECT_TRUE(animation.IsInDownGroundAni());
}

TEST_F(SkillEffects, AnAirWallShowsOneEffectUntilItIsLeftAlone) {
  addRows("ResBuildingUpList", "- {ID: {type: 1, level: 0}, conditionID: [8]}");
  addRows("ResBuildingConditionList", "- {ID: 8, conditionText: take the fort}");
  sitDown();
  const auto wall = SceneObject::create("wall");
  wall->addComponent<BoxCollider>()->size = {10, 4, 1};
  const auto glow = wall->addComponent<AirWallFXMono>();
  // Replaces the game's hint function with one that stores the text, so that the wording can be
  // read back.
  script("function HintSys.AddHints(text) Hint = text end");
  glow->m_buildingData = TableLoader::Instance()->GetEntry<ResBuildingList>(1);
  glow->ShowAirWallFX({2, 1, 0.8f});
  EXPECT_EQ(script("return Hint"), Value("To build here: take the fort"));
  // The second touch comes before any time has passed, so it must reuse what the first one
  // started. The hit effect ends up at the later touch.
  glow->ShowAirWallFX({3, 1, 0.8f});
  run(2);
  ASSERT_EQ(shown(AirWallFXMono::WALL_FX_NAME).count(), 1);
  EXPECT_EQ(shown(AirWallFXMono::WALL_FX_NAME)[0]->transform()->rotation(), Rotation::euler(0, 180, 0));
  // From the touch at (3, 1, 0.8) x is kept, y is raised by 1.5 and z moves to the middle of the
  // wall.
  EXPECT_LT(Vector3::distance(shown(AirWallFXMono::HIT_FX_NAME)[0]->transform()->position(), {3, 2.5f, 0}), 0.01);
  // Renews the hit effect: it is still there 4 s after the first touch, yet gone 3.2 s after this
  // one.
  glow->ShowAirWallFX({3, 1, 0.8f});
  run(2);
  EXPECT_EQ(shown(AirWallFXMono::HIT_FX_NAME).count(), 1);
  run(1.2);
  EXPECT_THAT(shown(AirWallFXMono::HIT_FX_NAME), testing::IsEmpty());
}

/// What effects borrow, of every model there is, pooled ones included.
struct Borrowed {
  // The initialisers read the global counts at the moment of construction and the constructor adds
  // the two sums over materials, so an object is a snapshot and does not follow later changes.
  int transparentShaders = 0, effectKeywords = 0, temporaryTextures = RenderTexture::temporariesOut();
  int liveEffects = CFXHandle::m_fxCount();
  bool isDimmed = Shader::isKeywordEnabled("_KALVOREN");

  // Goes through the material slots of all renderers, so a material used in two slots counts
  // twice. The sums are meant for comparison between snapshots. Empty slots are skipped.
  Borrowed() {
    for (const auto& renderer : SceneObject::findComponents<Renderer>(/*inactiveToo=*/true)) {
      for (const Ptr<Material>& material : renderer->sharedMaterials()) {
        if (!material || !material->shader()) continue;
        transparentShaders += material->shader()->name().ends_with("Alpha");
        for (const char* keyword : {"_HITLIGHT_ON", "_HITLIGHT_ON2", "_RIMLIGHT_ON", "_FROZENSURF_ON", "_GHOST_ON"})
          effectKeywords += material->isKeywordEnabled(keyword);
      }
    }
  }
  // Snapshots are compared as text, so a failure prints which number differs.
  std::string ToString() const {
    return concat(transparentShaders, " shaders, ", effectKeywords, " keywords, ", temporaryTextures, " textures, ",
                  liveEffects, " effects, dimmed: ", isDimmed);
  }
};

TEST_F(SkillEffects, ADungeonLeftInMidFightLeavesNothingBorrowed) {
  enterWith(
      R"(Effect: [{Type: fx_ring, Time: [0, 1900], Position: 1}], Attack: [{ID: 10101, Time: [100, 150], RepeatTime: 1}],
               lightChanges: [{Strength: 300, StartTime: 0, EndTime: 100}])",
      kCity);
  // Lets the city settle before the baseline is taken.
  run(2);
  const Borrowed before;
  enter(kDungeon);
  // The frozen boss, the fading soldier, the hero's ghost light and the cast each borrow in their
  // own way, and all are still active when the dungeon is left.
  spawn(kBoss, {0, 0, 2})->SetFrozenEffect(true);
  spawn(kSoldier, {3, 0, 2})->OnActorFadeEvent(false, 60);
  hero()->SetGhostLightEffect(true);
  cast();
  run(0.3);
  const Borrowed during;
  // Without this check the final comparison could pass simply because nothing had been borrowed.
  EXPECT_TRUE(during.transparentShaders > 0 && during.effectKeywords > 0 && during.liveEffects > 0 && during.isDimmed)
      << during.ToString();
  enter(kCity);
  // Longer than the two-second skill, so anything that is given back late has had its time.
  run(2.5);
  EXPECT_EQ(Borrowed().ToString(), before.ToString());
}

}  // namespace
}  // namespace brelm
