#pragma once
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResShakeCamera;
}  // namespace brelm_resource

namespace brelm {

/// A shake: the camera swings out, back to the other side, and on, each swing weaker than the last. It can move across
/// the view, along it, and roll about it, all at once.
struct ShakeCameraData : EffectWindow {
  ShakeCameraData() = default;
  explicit ShakeCameraData(const ResShakeCamera& row);

  /// Across the view: units, in the direction of so many degrees from upwards to the right.
  float m_Strength = 0;
  int m_StartAngle = 0;
  /// Along the view in units, and about it in degrees.
  float m_frontStrength = 0, m_rollAngle = 0;
  /// Seconds from one side to the other, and what is left of the strength each time.
  float m_Duraction = 0, m_strengthDesc = 0;
  /// A factor on the swings to the side of its sign; 0 is none.
  float m_strengthOffset = 0;
  /// Above 0 it shakes for so long at each hit, in place of once for its window.
  VInt m_timeOnHit;
  int m_AngleRange = 0;
  float m_Random = 0;
};

/// What the event `ShakeCamera` carries. Starting the same one again renews it; different ones add up.
class ShakeCamera : public EffectEntry<ShakeCamera, ShakeCameraData> {
 public:
  using EffectEntry::EffectEntry;
  /// One jolt up and down.
  ShakeCamera(float time, float strength);
  void Reset() override;

  /// For shakes on hits: the first rendered frame whose hits count, and how many more may come.
  int m_nextShakeFrame = 0, m_leftShakeCnt = 0;
};

}  // namespace brelm
