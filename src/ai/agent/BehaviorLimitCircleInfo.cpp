/*
 * Sorts a monster by its distance to the target, once for attacking and once for the ring of bands
 * around the hero. Both answers are worked out at the first question in a frame and have effects:
 * the first may take one of the shared places to attack, the second enters the actor in the
 * target's band lists and ends an announced move that is over. Announcements go to the target as
 * events with old and new state. Changing the target or releasing the agent takes back what was
 * entered.
 */
#include "ai/agent/BehaviorLimitCircleInfo.h"

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/statistics/CFightInfoSys.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {
namespace {

// Compares raw squares; a distance equal to the radius counts as within.
bool isWithin(int64_t distanceSq, VInt radius) { return distanceSq <= radius.i * radius.i; }

/// Whether who now stands in that band has arrived, or can no longer be on its announced way.
bool isMoveOver(ChangeLimitStateType announced, AIPosType band) {
  using enum ChangeLimitStateType;
  // Someone outside may still be on the way into the middle, and someone inside on the way out, so
  // those announcements stand. In the middle both of these have arrived, while a move to the inner
  // band goes on.
  switch (band) {
    case AIPosType::OutSide:
      return announced != ReadyEnterMiddleArea;
    case AIPosType::Middle:
      return announced == ReadyLeaveInArea || announced == ReadyEnterMiddleArea;
    default:
      return announced != ReadyLeaveInArea;
  }
}

}  // namespace

void BehaviorLimitCircleInfo::InitStatic() {
  using enum AiConstant;
  // This also sets the number of taken places to zero. An agent that held one at this moment would
  // later bring the count below zero by giving it back.
  Shared() = {.m_CanAttackNum = {AiTuning::Whole(AttackersEasy), AiTuning::Whole(AttackersMiddle),
                                 AiTuning::Whole(AttackersHard)},
              .m_MiddleSideLimitNum = AiTuning::Whole(MiddleBandCapacity),
              .m_InSideLimitNum = AiTuning::Whole(InnerBandCapacity)};
}

// The place and the announcement are given back while actor and tree are still bound; after the
// reset neither could be reached.
void BehaviorLimitCircleInfo::Release() {
  SetCanChooseAttack(false);
  SetChangeLimitState(ChangeLimitStateType::None);
  *this = {};
}

// ---- Places to attack

int BehaviorLimitCircleInfo::m_maxCanAttackNum() {
  const bool isDungeon = CFightInfoSys::Instance()->getFightType() == FightType::TYPE_Fuben;
  // In dungeons the difficulties 0 and 1 use the first entry, 2 and 3 the second, 4 and above the
  // third. Other fights use the first.
  return Shared().m_CanAttackNum[isDungeon ? std::clamp(CacheLuaVariable::Shared().m_currentMapDiff / 2, 0, 2) : 0];
}

void BehaviorLimitCircleInfo::SetCanChooseAttack(bool holdsPlace) {
  // The AI of the own player's card runs here alone: in lockstep it must not take a place from those that all compute.
  if (m_actor && m_actor->behaviorComponent && m_actor->behaviorComponent->IsLocalPilot()) return;
  // The difference of new and old is 1, 0 or -1, so repeating a call does not count a place twice.
  Shared().m_canChooseAttackNum += holdsPlace - std::exchange(m_holdsPlace, holdsPlace);
}

bool BehaviorLimitCircleInfo::CanAddAttackNum() const {
  return Shared().m_canChooseAttackNum < m_maxCanAttackNum() && m_actor->StateType != ActorStateType::Damage;
}

FightPosType BehaviorLimitCircleInfo::m_fightPosType() {
  // The frame is noted before the computation. A target that changes later in the same frame shows
  // in the answer from the next frame on.
  if (const int frame = LockStep::Frame(); std::exchange(m_fightPosFrame, frame) != frame)
    m_fightPos = GetFightPosType();
  return m_fightPos;
}

FightPosType BehaviorLimitCircleInfo::GetFightPosType() {
  const SceneActor* target = m_bTree->m_target();
  // Without a target that can be fought the answer is a fixed one, and no place is taken.
  if (!target || !target->CanExecuteLogic() || (!target->IsFriend() && !LockStepRoles::AreCampsRelative()))
    return FightPosType::CognitiveArea;
  const int64_t distanceSq = m_bTree->GetDisTanceToTargetSq();
  // Being near enough is FightArea even when no place was free; whether the agent holds one is
  // told by m_canChooseAttack.
  if (isWithin(distanceSq, m_bTree->m_CanAttackRadius)) {
    if (CanAddAttackNum()) SetCanChooseAttack(true);
    return FightPosType::FightArea;
  }
  // The widest radius is tested first, so None means beyond notice and the ready radius divides
  // what remains.
  if (!isWithin(distanceSq, m_bTree->m_NoticeRadius)) return FightPosType::None;
  return isWithin(distanceSq, m_bTree->m_ReadyAttackRadius) ? FightPosType::ReadyArea : FightPosType::CognitiveArea;
}

// ---- The bands

AIPosType BehaviorLimitCircleInfo::m_curAIPosType() {
  if (const int frame = LockStep::Frame(); std::exchange(m_aiPosFrame, frame) != frame) m_aiPos = GetAIPosType();
  return m_aiPos;
}

AIPosType BehaviorLimitCircleInfo::GetAIPosType() {
  const SceneActor* target = m_bTree->m_target();
  // Leaves before the lists are touched; ChangeTargetLimitInfo is what takes the actor out of an
  // old target's bands.
  if (!NeedLimitCircle || !target) return AIPosType::OutSide;
  const int64_t distanceSq = m_bTree->GetDisTanceToTargetSq();
  const AIPosType band = !isWithin(distanceSq, m_bTree->OutSideRadius)  ? AIPosType::OutSide
                         : !isWithin(distanceSq, m_bTree->InSideRadius) ? AIPosType::Middle
                                                                        : AIPosType::InSide;
  // The band is entered before the announcement is withdrawn, so the target has the arrival listed
  // by the time it hears that the move is over.
  if (target->behaviorComponent) Enter(*target->behaviorComponent, band);
  if (isMoveOver(m_announced, band)) SetChangeLimitState(ChangeLimitStateType::None);
  return band;
}

// Removal comes before adding, so the actor is not in both lists at once. OutSide removes it from
// both and adds it to none.
void BehaviorLimitCircleInfo::Enter(ActorBehaviorComponent& ring, AIPosType band) const {
  if (band != AIPosType::Middle) ring.RemoveActorFromMiddleAreaActorList(m_actor);
  if (band != AIPosType::InSide) ring.RemoveActorFromInAreaActorList(m_actor);
  if (band == AIPosType::Middle) ring.AddActorToMiddleAreaActorList(m_actor);
  if (band == AIPosType::InSide) ring.AddActorToInAreaActorList(m_actor);
}

void BehaviorLimitCircleInfo::HandleChangeReadyLimitInfo(ChangeLimitStateType oldState,
                                                         ChangeLimitStateType newState) const {
  if (newState != oldState && NeedLimitCircle && !LockStep::IsOn())
    ActorBehaviorTools::SendChangeReadyLimitStateEvent(m_bTree->m_target(), oldState, newState);
}

// Takes the target as an argument because the one to be told is being left, whatever the tree's
// target is by then.
void BehaviorLimitCircleInfo::HandleChangeReadyLimitInfo(ChangeLimitStateType oldState, SceneActor& oldTarget) const {
  if (oldTarget.CanExecuteLogic())
    ActorBehaviorTools::SendChangeReadyLimitStateEvent(&oldTarget, oldState, ChangeLimitStateType::None);
}

void BehaviorLimitCircleInfo::SetChangeLimitState(ChangeLimitStateType state) {
  // The event needs the old state, so it goes out before the new one is stored.
  HandleChangeReadyLimitInfo(m_announced, state);
  m_announced = state;
}

void BehaviorLimitCircleInfo::ChangeTargetLimitInfo(SceneActor* oldTarget, SceneActor* newTarget) {
  if (LockStep::IsOn()) return;
  // NeedLimitCircle still describes the old target here and is set for the new one last; setting
  // it earlier would leave the old lists uncleaned.
  if (NeedLimitCircle && oldTarget && oldTarget->behaviorComponent) {
    Enter(*oldTarget->behaviorComponent, AIPosType::OutSide);
    HandleChangeReadyLimitInfo(m_announced, *oldTarget);
  }
  // The announcement has been withdrawn. Kept, it would be taken off the hero's count a second time.
  m_announced = ChangeLimitStateType::None;
  NeedLimitCircle = newTarget && newTarget->m_isHero();
}

// ---- Making room

bool BehaviorLimitCircleInfo::NeedForceBack() const {
  // With a last step at 10 and a delay of 3, the next is possible once the clock is past 13.
  return m_lastForceBackTime + m_bTree->ForceBackDeltaTime < m_bTree->m_curTime &&
         m_bTree->GetDisTanceToTarget() < m_bTree->ForceBackScope && !m_holdsPlace;
}

void BehaviorLimitCircleInfo::ForceMoveBack() {
  m_bTree->MoveToBackward();
  // Starts the delay that NeedForceBack checks; without it the agent would step back again at
  // once.
  m_lastForceBackTime = m_bTree->m_curTime;
}

}  // namespace brelm
