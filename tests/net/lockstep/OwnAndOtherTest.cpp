// What is the hero on one client is somebody else's card on all others, so logic must treat the two alike.
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiWorld.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "combat/skills/combos/ComboState.h"
#include "combat/skills/entries/PositionMove.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "net/lockstep/LockStepStage.h"
#include "schema/tables/skills.h"

namespace brelm {
namespace {

// Tests run the same checks on the hero and on the other player's card, and name the rid in
// failures so that it is clear which of the two was treated differently.
struct OwnAndOther : testing::Test, LockStepStage {
  std::array<CardActor*, 2> cards() { return {hero(), other()}; }

  // Calls a monster by way of a map point, as InitNewMonster() takes it, without turning or
  // scaling it.
  SceneActor* callMonster(int id, const Vector3& place, int camp = 0, bool appears = false) {
    const auto point = make<ReqMapItem>();
    point->m_pointType = static_cast<int>(PointType::PT_Monster);
    // Counting up from 500 gives each monster of a test a uid of its own: the first call takes
    // 500, the next 501. A new fixture starts again at 500.
    point->m_id = id, point->m_uid = nextUid++, point->m_level = 1, point->m_camp = camp;
    point->m_ifPlayShowAni = appears;
    point->m_position = make<ReqVector3>(place);
    point->m_rotation = make<ReqVector3>(Vector3::zero);
    point->m_scale = make<ReqVector3>(Vector3::one);
    return GameActorMgrHelper::Instance()->InitNewMonster(point);
  }

  int nextUid = 500;
};

TEST_F(OwnAndOther, InADuelTurnChooseCombosAndBlockTheWayAlike) {
  enterDuel();
  // Nothing this client sends comes back as an action, so a card's facing cannot be changed by a
  // report during the loop.
  server.relays = false;
  other()->SetLogicPosition(hero()->GetLogicPosition() + VInt3(3, 0, 1), true);
  for (CardActor* card : cards()) {
    SCOPED_TRACE(card->Rid());
    // Kept before the turn, and used to find the point right behind the card: at (5, 0, 5) with
    // facing (0, 0, 1) it is made to look at (5, 0, 4). The logic facing must still be the old one
    // afterwards.
    const VInt3 facing = card->GetLogicForward();
    // As a blow that whirls its victim round does.
    card->moveComponent->LookAt(card->GetLogicPosition() - facing, VInt::MaxValue);
    PositionMoveHandle::HandlePosMove(*card->fightLogicComponent, PositionMoveHandle::PosMoveType::PST_FollowHero);
    EXPECT_EQ(card->GetLogicForward(), facing) << "only its player's report turns it";

    const auto inTeam = make<ResComboCondition>();
    inTeam->type = ComboConditionType::TeamActor;
    // Asks for the card's own current prefab, so the condition has to hold for the hero and for
    // the other card alike.
    inTeam->intParam = {static_cast<int>(card->m_CurrentPrefabID())};
    ComboState state;
    state.Init(card);
    EXPECT_TRUE(ComboConditionChecker::Check(*inTeam, state));
  }

  const SceneActor* ours = callMonster(kSoldier, hero()->GetPosition() + Vector3{0, 0, 2}, 1);
  const SceneActor* theirs = callMonster(kSoldier, hero()->GetPosition() + Vector3{0, 0, -2}, 2);
  tick(10);
  // Equal priorities would prove nothing if both soldiers had ended up in the same camp, so this
  // has to hold first.
  ASSERT_NE(ours->attrCompCamp(), theirs->attrCompCamp());
  EXPECT_EQ(ours->actorColliderComponent->BlockPriority, theirs->actorColliderComponent->BlockPriority);
}

TEST_F(OwnAndOther, CardsInReserveTakeNoPartWhosesoeverTheyAre) {
  enterDuel();
  tick(10);
  for (const int64_t rid : {kOwnRid, kOtherRid}) {
    const CardActor* reserve = BattleTeamMgr::Instance()->GetCardByIdx(1, rid);
    // The reserve card must exist with its game object. Otherwise a state machine that is not
    // active would tell nothing about how reserves are kept.
    ASSERT_TRUE(reserve && reserve->gameObject()) << rid;
    EXPECT_FALSE(reserve->ActiveStateMachine()) << rid;
  }
}

TEST_F(OwnAndOther, AMonstersStateDoesNotChangeWhenItsModelComes) {
  map = kTeamBattle;
  enterDuel();
  // Without AI the soldier gets no orders, so a state other than Idle would come from its
  // appearance or from the arrival of its model.
  GameActorMgr::Instance()->EnableAI = false;
  SceneActor* monster = callMonster(kSoldier, hero()->GetPosition() + Vector3{0, 0, 3}, 0, true);
  // The model comes some ticks after the monster was made, and the state is compared only once it
  // is in view.
  ASSERT_TRUE(runUntil([&] { return tick(), monster->m_isInView(); }));
  EXPECT_EQ(monster->StateType, ActorStateType::Idle);
}

TEST_F(OwnAndOther, TheAiOfAutoBattleAndALockAreThePlayersOwnAffair) {
  map = kTeamBattle;
  // Set before the duel is entered, like the map, because the hero is expected to have an agent of
  // his own afterwards and the other card none.
  allowAutoBattle();
  enterDuel();
  const Vector3 place = hero()->GetLogicPosition().vec3();
  // Both stand straight ahead of the hero, at 3 and at 7, so the nearer one is a different target
  // from the one he locks.
  SceneActor *near = callMonster(kSoldier, place + Vector3{0, 0, 3}),
             *far = callMonster(kSoldier, place + Vector3{0, 0, 7});
  GameActorMgr::Instance()->EnableAI = false;
  ASSERT_TRUE(runUntil([&] { return tick(), AiWorld::AgentOf(near) != nullptr; }));
  ASSERT_TRUE(AiWorld::AgentOf(hero()) && !AiWorld::AgentOf(other()));

  hero()->behaviorComponent->SetAttackTarget(far);
  EXPECT_EQ(hero()->behaviorComponent->GetCurTarget(), far);
  // The lock on the far soldier shows in GetCurTarget() but must not reach the shared target,
  // which stays with the near one. Logic that followed the lock would run differently on the other
  // clients.
  EXPECT_EQ(hero()->behaviorComponent->GetSharedTarget(), near);

  // A card that goes to the bench stays on the monsters' lists, with the threat that it has earned.
  const auto both = cards();
  for (CardActor* card : both) card->behaviorComponent->OnActorOutSight();
  for (CardActor* card : both) EXPECT_TRUE(AiWorld::AgentOf(near)->BehaviorThreatFunc().ThreatOf(card)) << card->Rid();
}

TEST_F(OwnAndOther, ARevivedComradeHasHisWeapon) {
  map = kTeamBattle;
  enterDuel();
  CardActor* comrade = other();
  const auto showsWeapon = [&] { return comrade->weaponControllerComponent->IsShowWeapon(); };
  // With one point left, a single hit is enough to kill him.
  comrade->GetCreatureData()->SetCurrentHP(1);
  // Goes through the ordinary damage path, with the hero's attributes behind the damage row, so
  // that the comrade dies as in a battle and puts his weapon away.
  AttackInfoHandle::DoSkillDamage(hero()->moveComponent.get(), comrade->moveComponent.get(),
                                  hero()->GetLogicPosition(),
                                  CAttackedInfo::OfDamageRow(10101, hero()->attributeComponent.get()));
  ASSERT_TRUE(runUntil([&] { return tick(), comrade->StateType == ActorStateType::Dead; }, 5));
  EXPECT_FALSE(showsWeapon());
  BattleTeamMgr::Instance()->StartReviveCard(kOtherRid, 0, 500, comrade->GetLogicPosition(), VInt3::forward);
  tick(5);
  EXPECT_TRUE(showsWeapon());
}

TEST_F(OwnAndOther, ACardThatPlaysForAnAbsentPlayerKnowsNothingOfHisSettings) {
  map = kTeamBattle;
  allowAutoBattle();
  enterDuel();
  // The hero's player leaves two things behind: a lock on the other card and a peerless setting of
  // 0. Once hosting is on, the card must have dropped the first and must not be held back by the
  // second.
  hero()->behaviorComponent->SetAttackTarget(other());
  EventSys::AddEventNow(EEventType::SetSkillPeerlessPlayState, box(0));
  // As he sees it when he is back and catches up.
  for (CardActor* card : cards()) {
    SCOPED_TRACE(card->Rid());
    ActorBehaviorTools::PlayerEnableOffLineHosting(card->Rid(), true);
    // Rage is filled for both cards, so that a refusal could not come from a lack of it.
    card->RageComponent->AddRageValue(VInt(100000), nullptr);
    EXPECT_TRUE(ActorBehaviorTools::CanUsePeerless(card));
    EXPECT_FALSE(card->behaviorComponent->IsHaveAttackTarget());
  }
}

}  // namespace
}  // namespace brelm
