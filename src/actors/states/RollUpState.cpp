#include "actors/states/RollUpState.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorController.h"
#include "actors/components/ActorTuning.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/StateEvents.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "core/time/ActorClock.h"

namespace brelm {
namespace {

constexpr VInt kRollBuffChance = VInt(1000);

VInt rollSpeedAfter(VInt time) {
  const ActorTuning::Roll& roll = ActorTuning::Shared().roll;
  return time <= roll.m_rollDuration ? roll.m_rollMoveSpeed : roll.m_rollLoopMoveSpeed;
}

}  // namespace

void RollUpState::Arc::FlyTo(VInt beginHeight, VInt time) {
  const ActorTuning::Roll& roll = ActorTuning::Shared().roll;
  upSpeed = roll.m_upMoveSpeed - roll.m_gravity * time;
  // Higher than a real throw, by half of speed times time; the tables are tuned to that.
  height = beginHeight + roll.m_upMoveSpeed * time + ((upSpeed * time) >> 1);
}

VInt RollUpState::GetCurrentHorizontalSpeed() const { return rollSpeedAfter(ActorClock::Now() - m_rollBeginTime); }

VInt RollUpState::GetViewCurrentHorizontalSpeed() const { return rollSpeedAfter(m_viewPassTime); }

void RollUpState::Create() {
  StateEnterTransit(ActorStateType::All & ~ActorStateType::Damage, &Never);
  StateLeaveTransit(ActorStateType::All & ~ActorStateType::Damage, &Never);
}

void RollUpState::EnterState(BaseState*, const IStateEvent& evt) {
  SceneActor* owner = m_Owner();
  const ActorTuning::Roll& roll = ActorTuning::Shared().roll;
  m_moveDir = dynamic_cast<const RollUpEvent&>(evt).m_moveDir;
  if (m_moveDir == VInt3::zero) m_moveDir = -owner->GetLogicForward();
  owner->moveComponent->RotationComponent->SetRotation(Rotation::look((-m_moveDir).vec3()));
  owner->moveComponent->RotationComponent->SetLockStepForward(-m_moveDir);

  m_rollBeginTime = ActorClock::Now();
  m_viewPassTime = VInt::zero;
  m_beginHeight = owner->m_ActorController->m_HeightLogic;
  m_logic = m_view = {.height = m_beginHeight, .upSpeed = roll.m_upMoveSpeed};

  if (roll.m_addBuffID != 0)
    owner->HandleAddTargetBuff({.m_targetActor = owner,
                                .m_buffId = roll.m_addBuffID,
                                .m_effectRate = kRollBuffChance,
                                .m_duration = roll.m_addBuffDuration});
  if (OwnerAnimation()) OwnerAnimation()->PlayRollUpStart();
  CountInReport(FightInfoKey::MilitaryGetupCount, FightInfoKey::MilitaryGetupCDMin);
}

void RollUpState::UpdateLogic(VInt deltaTime) {
  const VInt now = ActorClock::Now();
  if (m_logic.IsDown()) {
    if (!std::exchange(m_logic.hasLanded, true)) m_rollEndTime = now + ActorTuning::Shared().roll.m_rollEndDuration;
    return;
  }
  m_Owner()->moveComponent->AddDeltaLogicPosition(m_moveDir * GetCurrentHorizontalSpeed() * deltaTime);
  m_logic.FlyTo(m_beginHeight, now - m_rollBeginTime);
  m_Owner()->m_ActorController->m_HeightLogic = VInt::Max(VInt::zero, m_logic.height);
}

void RollUpState::Update(float deltaTime) {
  if (!m_view.IsDown()) {
    m_Owner()->moveComponent->AddDeltaPosition((m_moveDir * GetViewCurrentHorizontalSpeed()).vec3() * deltaTime);
    m_view.FlyTo(m_beginHeight, m_viewPassTime);
    m_Owner()->m_ActorController->SetHeight(VInt::Max(VInt::zero, m_view.height));
  } else if (!std::exchange(m_view.hasLanded, true) && OwnerAnimation()) {
    OwnerAnimation()->PlayRollUpEnd();
  }
  m_viewPassTime += VInt(deltaTime);
}

bool RollUpState::IsStateEnded(VInt) { return m_isStateEnd = m_logic.hasLanded && ActorClock::Now() >= m_rollEndTime; }

void RollUpState::LeaveState(BaseState* nextState) {
  // A hit throws him on from where he is.
  const bool staysInTheAir = nextState && nextState->GetStateType() == ActorStateType::Damage;
  if (const auto& controller = m_Owner()->m_ActorController; controller && !staysInTheAir) controller->ResetHeight();
}

}  // namespace brelm
