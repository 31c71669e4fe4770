/*
 * Turns a table row into a stagger and lets skill adjustments change an attack's copy of it.
 * CHardData does the conversion from thousandths, CHard takes over its values, and the three
 * public adjust methods differ only in the function they hand to Adjust, plus the type that a
 * replacement brings along.
 */
#include "combat/damage/records/CHard.h"

#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/adjustments/HardAdjustData.h"
#include "core/settings/Constants.h"
#include "math/VInt.h"
#include "schema/tables/damage.h"

namespace brelm {

CHardData::CHardData(const Ptr<ResHardRelatedShape>& row) {
  // Leaves the type at HT_None, which CDamageInfoData::InitHardData counts as no stagger.
  if (!row) return;
  m_hardType = static_cast<HitType>(row->HardType);
  m_hardHRime = FromThousandthsAsFloat(row->HardHTime);
  m_hardHSpeed = FromThousandthsAsFloat(row->HardHSpeed);
  m_hardHFix = FromThousandthsAsFloat(row->HardHFix);
  m_hardHAddSpeedFix = FromThousandthsAsFloat(row->HAddSpeedFix);
  m_hardHorizMax = FromThousandthsAsFloat(row->HardHDistance);
  m_hardVerticalSpeed = FromThousandthsAsFloat(row->HardVSpeed);
  m_hardVerticalFix = FromThousandthsAsFloat(row->HardVFix);
  m_hardHightMax = FromThousandthsAsFloat(row->HardHightMax);
}

CHard::CHard(const CHardData& data)
    : m_hardHRime(data.m_hardHRime),
      m_hardHSpeed(data.m_hardHSpeed),
      m_hardHFix(data.m_hardHFix),
      m_hardHAddSpeedFix(data.m_hardHAddSpeedFix),
      m_hardHorizMax(data.m_hardHorizMax),
      m_hardVerticalSpeed(data.m_hardVerticalSpeed),
      m_hardVerticalFix(data.m_hardVerticalFix),
      m_hardHightMax(data.m_hardHightMax),
      m_origHardType(data.m_hardType) {}

void CHard::AddDamageAdjust(const HardAdjustData& adjust) {
  Adjust(adjust, [](VInt own, VInt given) { return own + given; });
}

void CHard::MultiplyDamageAdjust(const HardAdjustData& adjust) {
  Adjust(adjust, [](VInt own, VInt given) { return own * given; });
}

void CHard::ReplaceDamageAdjust(const HardAdjustData& adjust) {
  Adjust(adjust, [](VInt, VInt given) { return given; });
  // Tested again because the return inside Adjust does not end this method. A type set by
  // OverrideHardType still wins over the new one.
  if (adjust.m_HardType != 0) m_origHardType = static_cast<HitType>(adjust.m_HardType);
}

void CHard::Adjust(const HardAdjustData& adjust, VInt (*combine)(VInt own, VInt given)) {
  // Type 0 switches the whole adjustment off, whatever its figures say. With another type all
  // eight are applied, so a figure of zero is no exception: it adds nothing, but multiplies or
  // replaces to zero.
  if (adjust.m_HardType == 0) return;
  const auto change = [combine](VInt& own, VInt given) { own = combine(own, given * Constants::VALUE_RATIO); };
  change(m_hardHRime, adjust.m_HardHTime);
  change(m_hardHSpeed, adjust.m_HardHSpeed);
  change(m_hardHFix, adjust.m_HardHFix);
  change(m_hardHAddSpeedFix, adjust.m_HAddSpeedFix);
  change(m_hardHorizMax, adjust.m_HardHDistance);
  change(m_hardVerticalSpeed, adjust.m_HardVSpeed);
  change(m_hardVerticalFix, adjust.m_HardVFix);
  change(m_hardHightMax, adjust.m_HardHightMax);
}

}  // namespace brelm
