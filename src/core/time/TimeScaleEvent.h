#pragma once
#include "math/VInt.h"

namespace brelm {

/// Who wants another time scale. Higher values prevail over lower ones.
enum class TimeScaleType {
  None = 0,
  SkillBullet = 1,
  BossCollapse = 2,
  EliteDeath = 3,
  SceneTrigger = 4,
  EditorInput = 5,
  Victory = 6,
  Pause = 7,
  GameState = 8,
};

/// Start begins an effect, Revert ends it, Set puts scale and kind in force outright.
enum class TSTypeState { Start = 0, Set = 1, Revert = 2 };

/// A request to TimeScaleSys. As it is made it asks for the normal scale.
struct TimeScaleEvent {
  TimeScaleType m_scaleType = TimeScaleType::None;
  /// The kind that is in force after a Set.
  TimeScaleType m_setScaleType = TimeScaleType::None;
  /// Below 0: leaves the scale as it is.
  VInt m_scale = VInt::One;
  TSTypeState m_tsTypeState = TSTypeState::Start;

  static TimeScaleEvent Default() { return {}; }
  void ReSet() { *this = {}; }
};

}  // namespace brelm
