#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

struct ReqMap;

/// Where actors can stand on the current map.
class MapCollision : public TSingleton<MapCollision> {
 public:
  void Load(const Ptr<ReqMap>& map);
};

}  // namespace brelm
