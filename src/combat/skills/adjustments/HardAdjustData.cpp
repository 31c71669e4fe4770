/*
 * Reads one shape of stagger from its table row and folds further stacks into it. All three
 * methods walk the same list of values, so they always treat the same set. The type is set by Init
 * alone and does not change with stacks.
 */
#include "combat/skills/adjustments/HardAdjustData.h"

#include "combat/skills/adjustments/AdjustRules.h"
#include "schema/tables/damage.h"
#include "schema/tables/shared_records.h"

namespace brelm {

namespace {

// A value missing here would be neither read nor stacked and would stay 0.
constexpr std::pair<VInt HardAdjustData::*, int32_t ResHardRelatedShape::*> kHardValues[] = {
    {&HardAdjustData::m_HardHTime, &ResHardRelatedShape::HardHTime},
    {&HardAdjustData::m_HardHSpeed, &ResHardRelatedShape::HardHSpeed},
    {&HardAdjustData::m_HardHFix, &ResHardRelatedShape::HardHFix},
    {&HardAdjustData::m_HAddSpeedFix, &ResHardRelatedShape::HAddSpeedFix},
    {&HardAdjustData::m_HardHDistance, &ResHardRelatedShape::HardHDistance},
    {&HardAdjustData::m_HardVSpeed, &ResHardRelatedShape::HardVSpeed},
    {&HardAdjustData::m_HardVFix, &ResHardRelatedShape::HardVFix},
    {&HardAdjustData::m_HardHightMax, &ResHardRelatedShape::HardHightMax}};

}  // namespace

void HardAdjustData::Init(const Ptr<ResHardRelatedShape>& shape) {
  m_HardType = shape ? shape->HardType : 0;
  // Every value is overwritten, so nothing remains from an earlier Init.
  for (const auto& [value, column] : kHardValues) this->*value = shape ? (*shape).*column : 0;
}

void HardAdjustData::GroupAddAdjust(const HardAdjustData& stack, int cnt) {
  for (const auto& [value, column] : kHardValues) this->*value += stack.*value * cnt;
}

void HardAdjustData::GroupMultiplyAdjust(const HardAdjustData& stack, int cnt) {
  // 1200 with two more stacks gives 1200 * 1.2 * 1.2 = 1728. A value of 0 first takes the factor
  // itself and so ends at 1440.
  for (const auto& [value, column] : kHardValues) MultiplyByStacks(this->*value, stack.*value, cnt);
}

}  // namespace brelm
