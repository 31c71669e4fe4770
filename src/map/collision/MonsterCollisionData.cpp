/*
 * Looks for a footprint in `m_data` by id and turns to GetByCfg only on a miss, so what was put
 * there wins over the configuration row.
 */
#include "map/collision/MonsterCollisionData.h"

#include "schema/tables/maps.h"
#include "tables/TableLoader.h"

namespace brelm {

const MonsterCollisionData::Footprint* MonsterCollisionData::Get(int id) const {
  const Footprint* known = m_data.get(id);
  return known ? known : GetByCfg(TableLoader::Instance()->GetEntry<ResGuildCityList>(id));
}

const MonsterCollisionData::Footprint* MonsterCollisionData::Get(const Ptr<ResGuildCity>& cfg) const {
  const Footprint* known = m_data.get(cfg->ID);
  return known ? known : GetByCfg(cfg);
}

}  // namespace brelm
