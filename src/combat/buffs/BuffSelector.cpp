#include "combat/buffs/BuffSelector.h"

#include "combat/buffs/Buff.h"

namespace brelm {

bool BuffSelector::Matches(const Buff& buff) const {
  if (by == By::Kind) return buff.m_buffKind() == number;
  return by == By::Type ? buff.m_buffTypeList().contains(number) : buff.m_id == number;
}

}  // namespace brelm
