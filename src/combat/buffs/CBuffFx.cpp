#include "combat/buffs/CBuffFx.h"

#include "combat/buffs/BuffKinds.h"
#include "combat/damage/records/Thousandths.h"
#include "math/VInt.h"
#include "schema/tables/buffs.h"
#include "tables/TableLoader.h"

namespace brelm {

CBuffFx::CBuffFx(const ResBuffFx& row)
    : m_ID(row.ID),
      m_fxName(row.fxName.str()),
      m_target(Target{row.fxTarget}),
      m_startTime(FromThousandths(row.fxStartTime)),
      m_endTime(FromThousandths(row.fxEndTime)),
      m_pos(BuffDisplayPos{row.fxPosition}),
      m_boneName(row.fxBoneName.str()),
      m_fxsign(row.fxsign),
      m_limitShape(row.fxNumLimitShape),
      m_limitRate(row.fxNumLimitRate) {}

VInt CBuffFx::LifeTime() const {
  return m_startTime < VInt::zero && m_endTime < VInt::zero ? VInt::negativeOne : m_endTime - m_startTime;
}

CBuffUIFx::CBuffUIFx(const ResBuffFx& row)
    : m_fxName(row.UIFxName.str()), m_pos(row.UIPosition), m_filter(row.UIFxSourceFilter) {}

BuffFxCacheData::BuffFxCacheData(const ResBuff& row) {
  for (const int id : row.buffFx) {
    const Ptr<ResBuffFx> fx = id != 0 ? TableLoader::Instance()->GetEntry<ResBuffFxList>(id) : nullptr;
    if (fx && !fx->fxName.empty()) m_buffFxList.emplace_back(*fx);
    if (fx && !fx->UIFxName.empty()) m_buffUIFxList.emplace_back(*fx);
  }
}

}  // namespace brelm
