#pragma once
#include "core/systems/TCoreSystem.h"
#include "core/time/TimeScaleEvent.h"

namespace brelm {

/// The only place that sets the engine's time scale: a base scale, which the scripts set, times the coefficient of the
/// effect in force. An effect starts only over weaker ones and ends only while it is still in force.
class TimeScaleSys : public TCoreSystem<TimeScaleSys> {
 public:
  /// Tells whether the request has set the scale. A negative scale changes the kind in force, but not the scale.
  bool SetTimeScale(const TimeScaleEvent& request);
  TimeScaleType ScaleType() const { return m_scaleType; }
  /// Time stands still until the pause ends. Then the effect that it interrupted is in force again, unless that has
  /// ended meanwhile.
  void Pause(bool isPause);

  VInt BaseTimeScale() const { return m_baseTimeScale; }
  /// Zero and less are refused with an error.
  void SetBaseTimeScale(VInt scale);
  /// Base times coefficient, as the engine has it.
  VInt TimeScale() const { return m_TimeScale; }

  /// Of the request in force. Changing it does not touch the engine.
  VInt Coefficient;

  // ---- For who must not bring the system to life: the system's while there is one, else the engine's

  static VInt PublcTimeScale();
  static void PublicSetTimeScale(const TimeScaleEvent& request);

  // ---- Frames as the map counts them: the server's on lockstep maps, else the engine's

  static int FrameCount();
  static VInt DeltaTime();

  void Init() override;
  /// The next start begins at the normal speed.
  void Release() override;

 private:
  /// The scale for the engine: base times coefficient.
  void Apply();

  VInt m_baseTimeScale = VInt::One;
  VInt m_TimeScale = VInt::One;
  TimeScaleType m_scaleType = TimeScaleType::None;
  /// What is in force again when the pause ends.
  VInt m_pausedScale;
  TimeScaleType m_pausedType = TimeScaleType::None;
};

}  // namespace brelm
