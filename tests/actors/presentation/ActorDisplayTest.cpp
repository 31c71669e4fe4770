/*
 * Puts actors on a running map and checks what the scene shows of them: layers, shadows,
 * highlights, effects, ghost trails, mounts, animations, guide and speech bubbles. A test enters a
 * map, calls an actor or one of its components directly, lets simulated time pass and then reads
 * the scene objects or component state that result. Models and effects arrive with a delay, so a
 * check on them comes after a run of fixed length or a runUntil with a limit. Several checks
 * search the whole scene, so anything left over from an earlier step would be counted too.
 */
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/ActorController.h"
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/MountSystem.h"
#include "actors/presentation/ActorBubbleComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/ActorTaskGuideComponet.h"
#include "actors/presentation/GuideRibbon.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/presentation/effects/ActorFxComponent.h"
#include "actors/presentation/effects/GhostType.h"
#include "actors/presentation/effects/SampleFollowTarget.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/StateEvents.h"
#include "client/MapStage.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/props/ScenePropComponent.h"
#include "view/materials/ShaderControllerDLL.h"

using namespace brelm;

namespace {

struct ActorDisplayTest : testing::Test {
  // A lifeTime of -1 gives an effect that stays until it is removed, a positive one ends by
  // itself. The resource is the same for every keyword, so effects of different keywords and
  // actors can take over each other's instances.
  static AddFxEvent ring(const std::string& keyWord, float lifeTime, const std::string& bone = "bone_RF_Head") {
    AddFxEvent effect;
    effect.fxName = "fx_ring";
    effect.isControl = effect.isFollow = true;
    effect.keyWord = keyWord;
    effect.lifeTime = lifeTime;
    effect.parentName = bone;
    return effect;
  }
  // Counts what hangs below this actor's object; an effect that stands elsewhere in the scene is
  // not included.
  static int effectsOn(SceneActor* actor) {
    return actor->gameObject()->componentsInChildren<ActorEffectController>().count();
  }
  /// Of the ghosts that are seen.
  static List<float> speeds() {
    // The speed tells whose trail a ghost belongs to: the tests start the buff's with 5 and the
    // skill's with 9, so {9, 9, 9} means three ghosts of the skill.
    List<float> all;
    for (const auto& ghost : SceneObject::findComponents<SampleFollowTarget>()) all.add(ghost->m_speed);
    return all;
  }

  MapStage map;
};

TEST_F(ActorDisplayTest, TheModelFollowsItsActorAndIsHiddenByLayer) {
  map.enter();
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 3});
  ActorDisplayComponent& display = *soldier->viewComponent;
  soldier->SetPosition(soldier->GetPosition() + Vector3::right);
  map.run(0.3);
  EXPECT_EQ(display.ActorTransform()->position(), soldier->GetPosition());
  EXPECT_TRUE(display.m_animationComponent->m_AnimationContext()->IsPlaying("idle"));
  EXPECT_EQ(display.rendererLayer(), LayerConstants::Enemy());
  // The argument says whether he is shown, so false hides him. Hiding changes the layer of the
  // renderers, while layer() below still gives the one he is meant to have.
  display.HideActor(false);
  EXPECT_EQ(display.rendererLayer(), LayerConstants::HideActor());

  // The number names the owner of the change. 7 sets Item, the reset by 8 is ignored because 8 has
  // set nothing, and the reset by 7 brings back Enemy.
  display.HandleChangeLayer(7, LayerConstants::Item(), false, false);
  display.HandleChangeLayer(8, 0, true, true);
  EXPECT_EQ(display.layer(), LayerConstants::Item());
  display.HandleChangeLayer(7, 0, true, true);
  EXPECT_EQ(display.layer(), LayerConstants::Enemy());
}

TEST_F(ActorDisplayTest, WhoIsThrownUpWhileHeIsHiddenHasHisShadowWhenHeComesBack) {
  map.enter();
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 3});
  ASSERT_TRUE(ActorTransformCacher::Of(soldier->gameObject())->plane);
  // Taken before he is hidden, so that the checks at the end look at this very object.
  const Ptr<SceneObject> shadow = ActorTransformCacher::Of(soldier->gameObject())->plane->object();
  soldier->DisplayForeHide(true);
  soldier->viewComponent->HideActorShadow(false);
  // He comes back while his shadow is still switched off, and the shadow is switched on after
  // that. Both the active flag and the layer are checked, since either one alone could keep it out
  // of sight.
  soldier->DisplayForeHide(false);
  soldier->viewComponent->HideActorShadow(true);
  EXPECT_TRUE(shadow->isActive());
  EXPECT_NE(shadow->layer(), LayerConstants::HideActor());
}

TEST_F(ActorDisplayTest, ABuffPutsOutOnlyItsOwnLightAndQuickHitsFlashOnce) {
  constexpr int kByBuff = static_cast<int>(RemoveHighLightEvent::RemoveHighLightCauseType::Buff);
  map.enter();
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 2});
  ActorShaderControllerComponent& lights = *soldier->viewComponent->m_shaderComponent;
  // A reference, so each check reads the state of the moment.
  const bool& isLit = lights.m_mainShaderController->isHighLightOn;
  HighLightEvent glow;
  glow.Reset();
  glow.m_target = HighLightEvent::Body;
  glow.m_time = 10;
  glow.m_causeType = HighLightEvent::HighLightEventCauseType::Buff;
  glow.m_causeBuffId = 7;
  soldier->HandleHightLightEvent(glow);
  // The buff's id has to match as well as the cause: 8 leaves the light of buff 7 burning, 7 puts
  // it out. No time passes in between, so the light cannot have run out by itself.
  soldier->HandleRemoveHighLightEvent(kByBuff, HighLightEvent::Body, 8);
  EXPECT_TRUE(isLit);
  soldier->HandleRemoveHighLightEvent(kByBuff, HighLightEvent::Body, 7);
  EXPECT_FALSE(isLit);

  HighLightEvent hit;
  hit.m_target = HighLightEvent::Body;
  hit.m_time = 10;
  hit.m_attacker = MapStage::hero();
  // The first hit flashes, a second one at the same moment does not, and one half a second later
  // does again. The gap that is needed between two flashes is therefore more than 0 and at most
  // 0.5 seconds.
  for (const auto& [pause, flashes] : {std::pair(0.0, true), {0.0, false}, {0.5, true}}) {
    map.run(pause);
    soldier->HandleHightLightEvent(hit);
    EXPECT_EQ(isLit, flashes);
    // Without this the light of the first hit would still burn at the second, and the check could
    // not tell whether that one had flashed.
    lights.RemoveHighLight(HighLightEvent::Body);
  }
}

TEST_F(ActorDisplayTest, AKeywordHoldsOneEffectAndForgetsOneThatHasEnded) {
  map.enter();
  SceneActor *first = map.spawn(MapStage::kSoldier, {-1, 0, 3}), *second = map.spawn(MapStage::kSoldier, {1, 0, 3});
  first->HandleAddFx(ring("halo", -1));
  // The removal has to cancel the pending load. Otherwise the effect would appear afterwards and,
  // with a lifetime of -1, stay.
  first->HandleRemoveFx("halo");
  map.run(0.5);
  EXPECT_EQ(effectsOn(first), 0) << "removed while it was loading";

  int ends = 0;
  AddFxEvent brief = ring("halo", 0.5f);
  brief.cb = [&] { ++ends; };
  first->HandleAddFx(ring("halo", -1));
  ASSERT_TRUE(map.runUntil([&] { return effectsOn(first) == 1; }, 2));
  // The same keyword replaces the endless effect, so there is still one after 0.3 seconds. After
  // 1.0 in total the brief one, which lasts 0.5, is over, and its callback has come once.
  first->HandleAddFx(brief);
  map.run(0.3);
  EXPECT_EQ(effectsOn(first), 1);
  map.run(0.7);
  EXPECT_EQ(effectsOn(first), 0);
  EXPECT_EQ(ends, 1);

  for (const char* keyWord : {"one", "two"}) second->HandleAddFx(ring(keyWord, -1));
  // The effect under this keyword has ended by itself, so the first actor must have let go of its
  // instance. If he still held it, this call would take away an effect that the second actor now
  // shows.
  first->HandleRemoveFx("halo");
  map.run(0.3);
  EXPECT_EQ(effectsOn(second), 2) << "they are the instances that the first has had";
}

TEST_F(ActorDisplayTest, AnEffectOnNoBoneOfHisIsWhereHeStands) {
  map.enter();
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 3});
  // Neither an empty name nor an unknown one leads to a bone, and in both cases the effect falls
  // back to the actor's position.
  for (const char* bone : {"", "bone_of_a_tail"}) {
    AddFxEvent effect = ring("", 0.3f, bone);
    effect.isFollow = false;
    soldier->HandleAddFx(effect);
    map.run(0.2);
    const auto shown = SceneObject::findComponents<ActorEffectController>();
    ASSERT_EQ(shown.count(), 1);
    EXPECT_LT(Vector3::distance(shown[0]->transform()->position(), soldier->GetPosition()), 0.01f) << bone;
    // The effect lasts 0.3 seconds and is looked at after 0.2. By 0.7 it is gone, so the next
    // round finds exactly one again.
    map.run(0.5);
  }
}

TEST_F(ActorDisplayTest, WhatAModelLacksCostsNothingButALine) {
  map.enter();
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 3});
  // Takes the nodes away before anything asks for them, as if the model had been made without
  // them.
  for (const char* node : {"bone_RF_Spine02", "plane"})
    destroy(soldier->viewComponent->m_mainModelComponent->GetTrans(node)->object());
  // Lines below the level of an error have to reach the log as well, since the checks below count
  // them.
  Log::setErrorsOnly(false);
  EXPECT_FALSE(soldier->viewComponent->m_animationComponent->PlayAnimator("somersault"));
  soldier->HandleAddFx(ring("", 0.2f, "bone_of_a_tail"));
  soldier->HandleAddHitFx({});
  soldier->OnActorHitShake(Vector3::forward);
  soldier->viewComponent->HideActor(true);
  map.run(1);
  // Each missing name may be logged once, even if several of the calls above look for it.
  const auto log = TestStage::takeLog();
  for (const char* lack : {"somersault", "bone_of_a_tail", "bone_RF_Spine02"})
    EXPECT_THAT(log, testing::Contains(testing::Field(&Log::Line::text, testing::HasSubstr(lack))).Times(1));
  // The failed calls must leave the animation usable.
  EXPECT_TRUE(soldier->viewComponent->m_animationComponent->PlayDeath());

  int ends = 0;
  AddFxEvent unknown = ring("", 1);
  unknown.fxName = "fx_nowhere";
  unknown.cb = [&] { ++ends; };
  // An effect that cannot be loaded still reports its end, and does so well before its lifetime of
  // 1 second. Whoever waits for the callback would otherwise wait forever.
  soldier->HandleAddFx(unknown);
  map.run(0.3);
  EXPECT_EQ(ends, 1);
  TestStage::takeErrors();
}

TEST_F(ActorDisplayTest, AModelsOwnDiscShowsHowFarASneakingMonsterSees) {
  map.enter();
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 3});
  ActorDisplayComponent& display = *soldier->viewComponent;
  const Ptr<SceneObject> disc = SceneObject::create("warningrange");
  disc->transform()->setParent(display.m_mainModelTransform);
  ActorFxComponent& effects = *display.m_fxComponent;
  // For a monster that does not sneak the disc is switched off.
  effects.OnLodChangeInst(true);
  EXPECT_FALSE(disc->activeSelf());

  soldier->GetMonsterData()->m_slinkMonster = true;
  soldier->GetMonsterData()->m_visionField = VInt(4.f);
  // Called again so that the changed monster data takes effect. A vision field of 4 makes the disc
  // 10 wide in x and z, while its height stays 1.
  effects.OnLodChangeInst(true);
  EXPECT_TRUE(disc->activeSelf());
  EXPECT_EQ(disc->transform()->localScale(), Vector3(10, 1, 10));
  effects.ShowWarnRange(false);
  EXPECT_FALSE(disc->activeSelf());
}

TEST_F(ActorDisplayTest, ARiderGetsHisOwnSpeedBackAfterTwoMounts) {
  map.enter();
  CardActor* hero = MapStage::hero();
  const auto speed = [&] {
    return hero->GetCreatureData()->GetAttributeValue(CreatureAttributeType::MoveSpeed,
                                                      CreatureAttributeValueType::Original);
  };
  const VInt onFoot = speed();
  ActorRideMountEvent ride;
  ride.m_mountID = 301;
  // He mounts a second time without getting off. If the second mount remembered the speed he has
  // at that moment as his own, he would keep the rider's speed after the dismount.
  for (int mount = 0; mount < 2; ++mount) {
    hero->RideMountHandle(ride);
    // IsMounting() alone is not enough to go on, because the model may still be loading then.
    ASSERT_TRUE(map.runUntil(
        [&] { return hero->mountComponent->IsMounting() && !hero->mountComponent->bLoadingMountModel(); }, 3));
  }
  map.run(0.3);
  // Writes a picture for a person to look at if the variable names a file; no check depends on it.
  if (const char* picture = std::getenv("RIDER_PICTURE")) map.picture(picture);
  EXPECT_EQ(hero->gameObject()->transform()->parent()->object()->name(), "P_mount01");
  EXPECT_TRUE(hero->viewComponent->m_animationComponent->IsPlayerOnMountIdleAni());
  EXPECT_NE(speed(), onFoot);

  // The same request with m_change set takes him off the mount. His view then refers to his own
  // object again, his first speed returns and the cooldown starts.
  ride.m_change = true;
  hero->RideMountHandle(ride);
  EXPECT_EQ(hero->viewComponent->ActorTransform(), hero->gameObject()->transform());
  EXPECT_EQ(speed(), onFoot);
  EXPECT_TRUE(hero->mountComponent->IsCDing());
}

TEST_F(ActorDisplayTest, TheGhostsOfTheHorseRunOnEveryRide) {
  map.enter();
  CardActor* hero = MapStage::hero();
  // The trail is endless and begins on foot, so its ghosts have to change to the horse's model at
  // the mount and back at the dismount.
  hero->HandleShowGhost(true, static_cast<int>(GhostType::SPEED_BUFF), -1, 5);
  ActorRideMountEvent ride;
  ride.m_mountID = 301;
  for (int number = 1; number <= 2; ++number) {
    SCOPED_TRACE(number);
    ride.m_change = false;
    hero->RideMountHandle(ride);
    ASSERT_TRUE(map.runUntil(
        [&] { return hero->mountComponent->IsMounting() && !hero->mountComponent->bLoadingMountModel(); }, 3));
    // Only the second time it runs.
    if (number == 2) hero->m_ActorController->Move(VInt3::right);
    map.run(0.5);
    const auto animatorOf = [](SceneObject& model) { return model.componentInChildren<Animator>(true); };
    const Ptr<Animator> horse = animatorOf(*hero->viewComponent->ActorTransform()->object());
    // A ghost counts if its animator has the horse's controller and is in the same state as the
    // horse. On the first ride the horse stands and on the second it moves, so ghosts that kept an
    // old state would be missed here.
    int running = 0;
    for (const auto& ghost : SceneObject::findComponents<SampleFollowTarget>()) {
      const Ptr<Animator> animator = animatorOf(*ghost->object());
      running += animator->controller() == horse->controller() &&
                 animator->currentState().pathHash == horse->currentState().pathHash;
    }
    EXPECT_EQ(running, 3);
    ride.m_change = true;
    hero->RideMountHandle(ride);
    map.run(1);
  }
}

TEST_F(ActorDisplayTest, AHeroWhoseMountCannotBeLoadedWalksOn) {
  map.addRows("ResMountGeneList", "- {ID: 9, geneType: 1, mountType: 1, mountId: 301, prefab: unicorn}");
  map.enter();
  // Replaces the Lua function that supplies the mount's data. It names gene 9, whose row above
  // asks for the prefab unicorn, which cannot be loaded.
  map.script(R"(function MountsSystem.GetFightMountDataForCS()
    return {mountID = 301, excelID = 301, speciesID = 301, geneList = {9}, suitGene = 9}
  end)");
  CardActor* hero = MapStage::hero();
  ActorRideMountEvent ride;
  ride.m_mountID = 301;
  hero->RideMountHandle(ride);
  // The failure has to end the loading state too, or the hero would count as loading for good.
  EXPECT_TRUE(map.runUntil([&] { return !hero->mountComponent->bLoadingMountModel(); }, 3));
  EXPECT_FALSE(hero->mountComponent->IsMounting());
  EXPECT_THAT(TestStage::takeErrors(), testing::Contains(testing::HasSubstr("cannot be loaded")));
  // Shows that the failed mount does not block his states: the move takes hold at once, without
  // any time passing.
  hero->m_ActorController->Move(VInt3::right);
  EXPECT_EQ(hero->StateType, ActorStateType::Move);
}

TEST_F(ActorDisplayTest, AnInterruptedTrailGoesOnWithWhatIsLeftOfItsTime) {
  map.enter();
  MapStage::hero()->HandleShowGhost(true, static_cast<int>(GhostType::SPEED_BUFF), 1, 5);
  // The skill's trail takes over at once, although the buff's has just begun.
  MapStage::hero()->HandleShowGhost(true, static_cast<int>(GhostType::SKILL_EX), 0.4f, 9);
  EXPECT_THAT(speeds(), testing::ElementsAre(9, 9, 9));
  map.run(0.8);
  EXPECT_THAT(speeds(), testing::ElementsAre(5, 5, 5));
  // The buff's second goes on running during the interruption. At 0.8 its ghosts are back, at 1.2
  // they are gone; had the 0.4 seconds of the skill been added, they would last until 1.4 and
  // still be here.
  map.run(0.4);
  EXPECT_THAT(speeds(), testing::IsEmpty());
}

TEST_F(ActorDisplayTest, ATrailEndsWithItsBuffAlsoWhileASkillHasInterruptedIt) {
  map.enter();
  const auto ghosts = [] { return SceneObject::findComponents<SampleFollowTarget>().count(); };
  constexpr int kBuff = static_cast<int>(GhostType::SPEED_BUFF), kSkill = static_cast<int>(GhostType::SKILL_EX);
  MapStage::hero()->HandleShowGhost(true, kBuff, -1, 5);
  MapStage::hero()->HandleShowGhost(true, kSkill, 0.4f, 9);
  map.run(0.1);
  // Ends the trail that is waiting, not the one that is shown. At 0.2 seconds the skill's three
  // ghosts are still there; at 0.7 they are over and the endless buff must not return.
  MapStage::hero()->HandleShowGhost(false, kBuff, -1, 5);
  map.run(0.1);
  EXPECT_EQ(ghosts(), 3) << "the skill's own";
  map.run(0.5);
  EXPECT_EQ(ghosts(), 0);
}

TEST_F(ActorDisplayTest, ATrailThatBeginsDuringASkillsWaitsForItsEnd) {
  map.enter();
  constexpr int kBuff = static_cast<int>(GhostType::SPEED_BUFF), kSkill = static_cast<int>(GhostType::SKILL_EX);
  MapStage::hero()->HandleShowGhost(true, kSkill, 0.4f, 9);
  map.run(0.1);
  // The order is reversed here: the buff comes at 0.1 seconds and has to wait. The skill ends at
  // 0.4, so the check at 0.6 finds the buff's ghosts.
  MapStage::hero()->HandleShowGhost(true, kBuff, -1, 5);
  EXPECT_THAT(speeds(), testing::ElementsAre(9, 9, 9));
  map.run(0.5);
  EXPECT_THAT(speeds(), testing::ElementsAre(5, 5, 5));
  // An endless trail that is shown goes at once; no time passes before the check.
  MapStage::hero()->HandleShowGhost(false, kBuff, -1, 5);
  EXPECT_THAT(speeds(), testing::IsEmpty());
}

TEST_F(ActorDisplayTest, WhoIsSeenAgainShowsWhatHeDoesByThen) {
  map.enter();
  // The cast gives the list one element type, since hero() returns a more derived pointer than
  // spawn().
  for (SceneActor* actor : {static_cast<SceneActor*>(MapStage::hero()), map.spawn(MapStage::kBoss, {3, 0, 4}),
                            map.spawn(MapStage::kSoldier, {-3, 0, 4})}) {
    SCOPED_TRACE(actor->name);
    ActorAnimationComponent& animation = *actor->viewComponent->m_animationComponent;
    // Changes the actor's state and tells by CheckCanUpdateSpeed() whether the running animation
    // is the one in play.
    const auto run = [&](bool runs) {
      MoveEvent& move = MoveEvent::Default();
      move.m_MoveDir = VInt3::forward;
      move.m_keepMoving = true;
      runs ? actor->TryChangeState(move) : actor->TryChangeState(IdleEvent::Default());
      map.run(0.2);
      return animation.CheckCanUpdateSpeed();
    };
    ASSERT_TRUE(run(true));
    // He stops while he is hidden and must stand when he is seen again; then the same the other
    // way round. An animation that merely went on from the moment of hiding would fail in both.
    actor->SetAcotrForceHide(true);
    run(false);
    actor->SetAcotrForceHide(false);
    EXPECT_FALSE(animation.CheckCanUpdateSpeed());
    actor->SetAcotrForceHide(true);
    run(true);
    actor->SetAcotrForceHide(false);
    EXPECT_TRUE(animation.CheckCanUpdateSpeed());

    // Whoever waits for the end of something does not wait until he is seen.
    run(false);
    actor->SetAcotrForceHide(true);
    bool isOver = false;
    animation.PlayAnimator("attack01", 1, {.callback = [&] { isOver = true; }});
    map.run(0.1);
    // Hiding may neither bring the callback early nor hold it back.
    EXPECT_FALSE(isOver);
    EXPECT_TRUE(map.runUntil([&] { return isOver; }, 3));
    actor->SetAcotrForceHide(false);
  }
}

TEST_F(ActorDisplayTest, WhoseModelComesInTheMiddleOfHisSkillShowsThat) {
  map.enter();
  MapStage::hero()->CastSkill("B");
  map.run(0.3);
  ActorDisplayComponent& view = *MapStage::hero()->viewComponent;
  // Stands in for the arrival of a new model. The animator must take up the running skill instead
  // of starting from its default state.
  view.OnActorAfterInst();
  map.frame();
  EXPECT_TRUE(view.m_animationComponent->m_animator()->currentState().isName("skill1"));
}

TEST_F(ActorDisplayTest, TheArrowGivesWayToTheRibbonWhenTheHeroDawdles) {
  map.enter(MapStage::kDungeon);
  // The hero stands still for up to 8 seconds, and enemies that act on their own could disturb
  // him.
  for (SceneActor* enemy : GameActorMgr::Actors(GameActorMgr::Instance()->GetEnemys(MapStage::hero())))
    enemy->SetAIEnable(false);
  MapStage::hero()->SetPosition({16, 1, 4});
  ActorTaskGuideComponet& guide = *MapStage::hero()->taskGuideComponent;
  map.run(0.2);
  // The goal is about 7.2 away: 6 in x and 4 in z. The arrow comes first, and since he does not
  // walk, the ribbon replaces it.
  guide.HandleTaskGuide(true, false, TaskGuideEvent::TaskGuideType::Position, {22, 1, 8}, 0, "");
  EXPECT_TRUE(map.runUntil([&] { return guide.NavArrowEnable(); }, 1));
  EXPECT_TRUE(map.runUntil([&] { return GuideRibbon::Shared().ms_needShowNavLine; }, 8));
  EXPECT_FALSE(guide.NavArrowEnable());
}

TEST_F(ActorDisplayTest, InTheCityAFarEliteGoesOnInHisCoarseModel) {
  map.addRows(
      "ResNPCList",
      R"(- {ID: 903, name: n, monsterID: 203, model: boss, scale: 1, sceneID: "1", bornPos: [{x: 24, y: 1, z: 26}, {x: 0, y: 0, z: 0}]})");
  map.enter(MapStage::kCity);
  // Looks him up anew on each call, because he is not there at first.
  const auto chief = [] { return CacheLuaVariable::Shared().m_propComponent->GetSceneTableData(903); };
  ASSERT_TRUE(map.runUntil([&] { return chief() && chief()->m_isInView(); }, 5));
  GameActorMgr::Instance()->SetScenePolicy(900.f);
  EXPECT_EQ(MapStage::hero()->GetLowQualityModel()->layer(), LayerConstants::HideActor())
      << "it casts the hero's shadow";
  // He stands at z 26, so the hero is 17 away, then 8, then 17 again: coarse, normal, coarse. This
  // covers the change in both directions.
  for (const auto& [z, isNormal] : {std::pair(9.f, false), {18.f, true}, {9.f, false}}) {
    MapStage::hero()->SetPosition({24, 1, z});
    // The copy in the capture is needed because a structured binding cannot be captured directly
    // before C++20.
    ASSERT_TRUE(map.runUntil([&, wanted = isNormal] { return chief()->IsNormalModel() == wanted; }, 3)) << z;
    map.run(0.3);
    // View and actor must both refer to the object that is in use now, and at the actor's own
    // position.
    EXPECT_EQ(chief()->viewComponent->ActorTransform(), chief()->gameObject()->transform());
    EXPECT_EQ(chief()->gameObject()->transform()->position(), chief()->GetPosition());
    // The show rules may have hidden him since.
    chief()->SetActorHide(true);
    EXPECT_NE(chief()->viewComponent->rendererLayer(), LayerConstants::HideActor());
    const AnimationContext& body = *chief()->viewComponent->m_animationComponent->m_AnimationContext();
    // The new model has to play the state that the context remembers.
    EXPECT_TRUE(body.IsPlaying(body.m_currentStateName)) << z;
  }
  // Leaves the city while he is in his coarse model, so that clearing him away in that state is
  // exercised too.
  map.enter();
}

TEST_F(ActorDisplayTest, NpcsPassTheWord) {
  const auto npc = [](int id, int x) {
    return concat("- {ID: ", id,
                  ", name: n, monsterID: 204, model: elder, scale: 1, sceneID: \"9\", bubbleType: 1, bubbleParam: "
                  "[200, 300, 1], bornPos: [{x: ",
                  x, ", y: 1, z: 59}, {x: 0, y: 0, z: 0}]}");
  };
  map.addRows("ResNPCList", npc(901, 15) + "\n" + npc(902, 17));
  map.addRows("ResNpcBubbleList",
              "- {ID: 1, talk: [{From: 901, Content: Rain}, {From: 902, Content: Sun}, {From: 901, Content: Snow}]}");
  map.enter();
  // Collects the texts in the order in which they arrive.
  struct Ear : Object {
    void hear(const Ptr<Object>&, const Ptr<Object>& text) { heard += toText(text) + " "; }
    std::string heard;
  };
  const auto ear = make<Ear>();
  EventSys::AddHandler(EEventType::UI_Msg_AddOrUpdateBubbleMsg, bind(ear.get(), &Ear::hear));
  map.run(5);
  // The two take turns through the three lines and then begin again, which the second Rain shows.
  EXPECT_THAT(ear->heard, testing::HasSubstr("Rain Sun Snow Rain"));
  // The handler was bound to a raw pointer, so it has to go before the ear does.
  EventSys::RemoveHander(ear.get());
}

}  // namespace
