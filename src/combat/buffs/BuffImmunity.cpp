#include "combat/buffs/BuffImmunity.h"

#include <algorithm>

#include "schema/tables/buffs.h"

namespace brelm {

void BuffImmunity::RemoveImmune(Counts& counts, int key) {
  if (counts.valueOr(key, 0) > 0) --counts[key];
}

bool BuffImmunity::CheckImmune(const ResBuff& row) const {
  return m_immuneBuffIdList.valueOr(row.ID, 0) > 0 || m_immuneBuffKindList.valueOr(row.buffkind, 0) > 0 ||
         std::ranges::any_of(row.bufftype, [this](int type) { return m_immuneBuffTypeList.valueOr(type, 0) > 0; });
}

}  // namespace brelm
