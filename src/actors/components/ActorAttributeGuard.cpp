#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorTuning.h"
#include "actors/data/CreatureData.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {

void ActorAttributeComponent::ResetGuardAndStance() {
  SetIsAntiSkill(false);
  m_canEnterAntiSkil = false;
  m_blockRecoverRatio = ActorTuning::Shared().m_initBlockRecoverRatio;
  m_isRecoveringBlock = false;
  m_nCurRecoveryTime = VInt::zero;
  m_needUpdateBlockValue = creatureData && creatureData->m_maxBlockValue() > VInt::zero;
}

VInt ActorAttributeComponent::BlockRatio() const {
  const VInt maximum = creatureData->m_maxBlockValue();
  return maximum > VInt::zero ? VInt::Max(VInt::zero, creatureData->m_blockValue()) / maximum : VInt::zero;
}

float ActorAttributeComponent::GetBlockRage() const { return BlockRatio().scalar(); }

bool ActorAttributeComponent::isCanRecoveryBlock(VInt deltaTime) {
  if (_m_isAntiSkill || m_isInBlockMove) return true;
  if (!m_needUpdateBlockValue) return false;
  if (m_nCurRecoveryTime >= ActorTuning::Shared().m_nRecoveryTime) return true;
  m_nCurRecoveryTime += deltaTime;
  return false;
}

void ActorAttributeComponent::RecoveryBlock(VInt deltaTime) {
  RefreshAntiSkillFx();
  if (!isCanRecoveryBlock(deltaTime)) return;

  const ActorTuning& tuning = ActorTuning::Shared();
  VInt value = creatureData->m_blockValue();
  if (_m_isAntiSkill || m_isInBlockMove) {
    m_nCurRecoveryTime = VInt::zero;
    value -= _m_isAntiSkill ? tuning.m_nAntiBlockValue : tuning.m_nBlockMoveValue;
  } else {
    value += creatureData->m_restoreBlockValue() * deltaTime;
  }
  const VInt maximum = creatureData->m_maxBlockValue();
  value = VInt::Clamp(value, VInt::zero, maximum);
  if (value == VInt::zero) SetIsAntiSkill(false);
  creatureData->SetBlockValue(value);
  RefreshSucBlock(false);
  if (LockStep::IsLogging() && maximum > VInt::zero) {
    LockStep::Log(GetOwner()->m_uniqueID, " RecoveryBlock curValue:", value.ToString());
  }
}

void ActorAttributeComponent::RefreshSucBlock(bool resetRecoverTime) {
  m_needUpdateBlockValue = true;
  if (resetRecoverTime) {
    m_nCurRecoveryTime = VInt::zero;
    m_isBlockSuccess = true;
  }
  const VInt value = VInt::Max(VInt::zero, creatureData->m_blockValue()), ratio = BlockRatio();
  if (value == VInt::zero || m_isRecoveringBlock) m_isRecoveringBlock = ratio < m_blockRecoverRatio;
  if (std::exchange(m_lastUpdateUIBlockValue, value) != value) ReportBlockValue(ratio);
  if (ratio >= VInt::One) m_needUpdateBlockValue = false;
}

void ActorAttributeComponent::ReportBlockValue(VInt ratio) {
  SceneActor* owner = GetOwner();
  const auto show = [&](EEventType bar) { EventSys::AddEventNow(bar, box(ratio.scalar()), box(m_isRecoveringBlock)); };
  if (owner->GetSceneActorType() == ActorType::Player && LockStepRoles::IsHeroHere(owner)) {
    show(EEventType::UI_Msg_UpdateActorBlockValue);
  } else if (CacheLuaVariable::GetMapTypeState(MapKind::PVP1V1) ||
             CacheLuaVariable::GetMapTypeState(MapKind::PVP_PK1V1)) {
    show(EEventType::UI_Msg_UpdateOtherActorBlockValue);
  }
  EventSys::AddEventNow(EEventType::UpdateActorBlock, owner);
}

void ActorAttributeComponent::SetIsAntiSkill(bool isAntiSkill) {
  if (isAntiSkill == _m_isAntiSkill) return;
  if (isAntiSkill) {
    const bool isGuardTooLow =
        creatureData && creatureData->m_blockValue() < ActorTuning::Shared().m_minAntiSkillNeedBlock;
    if (!m_canEnterAntiSkil || isGuardTooLow) return;
  }
  _m_isAntiSkill = isAntiSkill;
  m_canEnterAntiSkil = false;
  if (LockStepRoles::IsHeroHere(GetOwner()))
    EventSys::AddEventNow(EEventType::UI_Msg_OnHeroCastAntiSkill, box(isAntiSkill));
}

void ActorAttributeComponent::RefreshAntiSkillFx() {
  const SharedLogic::ForTheView onlySeen;
  SceneActor* owner = GetOwner();
  if (owner->m_isInView() && !LockStepNetMsgLogic::IsInStartingPhase()) owner->HandleShowSkillFx(_m_isAntiSkill);
}

}  // namespace brelm
