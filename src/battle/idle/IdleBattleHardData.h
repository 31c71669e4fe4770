#pragma once

namespace brelm {

/// What a blow of the idle battle does to a monster: it staggers for so many seconds, or flies.
struct IdleBattleHardData {
  float m_hardTime = 0;
  /// Speeds along the ground and upwards, and how much of the second a second takes. They also serve for a blow that
  /// finds the monster in the air.
  float m_floatHSpeed = 0, m_floatVSpeed = 0, m_floatVSpeedReduce = 0;
  bool m_isHitFloat = false;
};

}  // namespace brelm
