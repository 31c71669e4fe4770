#include "combat/buffs/BuffAddData.h"

#include "core/settings/Constants.h"
#include "schema/tables/shared_records.h"

namespace brelm {

List<BuffAddData> BuffAddData::FromRows(const List<Ptr<ResBuffAdd>>& rows) {
  List<BuffAddData> entries;
  for (const Ptr<ResBuffAdd>& row : rows) {
    if (row->id == 0) continue;
    entries.emplace_back(row->id, static_cast<float>(row->Probability),
                         static_cast<float>(row->During) * Constants::TIME_RATIO,
                         static_cast<float>(row->Time) * Constants::TIME_RATIO, 0, row->BindSkill == 1);
  }
  return entries;
}

}  // namespace brelm
