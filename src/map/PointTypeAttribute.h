#pragma once
#include "core/text/EnumHelp.h"
#include "schema/enums/PointType.h"

namespace brelm {

/// Names the scene component that takes the map points of a kind.
struct PointTypeAttribute {
  std::string m_typeStr;
};
template <>
const OrderedMap<PointType, PointTypeAttribute>& attributesOf<PointType, PointTypeAttribute>();

}  // namespace brelm
