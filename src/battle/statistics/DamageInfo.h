#pragma once
#include "Ground.h"

namespace brelm {

enum class DamageType { None = 0, Monster = 1, Buff = 2 };

/// Damage that the hero has taken; comes with `DamageStatistics`.
struct DamageInfo : Object {
  DamageType damageType = DamageType::None;
  /// Of the monster or the buff.
  int ID = 0;
  int DamageValue = 0;
};

}  // namespace brelm
