/*
 * Compares two exported shapes member by member; offsets and turn count even where their flags are
 * off, and null equals nothing.
 */
#include "map/collision/ColliderExportInfo.h"

namespace brelm {

bool ColliderExportInfo::Equals(const Ptr<ColliderExportInfo>& other) const {
  const auto compared = [](const ColliderExportInfo& info) {
    return std::tie(info.m_colliderType, info.m_param0, info.m_param1, info.m_haveOffset, info.m_offsetX,
                    info.m_offsetZ, info.m_haveRotateY, info.m_rotateY, info.m_isTrigger);
  };
  return other && compared(*this) == compared(*other);
}

}  // namespace brelm
