#include "combat/buffs/CBuffEffect.h"

#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "schema/tables/buffs.h"

namespace brelm {

CBuffEffect::CBuffEffect(const ResBuffEffect& row)
    : m_ID(row.ID),
      m_describe(row.description.str()),
      m_effectKind(row.effectKind),
      m_effectType(row.effectType),
      m_effectChangeType(row.effectChangeType),
      m_effectCondition(row.effectCondition),
      m_effectValue(ElementOrZero(row.effectValue, 0)),
      m_effectRadio(FromThousandths(ElementOrZero(row.effectValue, 0))),
      m_effectValueList(row.effectValue.begin(), row.effectValue.end()),
      m_intervalTime(FromThousandths(row.intervalTime)),
      m_delayTime(FromThousandths(row.delayTime)),
      m_effectStartTime(FromThousandths(row.effectStartTime)),
      m_duration(DurationOf(row)),
      m_effectInterrelateBuffTime(row.interrelatebufftime),
      m_lightTime(FromThousandths(row.lightTime)),
      m_lightColor(row.lightColor.str()),
      m_specialEffectType(row.matEffect),
      m_matLevel(row.matlevel),
      m_customMaterialColor(MaterialColorOf(row)),
      m_customMaterialScale(row.matscale),
      m_customMaterialPower(row.matpower) {}

VInt CBuffEffect::DurationOf(const ResBuffEffect& row) {
  return row.duration == -1 ? VInt::MaxValue : FromThousandths(row.duration);
}

Color CBuffEffect::MaterialColorOf(const ResBuffEffect& row) {
  const auto channel = [](int value) { return static_cast<float>(value) / 255; };
  return {channel(row.matcolorr), channel(row.matcolorg), channel(row.matcolorb), 1};
}

}  // namespace brelm
