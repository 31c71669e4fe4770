/*
 * Aims and moves an actor while one of its skills plays. At the lock step it either turns the
 * actor at once or stores a target, depending on the skill's lock type. After that, each update
 * gives the hero one way to move: turning only in a mounted skill, walking while it has speed, or
 * turning on the spot by the stick or towards the stored target. The stick comes before the
 * target, and zero stands for both a centered stick and an actor without a controller. Actors
 * other than the hero skip the update.
 */
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/components/movement/ActorRotationComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/animation/AnimationContext.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/compete/AutoBattleSys.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillStatePlay.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "engine/base/SharedLogic.h"
#include "lua/CacheLuaVariable.h"
#include "schema/enums/ConstString.h"
#include "schema/enums/SkillLockType.h"
#include "schema/tables/mounts.h"

namespace brelm {

// How the hero aims and walks during a SkillStatePlay.

namespace {

/// Degrees within which the hero does not bother to turn to its target.
constexpr int kLockRotationLimit = 2171006;

// The actor needs a move component with a rotation component; neither is checked here.
ActorRotationComponent& turnOf(SceneActor* actor) { return *actor->moveComponent->RotationComponent; }

VInt3 stickOf(SceneActor* actor) {
  return actor->m_ActorController ? actor->m_ActorController->m_MoveDir : VInt3::zero;
}

}  // namespace

Rotation SkillStatePlay::GetAttackRotation(SceneActor* own, SceneActor* target) {
  if (!own) return Rotation::identity;
  // A missing target becomes a zero offset, so it shares the fallback for two actors on one spot:
  // the own rotation stays.
  const VInt3 way = target ? target->GetLogicPosition() - own->GetLogicPosition() : VInt3::zero;
  return way == VInt3::zero ? own->GetRotation() : Rotation::look(way.vec3());
}

Vector3 SkillStatePlay::SteeredForward() const {
  const VInt3 stick = stickOf(m_sceneActor);
  return (stick == VInt3::zero ? m_sceneActor->GetLogicForward() : stick).vec3();
}

// Direction types turn the actor here and leave the stored target as it was; the other types store
// a target and do not turn. Dodges stay out, because DodgeSkillPlay sets its own facing from the
// stick.
void SkillStatePlay::HandleLockTarget() {
  const SharedLogic::ForTheView onlyHere;
  if (!m_sceneActor->viewComponent || !m_sceneActor->m_ActorController || m_combo->m_triggerKey == SkillKey::Dodge)
    return;
  const Ptr<ActorBehaviorComponent>& behavior = m_sceneActor->behaviorComponent;
  // An attack target that the behavior already holds outweighs the lock type of the skill; Near
  // then makes GetLockTarget return that current target.
  const auto type = behavior && behavior->IsHaveAttackTarget() ? SkillLockType::Near
                                                               : static_cast<SkillLockType>(skill().m_lockTargetType);
  if (type != SkillLockType::CurrentDir && type != SkillLockType::InputDir) {
    // This may store null, and HandleRotateDuringSkill then turns only by the stick.
    m_lockTarget = GetLockTarget(type);
    return;
  }
  const Vector3 forward = type == SkillLockType::InputDir ? SteeredForward() : m_sceneActor->GetLogicForward().vec3();
  turnOf(m_sceneActor).SetEulerAngle(Rotation::look(forward).eulerAngles());
  // The model stands upright.
  ActorDisplayComponent& view = *m_sceneActor->viewComponent;
  view.SetLocalEulerAngles({0, view.GetLocalEulerAngles().y, 0});
  if (type == SkillLockType::InputDir && skill().m_animName == ConstString::ANIMATION_NAME_roll)
    EventSys::AddEventNow(EEventType::ResetMainCamera, box(false));
}

SceneActor* SkillStatePlay::GetLockTarget(SkillLockType type) {
  if (type == SkillLockType::SP_Target) {
    const List<int64_t> ids =
        holds<List<int64_t>>(skill().m_data) ? unbox<List<int64_t>>(skill().m_data) : List<int64_t>();
    // Only the first id counts, and an actor of another kind gives null through the cast.
    return ids.empty() ? nullptr : dynamic_cast<SceneActor*>(GameActorMgr::Instance()->GetActorByID(ids[0]));
  }
  const Ptr<ActorBehaviorComponent>& behavior = m_sceneActor->behaviorComponent;
  if (behavior && type == SkillLockType::Near) return behavior->GetCurTarget();
  if (!behavior || type != SkillLockType::LockBeHit) return nullptr;
  fightLogic().RefreshHitLockTarget();
  return behavior->GetBeHitTarget();
}

void SkillStatePlay::UpdateSkill(VInt deltaTime) {
  // By his player's hand; the other clients follow his reports.
  const SharedLogic::ForTheView onlyHere;
  if (!m_sceneActor->m_isHero()) return;
  const VInt time = fightLogic().SkillRunTime;
  const bool mayTurn = skill().CanRoateDuringSkill(time);
  ActorAttributeComponent& attributes = *m_sceneActor->attributeComponent;
  if (attributes.m_isInHorseSkill) {
    // Whether the stick turned the actor does not matter here, as a mounted skill never falls back
    // to turning towards the target.
    if (mayTurn) HandleRotateDuringSkillWithoutTarget(deltaTime);
    return;
  }

  const VInt3 stick = stickOf(m_sceneActor);
  // The gait is settled before the speed is read below, since it may start or stop the run in this
  // very tick.
  if (m_sceneActor->viewComponent->m_isOnMount()) UpdateMountGait(stick != VInt3::zero);
  if (attributes.m_moveData.CurrentMoveSpeed() > VInt::zero) {
    // Walk also sets the facing, so the turning branches below are for a hero without speed.
    Walk(stick, deltaTime);
  } else if (mayTurn) {
    HandleRotateDuringSkill(deltaTime);
  } else if (stick != VInt3::zero && time > skill().m_hardTime.z && time < skill().m_inputTime.y) {
    // Even a skill that forbids turning lets the stick snap the hero round between the end of its
    // hard time and the end of its input time, both excluded. With 0.4 and 0.9, a tick at 0.5
    // turns and one at 0.4 does not.
    turnOf(m_sceneActor).SetRotation(Rotation::look(stick.vec3()));
  }
}

void SkillStatePlay::UpdateMountGait(bool isSteered) {
  ActorMoveComponentData& move = m_sceneActor->attributeComponent->m_moveData;
  AnimationContext& mount = *m_sceneActor->viewComponent->m_animationComponent->m_mountAnimationContext;
  // Acts only on a change, so the animation is not restarted in each tick: a steered mount with
  // type None becomes Run, and the next tick returns here.
  if (isSteered == (move.m_moveType() != EMoveType::None)) return;
  if (isSteered) {
    turnOf(m_sceneActor).DisableLerpRotation();
    move.SetMoveType(EMoveType::Run, false);
    mount.PlayAnimator(ConstString::ANIMATION_NAME_run_in, move.m_aniSpeed().scalar());
  } else {
    move.SetMoveType(EMoveType::None, false);
    mount.PlayAnimator(move.TransitToStop() ? ConstString::ANIMATION_NAME_idle_in : ConstString::ANIMATION_NAME_idle);
  }
}

// The hero moves along its facing and not along the stick, so during a smooth turn its path is a
// curve. With the stick let go it rolls on straight ahead for as long as TransitToStop allows.
void SkillStatePlay::Walk(const VInt3& moveDir, VInt deltaTime) {
  ActorMoveComponentData& move = m_sceneActor->attributeComponent->m_moveData;
  ActorRotationComponent& turn = turnOf(m_sceneActor);
  if (moveDir == VInt3::zero) {
    if (!move.TransitToStop()) return;
  } else if ((m_sceneActor->viewComponent->m_isOnMount() && move.m_moveType() == EMoveType::FullSpeedRun) ||
             AutoBattleSys::Instance()->IsAutoState) {
    const Ptr<ResHorse> horse =
        m_sceneActor->mountComponent ? m_sceneActor->mountComponent->GetHorse() : Ptr<ResHorse>();
    // Without a horse the turn speed is 180.
    turn.LerpRotation(Rotation::look(moveDir.vec3()), horse ? static_cast<float>(horse->turnSpeed) : 180);
  } else {
    // A smooth turn still under way is switched off first, or it could pull the hero away from the
    // direction set next.
    turn.DisableLerpRotation();
    turn.SetRotation(Rotation::look(moveDir.vec3()));
  }
  // A speed of 6 over a tick of 0.05 gives a step of 0.3.
  m_sceneActor->moveComponent->AddDeltaPosition(m_sceneActor->GetLogicForward().vec3() *
                                                (move.CurrentMoveSpeed().scalar() * deltaTime.scalar()));
}

// Returns whether the stick took charge of the turn. False, for a centered stick or while the
// setting keeps the hero on an attack target, lets HandleRotateDuringSkill turn to the target
// instead.
bool SkillStatePlay::HandleRotateDuringSkillWithoutTarget(VInt deltaTime) {
  const Ptr<ActorBehaviorComponent>& behavior = m_sceneActor->behaviorComponent;
  const VInt3 stick = stickOf(m_sceneActor);
  if (stick == VInt3::zero ||
      (CacheLuaVariable::Shared().m_lockAttackTarget && behavior && behavior->IsHaveAttackTarget()))
    return false;
  ActorRotationComponent& turn = turnOf(m_sceneActor);
  // The turn per tick is limited: a rotate speed of 360 and a tick of 0.05 allow at most 18
  // degrees.
  turn.SetRotation(Rotation::rotateTowards(turn.GetRotation(), Rotation::look(stick.vec3()),
                                           deltaTime.scalar() * static_cast<float>(skill().m_rotateSpeed)));
  return true;
}

void SkillStatePlay::HandleRotateDuringSkill(VInt deltaTime) {
  if (HandleRotateDuringSkillWithoutTarget(deltaTime) || !m_lockTarget) return;
  // Cards that are not in the battle are parked far away.
  constexpr int64_t kFarthest = VInt::Num1000.L() * VInt::Num1000.L();
  VInt3 way = m_lockTarget->GetLogicPosition() - m_sceneActor->GetLogicPosition();
  // The distance is tested first, because Normalize overwrites the vector. A length of 0 means
  // both stand on one spot, which gives no direction.
  if (way.sqrMagnitudeL() > kFarthest || way.Normalize() == 0) return;
  // Coming from outside a skill, the hero faces the target at once instead of step by step.
  if (m_start.isFirstEnterSkill) return turnOf(m_sceneActor).SetForword(way.vec3());

  const VInt3 forward = m_sceneActor->GetLogicForward();
  const int angle = VInt3::Angle(forward, way);
  if (angle <= ConstantsData::GetIntValue(kLockRotationLimit)) return;
  // The minimum keeps the turn from overshooting: with 10 degrees left and 20 allowed, it turns by
  // 10.
  const VInt step = VInt::Min(angle, deltaTime * skill().m_rotateSpeed);
  // Facing +z with the target at -x gives 1 * -1 - 0 = -1, so the step becomes negative. A target
  // exactly behind gives 0 and is reached by a positive step.
  const bool isToTheLeft = forward.z * way.x - forward.x * way.z < VInt::zero;
  turnOf(m_sceneActor).SetForword(forward.RotateY((isToTheLeft ? -step : step).scalari()).vec3());
}

}  // namespace brelm
