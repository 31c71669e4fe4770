/*
 * Checks that an actor's looks agree with his state when that state changed while his model,
 * weapon or mount was away or being exchanged. The tests add table rows, enter a map, bring about
 * the change through buffs, mounts, card switches, quality levels or distance, and wait until the
 * model is there. They then read materials, renderers and transforms rather than the requests that
 * were made. Table rows are added before the map is entered.
 */
#include "actors/components/ActorComponentEvents.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/FightStage.h"
#include "core/events/EventSys.h"
#include "engine/animation/Animator.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/Transform.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/quality/QualitySys.h"
#include "view/shaders/ShaderKeywords.h"

namespace brelm {
namespace {

/// What is said of somebody while his model, or his weapon's, is not there holds when it is.
struct Unseen : testing::Test, FightStage {
  static constexpr int kOwn = 7001, kFrost = 7002;

  // Looks at the first material of the first weapon; an actor without a weapon counts as not
  // frosty.
  static bool isFrosty(const SceneActor* actor) {
    const auto weapons = actor->weaponControllerComponent->GetShaderControllers();
    return !weapons.empty() && weapons[0]->CacheMaterials()[0]->isKeywordEnabled("_FROZENSURF_ON");
  }
  /// 0 dismounts.
  void ride(int mount) {
    ActorRideMountEvent wish;
    wish.m_mountID = mount;
    hero()->RideMountHandle(wish);
    // Waits until the view agrees with the request, because mounting takes time to load.
    ASSERT_TRUE(runUntil([=] { return hero()->viewComponent->m_isOnMount() == (mount != 0); }, 5));
  }
};

TEST_F(Unseen, AMonsterIsBornAsItsBuffsWantIt) {
  // kStun has the same number as kFrost. This test adds no frost buff, so the number has one
  // meaning here.
  constexpr int kStun = 7002, kStill = 7003;
  addBuff(kOwn, "Lasttime: -1", "effectKind: 24, effectValue: [500], duration: -1");
  addBuff(kStun, "Lasttime: -1", "effectKind: 5, effectValue: [1000], duration: -1");
  addBuff(kStill, "Lasttime: -1", "effectKind: 6, duration: -1");
  addRows("ResMonsterEfficiencyList", "- {ID: 1, birthEffect: [{name: fx_ring, endTime: 5000}]}");
  addRows("ResMonsterList",
          "- {ID: 202, monsterAttrID: 202, monsterModelResourcesID: 202, quality: 1, efficiencyID: 1}");
  enter();
  const auto born = [this](int buff) -> SceneActor& {
    // A copy of an archer's item, so that the archer's own stays as it is. The new uid keeps the
    // two monsters apart.
    const auto point = make<ReqMapItem>(*create(kArcher, {2, 0, 4})->m_reqMapItem);
    point->m_uid = ++lastUid;
    // The buff is part of the birth data and so holds before there is a model that could show it.
    point->m_birthBuffInts = {buff};
    SceneActor* monster = GameActorMgrHelper::Instance()->InitNewMonster(point);
    EXPECT_TRUE(runUntil([&] { return monster->m_isInView(); }, 5));
    run(0.5);
    return *monster;
  };
  const SceneActor& giant = born(kOwn);
  EXPECT_TRUE(SceneObject::findComponent<ActorEffectController>()) << "the first of its kind is still loading";
  // The value 500 adds half to the size, so the scale is 1.5, and the height of the model has to
  // grow along with it.
  EXPECT_FLOAT_EQ(giant.gameObject()->transform()->scale().x, 1.5f);
  EXPECT_EQ(giant.viewComponent->m_mainModelComponent->height, VInt(3));
  const auto animator = [](const SceneActor& actor) { return actor.viewComponent->m_animationComponent->m_animator(); };
  EXPECT_FALSE(animator(born(kStun))->currentState().isName("idle"));
  // This buff stops the animator itself, whatever state it is in.
  EXPECT_EQ(animator(born(kStill))->speed, 0);
}

TEST_F(Unseen, AWeaponThatComesBackOrIsAnotherHasTheLooksThatHold) {
  addRows("ResShowmodelList", "- {ID: {weapon: 60, title: 1}, model: [staff]}");
  addBuff(kFrost, "Lasttime: -1", "effectKind: -1, duration: -1, matEffect: 5");
  addBuff(kOwn, "Lasttime: -1", "effectKind: 56, duration: -1");
  enter();
  const auto param = GameActorMgrHelper::Instance()->GenerateCreateCardParam(
      kSwordsman, create(kSoldier, {0, 0, 3})->m_reqMapItem, "Guest", false);
  param->m_SerialID = 7001;
  // Refers to the row for weapon 60 above, whose model the second buff brings out.
  param->m_superWeapon = 60;
  CardActor* guest = GameActorMgrHelper::Instance()->CreateCard(param);
  ASSERT_TRUE(runUntil([&] { return guest->m_isInView(); }, 5));
  Fighter::AddBuff(guest, kFrost);
  run(0.2);
  // Hides the weapon and shows it again, with time for each step to take effect while the frost
  // buff goes on.
  for (const bool isHidden : {true, false}) {
    guest->HandleHideWeaponEvent(isHidden);
    run(0.2);
  }
  EXPECT_TRUE(isFrosty(guest)) << "a skill had hidden it";
  // Kept for comparison. If the weapon were not really exchanged, the last check would find the
  // old frosty material and prove nothing.
  const auto before = guest->weaponControllerComponent->GetShaderControllers();
  Fighter::AddBuff(guest, kOwn);
  run(0.5);
  EXPECT_NE(guest->weaponControllerComponent->GetShaderControllers(), before);
  EXPECT_TRUE(isFrosty(guest)) << "the super weapon";
}

TEST_F(Unseen, AShowThatHidesAnActorLeavesHisWeaponAsItIsMeantToBe) {
  enter();
  const auto isWeaponSeen = [] {
    return hero()->weaponControllerComponent->GetShaderControllers()[0]->CacheRenderer()->isActive();
  };
  hero()->HandleHideWeaponEvent(true);
  // The shield hides the weapon too, and lifting it must not undo the hiding that was asked for
  // before.
  for (const bool isShield : {true, false}) hero()->SetIsShield(isShield);
  EXPECT_FALSE(isWeaponSeen());
  hero()->SetIsShield(true);
  // Now the other way round: the request to show the weapon waits until the shield is gone. The
  // weapon is seen when neither of the two hides it.
  hero()->HandleHideWeaponEvent(false);
  EXPECT_FALSE(isWeaponSeen());
  hero()->SetIsShield(false);
  EXPECT_TRUE(isWeaponSeen());
}

TEST_F(Unseen, WhoGetsOffInTheMiddleOfAThrowHasNotGrownByIt) {
  enter();
  // A reference, so the last check reads the height after the dismount; usual is a copy taken
  // before the ride.
  const VInt& height = hero()->viewComponent->m_mainModelComponent->height;
  const VInt usual = height;
  ride(301);
  // Raises him as a throw does. The dismount comes while he is still up, and the height of his
  // model must not keep any of it.
  hero()->m_ActorController->SetHeight(1);
  ride(0);
  EXPECT_EQ(height, usual);
}

TEST_F(Unseen, TheLightOfARiderFallsOnTheHorseAndNotOnHisSpear) {
  enter();
  ride(301);
  const auto& lights = hero()->viewComponent->m_mainModelComponent->m_transCacher->m_mountShaderCtrl;
  // A rider and his weapon hang under the mount as well, so the check asks for the direct parent.
  EXPECT_EQ(lights->CacheRenderer()->transform()->parent(), hero()->viewComponent->m_mountTrans());
}

TEST_F(Unseen, ABodyShadesItselfWhicheverCardFights) {
  enter();
  // The swordsman comes twice, so a body that returns after a switch is covered as well as a new
  // one.
  for (const int card : {kSwordsman, kSpearman, kSwordsman}) {
    BattleTeamMgr::Instance()->TrySwitchCard(hero()->Rid(), card, true);
    ASSERT_TRUE(runUntil([=] { return hero()->m_cardID == card; }, 3));
    run(0.5);
    // Fetched in each round, because the switch brings another body.
    const auto& body = hero()->viewComponent->m_mainModelComponent->m_transCacher->RendererComponent;
    EXPECT_TRUE(body->sharedMaterial()->isKeywordEnabled("_SELFSHADOW")) << card;
  }
}

TEST_F(Unseen, WhileNoShadowIsCastEverybodyHasAFlatOne) {
  const auto hasFlatOne = [](const SceneActor* actor) {
    return actor->viewComponent->m_mainModelComponent->m_shadowTrans->object()->isActive();
  };
  enter(kDungeon);
  // On this map there is no shadow rig, so hero and soldier both need the flat shadow.
  EXPECT_TRUE(hasFlatOne(hero()) && hasFlatOne(spawn(kSoldier, {0, 0, 2})));
  EXPECT_FALSE(SceneObject::find(QualitySys::ShadowRigName));
  enter(kCity);
  EXPECT_TRUE(hasFlatOne(hero()));
  ride(301);
  // The hero's own goes off while he rides and has to come back when he gets off.
  EXPECT_FALSE(hasFlatOne(hero())) << "that of the horse is enough";
  ride(0);
  EXPECT_TRUE(hasFlatOne(hero()));
}

TEST_F(Unseen, TheHeroHasOneShadowAtEachQualityWhereShadowsAreCast) {
  const auto shadows = [] {
    const auto& flat = hero()->viewComponent->m_mainModelComponent->m_shadowTrans;
    // Adds up the three ways in which a shadow can be made: the flat one, the shader keyword and
    // the shadow rig. 0 would mean no shadow, 2 or more a doubled one.
    return flat->object()->isActive() + Shader::isKeywordEnabled(ShaderKeywords::CSMShadow_ON) +
           (SceneObject::find(QualitySys::ShadowRigName) != nullptr);
  };
  enter();
  EventSys::AddEventNow(EEventType::UnlockShadowLow);
  for (const QualityLevel level : {QualityLevel::Low, QualityLevel::Medium, QualityLevel::High}) {
    QualitySys::SetAllQualityLevels(level, /*needStore=*/false);
    for (const int map : {kCity, kDungeon}) {
      // Entered anew for each level, so that the map is set up under the level chosen before.
      enter(map);
      run(0.5);
      EXPECT_EQ(shadows(), 1) << static_cast<int>(level) << " on map " << map;
    }
  }
  enter(kCity);
  // The loop has ended at High, so this is a real change on a map that is already entered.
  // CommitQuality() then has to exchange the kind of shadow on the spot.
  QualitySys::SetAllQualityLevels(QualityLevel::Low, /*needStore=*/false);
  QualitySys::Instance()->CommitQuality();
  run(0.2);
  EXPECT_EQ(shadows(), 1) << "changed on the way";
}

TEST_F(Unseen, AnOpenWeaknessIsMarkedAgainWhenItsBossComesBack) {
  addRows("ResPAbodyeffectList",
          "- {ID: 7001, CrashType: 2, WeaknessLength: 999, WeakDuration: 20000, "
          "WeaknessOpen: [{Fx: fx_ring, Fxspeed: 1000, FxBone: bone_RF_Spine02}]}");
  addRows("ResPAbodypoolList", "- {ID: {ID: 203, EndLv: 50}, Amount: 1, rigidPAbody: [{ID: 7001, num: 1}]}");
  enter();
  SceneActor* boss = dummy({0, 0, 3}, kBoss);
  // The object is missing while the boss is out of view, so it is tested first.
  const auto isMarked = [&] {
    return boss->gameObject() && boss->gameObject()->componentInChildren<ActorEffectController>();
  };
  strike(hero(), boss, 10101);
  ASSERT_TRUE(runUntil(isMarked, 1));
  const Vector3 home = boss->GetPosition();
  // Moved 500 away, he loses his object and the mark with it. Nobody strikes him after his return,
  // so the mark has to come from the weakness that is still open.
  boss->SetLogicPosition(VInt3(home + Vector3(0, 0, 500)), true);
  ASSERT_TRUE(runUntil([&] { return !boss->gameObject(); }, 5));
  boss->SetLogicPosition(VInt3(home), true);
  EXPECT_TRUE(runUntil(isMarked, 5));
}

}  // namespace
}  // namespace brelm
