#pragma once
#include <optional>

#include "math/VInt.h"

namespace brelm {

class SceneActor;

// What buff effects leave in the attribute component of their carrier, for others to act on.

/// Whoever hits the carrier gets this buff, with this chance.
struct BuffAddBuffValue {
  VInt m_ratio;
  int m_buffID = 0;

  friend bool operator==(const BuffAddBuffValue&, const BuffAddBuffValue&) = default;
};

/// Buffs of a kind, type or id that the carrier gets last longer: by seconds, or by a share of their time.
struct BuffAddTimeValue {
  int m_type = 0;
  bool m_isPercent = false;
  VInt m_time;
};

/// The carrier takes more damage from buffs.
class BuffDamageAdd : public Object {
 public:
  bool isPercent = false;
  /// 0 for any buff, else a type or an id.
  int damageType = 0;
  VInt damageValue;
  /// Set: only from this source, also after it has gone.
  std::optional<LifePtr<SceneActor>> sourceActor;
};

}  // namespace brelm
