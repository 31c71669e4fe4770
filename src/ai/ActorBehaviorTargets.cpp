// Whom an actor means, with or without an AI.
#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/AiWorld.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/compete/AutoBattleSys.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "math/geometry/MathUtil.h"
#include "schema/enums/AILockType.h"

namespace brelm {
namespace {

constexpr VInt kSkillTargetRange = VInt::Num10;
/// `m_lockTargetType` of the skills that stay with whom they have hit.
constexpr int kLocksByHit = 4;

bool hasLockType(const Ptr<MonsterData>& md, AILockType type) { return md && md->m_lockType == static_cast<int>(type); }

/// After the first, only those count that `isWanted`.
template <class Test>
SceneActor* nearestOf(const List<TargetInfo>& candidates, Test isWanted) {
  const TargetInfo* best = nullptr;
  for (const TargetInfo& info : candidates) {
    if (info.m_actor && (!best || (info.m_distance < best->m_distance && isWanted(*info.m_actor.get())))) best = &info;
  }
  return best ? best->m_actor.get() : nullptr;
}

/// Only those within the first angle compete or, when there are none, those within the second.
List<TargetInfo> withinAnglesOf(const CSkill& skill, const List<TargetInfo>& candidates) {
  List<TargetInfo> first, second;
  for (const TargetInfo& info : candidates) {
    if (info.m_angle <= VInt(skill.m_firstAngle)) {
      first.insertAt(0, info);
    } else if (info.m_angle <= VInt(skill.m_secondAngle)) {
      second.add(info);
    }
  }
  return first.empty() ? second : first;
}

}  // namespace

SceneActor* ActorBehaviorComponent::GetCurTarget() {
  if (LockStepRoles::IsSteeredByPlayer(*GetOwner())) SharedLogic::check("whom a player aims at");
  if (m_SetAttackTarget) return m_SetAttackTarget.get();
  // While the player steers, an agent knows former targets at best.
  return m_aiAgent && !AutoBattleSys::IsSteeredByHand(*GetOwner()) ? m_aiAgent->GetCurTarget() : RefreshSkillTarget();
}

SceneActor* ActorBehaviorComponent::GetTargetAhead(const CSkill& skill) {
  const SceneActor& owner = *GetOwner();
  if (m_SetAttackTarget || (m_aiAgent && !AutoBattleSys::IsSteeredByHand(owner))) return GetCurTarget();
  CollectTargetInfos(true, VInt3(owner.GetPosition()), VInt3(owner.GetViewForward()));
  return nearestOf(withinAnglesOf(skill, m_tempInfoList), [](const SceneActor&) { return true; });
}

SceneActor* ActorBehaviorComponent::GetSharedTarget() {
  // Sought anew: the frame's cached target is as old as the first question, and only his own client asks for the view.
  return LockStepRoles::IsSteeredByPlayer(*GetOwner()) ? FindNearestEnemy(true) : GetCurTarget();
}

void ActorBehaviorComponent::SetAttackTarget(SceneActor* targetActor) {
  const bool isValid = targetActor && targetActor->StateType != ActorStateType::Dead;
  m_SetAttackTarget = isValid ? targetActor : nullptr;
  if (isValid && m_aiAgent) m_aiAgent->SetTarget(targetActor);
}

bool ActorBehaviorComponent::IsHaveAttackTarget() const { return m_SetAttackTarget && m_SetAttackTarget->IsInSight(); }

Ptr<CCombo> ActorBehaviorComponent::GetCurrentSkill() const {
  const auto* skill = dynamic_cast<const SkillState*>(GetOwner()->ActiveState());
  return skill ? skill->CurrentCombo() : nullptr;
}

// ---- The nearest enemy

SceneActor* ActorBehaviorComponent::RefreshSkillTarget() {
  if (AiWorld::Actors().m_gameFrame > 0) return RefreshTarget(true);
  if (m_refreshSkillTarget) return nullptr;
  return nearestOf(CheckSkillTarget(), [](const SceneActor&) { return true; });
}

SceneActor* ActorBehaviorComponent::RefreshTarget(bool IsSkillCheck) {
  const int frame = LockStep::Frame();
  if (std::exchange(m_lastRefreshTargetFrame, frame) == frame) return m_lastRefreshTarget.get();

  const SceneActor& owner = *GetOwner();
  const bool isOwnHero = !LockStep::IsOn() && owner.m_isHero();
  if (!isOwnHero && hasLockType(m_md, AILockType::Player) && m_md->m_team == 0 && owner.CanExecuteLogic()) {
    m_lastRefreshTarget = ActorBehaviorTools::GetHeroFor(GetOwner());
  } else {
    m_lastRefreshTarget = FindNearestEnemy(IsSkillCheck);
  }
  return m_lastRefreshTarget.get();
}

SceneActor* ActorBehaviorComponent::FindNearestEnemy(bool IsSkillCheck) {
  CollectTargetInfos(IsSkillCheck, GetOwner()->GetLogicPosition(), GetOwner()->GetLogicForward());
  return nearestOf(CheckSkillTarget(),
                   [&](const SceneActor& enemy) { return !GetOwner()->CanExecuteLogic() || enemy.CanExecuteLogic(); });
}

void ActorBehaviorComponent::CollectTargetInfos(bool IsSkillCheck, const VInt3& place, const VInt3& forward) {
  m_tempInfoList.clear();
  const SceneActor& owner = *GetOwner();
  if (!owner.moveComponent) return;
  const bool sparesHero = hasLockType(m_md, AILockType::Monster);
  for (SceneActor* enemy : AiWorld::Actors().GetEnemys(&owner)) {
    if ((IsSkillCheck && !enemy->CanExecuteLogic()) || (sparesHero && enemy->m_isPlayer())) continue;
    if (enemy->attributeComponent && enemy->attributeComponent->m_isInvincible()) continue;
    const VInt3 there = enemy->GetLogicPosition();
    const VInt distance = MathUtil::Get2DDistance(place, there, MathUtil::AxleType::y) - enemy->GetViewRadius();
    if (IsSkillCheck && distance > kSkillTargetRange) continue;
    const VInt angle =
        distance > VInt::Num0_0001 ? VInt(VInt3::Angle(there - place, forward)) : owner.GetLogicEulerAngel().y;
    m_tempInfoList.add({enemy, distance, angle});
  }
}

/// During a skill only those at whom it aims.
List<TargetInfo> ActorBehaviorComponent::CheckSkillTarget() {
  m_refreshSkillTarget = GetOwner()->StateType == ActorStateType::Skill;
  if (!m_refreshSkillTarget) return m_tempInfoList;
  const Ptr<CCombo> combo = GetCurrentSkill();
  if (!combo || !combo->m_skill) return {};
  return withinAnglesOf(*combo->m_skill, m_tempInfoList);
}

// ---- Among those that were hit

SceneActor* ActorBehaviorComponent::GetBeHitTarget() {
  if (m_SetAttackTarget) return m_SetAttackTarget.get();
  if (m_beHitTarget && m_beHitTarget->StateType == ActorStateType::Dead) m_beHitTarget = nullptr;
  return m_beHitTarget.get();
}

void ActorBehaviorComponent::SetBeHitTarget(const List<SceneActor*>* hitList) {
  if (!hitList) {
    m_beHitTarget = nullptr;
    return;
  }
  VInt cosLimit = VInt::negativeOne;
  if (const Ptr<CCombo> combo = GetCurrentSkill(); combo && combo->m_skill) {
    if (combo->m_skill->m_lockTargetType != kLocksByHit) return;
    cosLimit = VInt::CosByDegreeFast(combo->m_skill->m_firstAngle);
  }

  const SceneActor& owner = *GetOwner();
  int bestQuality = -1;
  VInt bestDot = VInt::negativeOne;
  const auto consider = [&](SceneActor* actor) {
    if (!actor || actor->StateType == ActorStateType::Dead) return;
    const int quality = AiWorld::QualityOf(*actor);
    const VInt dot =
        VInt3::Dot((actor->GetLogicPosition() - owner.GetLogicPosition()).normalized(), owner.GetLogicForward());
    if (quality < bestQuality || dot < cosLimit || (quality == bestQuality && dot <= bestDot)) return;
    m_beHitTarget = actor;
    bestQuality = quality;
    bestDot = dot;
  };
  SceneActor* previous = std::exchange(m_beHitTarget, nullptr).get();
  if (hitList->empty()) consider(previous);
  for (SceneActor* actor : *hitList) consider(actor);
}

}  // namespace brelm
