#include "map/MapDatas.h"

namespace brelm {

VInt MapDatas::GetMapHeight(const VInt3&) {
  pending("MapDatas::GetMapHeight");
  return {};
}

}  // namespace brelm
