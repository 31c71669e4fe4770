#pragma once
#include "math/VInt.h"

namespace brelm {

class SceneActor;

// What buffs leave with their carrier's attributes.

/// More damage from buffs.
struct BuffDamageAdd : Object {
  bool isPercent = false;
  /// 0 any buff, up to 999 a type of buffs, above that a buff's id.
  int damageType = 0;
  VInt damageValue;
  /// Only from this one's buffs, if there is one.
  LifePtr<SceneActor> sourceActor;
};

/// Whoever hits the carrier gets the buff, with that chance.
struct BuffAddBuffValue {
  VInt m_ratio;
  int m_buffID = 0;

  friend bool operator==(const BuffAddBuffValue&, const BuffAddBuffValue&) = default;
};

/// Later buffs of a kind, a type or an id last longer.
struct BuffAddTimeValue {
  int m_type = 0;
  bool m_isPercent = false;
  VInt m_time;
};

}  // namespace brelm
