#include "combat/buffs/BuffImmunity.h"

#include <algorithm>

#include "schema/tables/buffs.h"

namespace brelm {

void BuffImmunity::RemoveImmune(const BuffSelector& buffs) {
  if (IsImmune(buffs.by, buffs.number)) --Immune(buffs.by)[buffs.number];
}

bool BuffImmunity::CheckImmune(const ResBuff& row) const {
  using enum BuffSelector::By;
  return IsImmune(Id, row.ID) || IsImmune(Kind, row.buffkind) ||
         std::ranges::any_of(row.bufftype, [this](int type) { return IsImmune(Type, type); });
}

}  // namespace brelm
