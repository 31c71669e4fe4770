#pragma once
#include "Ground.h"

namespace brelm {

enum class DamageType { None = 0, Monster = 1, Buff = 2 };

/// What the event `DamageStatistics` tells: which monster or buff has cost the hero how much.
class DamageInfo : public Object {
 public:
  DamageInfo() = default;
  DamageInfo(DamageType type, int id, int value) : damageType(type), ID(id), DamageValue(value) {}

  DamageType damageType = DamageType::None;
  int ID = 0, DamageValue = 0;
};

}  // namespace brelm
