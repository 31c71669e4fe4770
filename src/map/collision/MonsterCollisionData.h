#pragma once
#include "map/collision/Grid.h"

namespace brelm_resource {
struct ResGuildCity;
}

namespace brelm {

/// The cells that the standing monsters of guild cities take, around their points. nullptr for one that takes none.
class MonsterCollisionData {
 public:
  using Footprint = Grid<uint8_t>;

  static MonsterCollisionData* Instance() { return &processState<MonsterCollisionData>(); }

  const Footprint* Get(int id) const;
  const Footprint* Get(const Ptr<brelm_resource::ResGuildCity>& cfg) const;
  /// No row describes a footprint so far: there are only those that somebody has put into `m_data`.
  static const Footprint* GetByCfg(const Ptr<brelm_resource::ResGuildCity>&) { return nullptr; }

  OrderedMap<int, Footprint> m_data;
};

}  // namespace brelm
