/*
 * Builds shakes from table rows or from a time and a strength, and readies them for another run.
 */
#include "view/camera/skills/ShakeCamera.h"

#include "schema/tables/skill_display.h"

namespace brelm {

ShakeCameraData::ShakeCameraData(const ResShakeCamera& row)
    : EffectWindow(row.StartTime, row.EndTime),
      m_Strength(Thousandths(row.Strength)),
      m_StartAngle(row.StartAngle),
      m_frontStrength(Thousandths(row.FrontStrength)),
      m_rollAngle(Thousandths(row.RollCameraAngle)),
      m_Duraction(Thousandths(row.Duraction)),
      m_strengthDesc(Thousandths(row.StrengthDesc)),
      m_strengthOffset(Thousandths(row.StrengthOffset)),
      m_timeOnHit(Milliseconds(row.TimeOnHit)),
      m_AngleRange(row.AngleRange),
      m_Random(Thousandths(row.Random)) {}

ShakeCamera::ShakeCamera(float time, float strength) {
  // Both are set because Reset rebuilds m_time from timeX and timeY; with m_time alone the length
  // would be lost at the first Reset.
  m_time.y = timeY = VInt(time);
  m_Strength = strength;
  m_Duraction = 0.07f;
}

void ShakeCamera::Reset() {
  BaseEffectInfo::Reset();
  m_nextShakeFrame = m_leftShakeCnt = 0;
  m_time = {timeX, timeY};
}

}  // namespace brelm
