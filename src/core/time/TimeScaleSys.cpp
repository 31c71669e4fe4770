#include "core/time/TimeScaleSys.h"

#include "core/start/GameRoot.h"
#include "engine/scene/Clock.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {

bool TimeScaleSys::SetTimeScale(const TimeScaleEvent& request) {
  const TimeScaleType type = request.m_scaleType;
  if (type < m_scaleType) {
    const bool isUnderPause = m_scaleType == TimeScaleType::Pause && request.m_tsTypeState == TSTypeState::Revert;
    if (isUnderPause) GameRoot::RevertTimeScale(request);
    return isUnderPause;
  }
  switch (request.m_tsTypeState) {
    case TSTypeState::Set:
      m_scaleType = request.m_setScaleType;
      break;
    case TSTypeState::Start:
      if (type == m_scaleType) return false;
      m_scaleType = type;
      break;
    case TSTypeState::Revert:
      if (type != m_scaleType) return false;
      m_scaleType = TimeScaleType::None;
      break;
  }
  if (request.m_scale < VInt::zero) return false;
  Coefficient = request.m_scale;
  Apply();
  return true;
}

void TimeScaleSys::SetBaseTimeScale(VInt scale) {
  if (scale == VInt::zero) return Log::error(" BaseTimeScale Error Set zero ");
  if (scale < VInt::zero) return Log::error(concat("BaseTimeScale cannot be ", scale));
  m_baseTimeScale = scale;
  Apply();
}

void TimeScaleSys::Apply() {
  m_TimeScale = m_baseTimeScale * Coefficient;
  Clock::setTimeScale(m_TimeScale.scalar());
}

VInt TimeScaleSys::PublcTimeScale() {
  const auto& system = InstanceIfExists();
  return system ? system->Coefficient : VInt(Clock::timeScale());
}

void TimeScaleSys::PublicSetTimeScale(const TimeScaleEvent& request) {
  if (const auto& system = InstanceIfExists()) system->SetTimeScale(request);
}

int TimeScaleSys::FrameCount() {
  return LockStepManager::isLockStepServer() ? LockStepNetMsgLogic::GetCurServerFrame() : Clock::frameCount();
}
VInt TimeScaleSys::DeltaTime() {
  return LockStepManager::isLockStepServer() ? LockStepNetMsgLogic::m_fLockStepTime : VInt(Clock::delta());
}

void TimeScaleSys::Init() { Coefficient = VInt::One; }
void TimeScaleSys::Release() { Clock::setTimeScale(1); }

}  // namespace brelm
