#include "combat/skills/entries/PositionMove.h"

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/components/movement/ActorRotationComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/compete/AutoBattleSys.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "engine/base/SharedLogic.h"
#include "schema/tables/skill_display.h"

namespace brelm {

namespace {

/// A player's aim turns only the view, which is then reported.
SceneActor* targetOfCaster(ActorFightLogicComponent& fightLogic) {
  const SharedLogic::ForTheView onlyHere;
  const Ptr<ActorBehaviorComponent>& behavior = fightLogic.GetOwner()->behaviorComponent;
  return behavior ? behavior->GetCurTarget() : nullptr;
}

}  // namespace

PositionMoveData::PositionMoveData(const ResSkillPositionMove& row)
    : EffectWindow(row.StartTime, row.EndTime), m_targetType(static_cast<PosMoveType>(row.Type)) {}

void PositionMoveHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  for (const Ptr<PositionMove>& prototype : skill.m_positionMoveList) {
    const Ptr<PositionMove> move = prototype->Clone();
    move->m_IsUpdate = move->m_targetType == PosMoveType::PST_FollowHero;
    Queue(*move, EffectType::PositionMoveEffect, skillSeq, fightLogic);
  }
}

void PositionMoveHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  HandlePosMove(fightLogic, static_cast<PositionMove&>(info).m_targetType);
}

void PositionMoveHandle::EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo&, bool) {
  fightLogic.m_posMoveTarget = nullptr;
  fightLogic.m_posMoveTargetPos = VInt3::zero;
}

void PositionMoveHandle::HandlePosMove(ActorFightLogicComponent& fightLogic, PosMoveType type) {
  if (type == PosMoveType::PST_Target) HandlePosMoveTarget(fightLogic);
  if (type == PosMoveType::PST_TargetBack) HandlePosMoveTargetBack(fightLogic);
  if (type == PosMoveType::PST_FollowHero) HandleFollowHero(fightLogic);
}

void PositionMoveHandle::HandlePosMoveTarget(ActorFightLogicComponent& fightLogic) {
  if (fightLogic.m_posMoveTarget) return;
  SceneActor* target = targetOfCaster(fightLogic);
  if (!target) return;
  fightLogic.m_posMoveTarget = target;
  fightLogic.m_posMoveTargetPos = target->GetLogicPosition();
}

void PositionMoveHandle::HandlePosMoveTargetBack(ActorFightLogicComponent& fightLogic) {
  if (!fightLogic.m_posMoveTarget) {
    HandlePosMoveTarget(fightLogic);
    if (!fightLogic.m_posMoveTarget) return;
    fightLogic.m_posMoveTargetPos -= fightLogic.m_posMoveTarget->GetLogicForward();
  }
  fightLogic.GetOwner()->moveComponent->LookAt(fightLogic.m_posMoveTargetPos, VInt::MaxValue);
}

void PositionMoveHandle::HandleFollowHero(ActorFightLogicComponent& fightLogic) {
  SceneActor* caster = fightLogic.GetOwner();
  if (AutoBattleSys::IsSteeredByHand(*caster)) return;
  const bool isSteered = LockStepRoles::IsSteeredByPlayer(*caster);
  if (!caster->behaviorComponent || (!caster->behaviorComponent->IsAi() && (isSteered || caster->IsAuthorizedActor())))
    return;
  SceneActor* target = targetOfCaster(fightLogic);
  if (!target) return;
  fightLogic.m_posMoveTarget = target;

  ActorRotationComponent& turn = *caster->moveComponent->RotationComponent;
  const Vector3 way = target->GetViewPosition() - caster->GetViewPosition();
  if (way.x * way.x + way.z * way.z > 1) turn.SetRotation(CalQuaterniton({}, way));
  // Auto battle turns the view, which is then reported.
  if (!isSteered) turn.SetLockStepForward(target->GetLogicPosition() - caster->GetLogicPosition());
}

Rotation PositionMoveHandle::CalQuaterniton(const Vector3& from, const Vector3& to) {
  const Vector3 way(to.x - from.x, 0, to.z - from.z);
  return way.lengthSquared() > 1 ? Rotation::look(way) : Rotation::identity;
}

}  // namespace brelm
