#include "map/PointTypeAttribute.h"

namespace brelm {

template <>
const OrderedMap<PointType, PointTypeAttribute>& attributesOf<PointType, PointTypeAttribute>() {
  struct Table : OrderedMap<PointType, PointTypeAttribute> {
    Table()
        : OrderedMap{{PointType::PT_Climb, {"SceneClimbComponent"}}, {PointType::PT_Jump, {"SceneJumpComponent"}}} {}
  };
  return processState<Table>();
}

}  // namespace brelm
