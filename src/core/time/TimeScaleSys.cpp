/*
 * Decides which request governs the speed of the game and hands the result to the engine's clock.
 * SetTimeScale weighs a request against the kind in force, stores its scale in Coefficient, and
 * Apply multiplies that by the base scale. A pause is itself such a request, with the scale and
 * kind before it put aside until it ends.
 */
#include "core/time/TimeScaleSys.h"

#include "core/time/LockStep.h"
#include "engine/scene/Clock.h"

namespace brelm {

bool TimeScaleSys::SetTimeScale(const TimeScaleEvent& request) {
  const TimeScaleType type = request.m_scaleType;
  if (type < m_scaleType) {
    const bool isUnderPause = m_scaleType == TimeScaleType::Pause && request.m_tsTypeState == TSTypeState::Revert;
    // The effect that the pause interrupted ends during it. Its scale is replaced in the saved
    // state, or the end of the pause would bring it back.
    if (isUnderPause && type == m_pausedType) {
      m_pausedType = TimeScaleType::None;
      m_pausedScale = request.m_scale;
    }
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
  // The kind in force has already changed here, so false doesn't mean that nothing happened.
  if (request.m_scale < VInt::zero) return false;
  Coefficient = request.m_scale;
  Apply();
  return true;
}

void TimeScaleSys::Pause(bool isPause) {
  TimeScaleEvent request{.m_scaleType = TimeScaleType::Pause};
  if (isPause) {
    // Has to be saved before SetTimeScale puts zero into Coefficient. The base scale isn't part of
    // it, so a base set during the pause still counts afterwards.
    m_pausedScale = Coefficient;
    m_pausedType = m_scaleType;
    request.m_scale = VInt::zero;
  } else {
    // A Revert would leave None in force; Set can bring back the kind from before the pause.
    request.m_tsTypeState = TSTypeState::Set;
    request.m_scale = std::exchange(m_pausedScale, VInt::One);
    request.m_setScaleType = std::exchange(m_pausedType, TimeScaleType::None);
  }
  SetTimeScale(request);
}

void TimeScaleSys::SetBaseTimeScale(VInt scale) {
  if (scale == VInt::zero) return Log::error(" BaseTimeScale Error Set zero ");
  if (scale < VInt::zero) return Log::error(concat("BaseTimeScale cannot be ", scale));
  m_baseTimeScale = scale;
  Apply();
}

void TimeScaleSys::Apply() {
  // A base of 2 and a Coefficient of 0.5 give 1; during a pause the product is 0 whatever the
  // base.
  m_TimeScale = m_baseTimeScale * Coefficient;
  Clock::setTimeScale(m_TimeScale.scalar());
}

VInt TimeScaleSys::PublcTimeScale() {
  const auto& system = InstanceIfExists();
  // The system's answer leaves out the base scale, while the engine's is the scale it really runs
  // at.
  return system ? system->Coefficient : VInt(Clock::timeScale());
}

void TimeScaleSys::PublicSetTimeScale(const TimeScaleEvent& request) {
  if (const auto& system = InstanceIfExists()) system->SetTimeScale(request);
}

int TimeScaleSys::FrameCount() { return LockStep::Frame(); }
// On a lockstep map the step is fixed and doesn't depend on the rendered frame.
VInt TimeScaleSys::DeltaTime() { return LockStep::IsOn() ? LockStep::FRAME_TIME : VInt(Clock::delta()); }

// The engine hears of this only with the next Apply.
void TimeScaleSys::Init() { Coefficient = VInt::One; }
void TimeScaleSys::Release() { Clock::setTimeScale(1); }

}  // namespace brelm
