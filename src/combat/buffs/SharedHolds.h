#pragma once
#include <array>
#include <optional>

#include "math/VInt.h"

namespace brelm {

/// What several effects on one actor may change at the same time.
enum class HeldValue {
  Size,
  DamageUpperLimit,
  DamageFloorLimit,
  Chaos,
  Wild,
  ArmourBreak,
  NearDeath,
  SuperWeapon,
  Count
};

/// The first effect to take hold of such a value notes what it was, and the last one to let go brings that back.
class SharedHolds {
 public:
  /// Tells whether nobody held it: only then `present` is noted.
  bool Take(HeldValue value, VInt present) {
    Hold& hold = m_holds[static_cast<size_t>(value)];
    if (hold.holders == 0) hold.original = present;
    return ++hold.holders == 1;
  }
  /// What to restore, once nobody holds it.
  std::optional<VInt> LetGo(HeldValue value) {
    Hold& hold = m_holds[static_cast<size_t>(value)];
    if (hold.holders == 0 || --hold.holders > 0) return std::nullopt;
    return hold.original;
  }

 private:
  struct Hold {
    int holders = 0;
    VInt original;
  };
  std::array<Hold, static_cast<size_t>(HeldValue::Count)> m_holds;
};

}  // namespace brelm
