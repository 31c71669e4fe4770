/*
 * Keeps the attribute grid of a fighter consistent. Writes to `Original`, `BuffEffect` or
 * `BuffScale` pass through `SetValue`, which works out `Total` again, while health and shield go
 * straight into `Total` and then tell their listeners. The slowed flag enters only when the total
 * of `MoveSpeed` is worked out, and the limits on bonus speed only when it is read.
 */
#include "actors/data/CreatureData.h"

#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"

namespace brelm {
namespace {

/// The limits of a bonus to speed, given in thousandths.
struct SpeedRange {
  SpeedRange(int maxConstant, int minConstant) : max(Read(maxConstant)), min(Read(minConstant)) {}
  static VInt Read(int constant) { return ConstantsData::GetThousandthsVInt(constant); }
  /// Where the two contradict each other the upper one is tried first.
  VInt Limit(VInt value) const { return value > max ? max : VInt::Max(value, min); }

  VInt max, min;
};

struct SpeedLimits {
  static constexpr int kMaxSpeedAdd = 2000005, kMinSpeedAdd = 2000006;
  static constexpr int kMaxAnimSpeedAdd = 2000027, kMinAnimSpeedAdd = 2000028;

  SpeedRange move{kMaxSpeedAdd, kMinSpeedAdd}, animation{kMaxAnimSpeedAdd, kMinAnimSpeedAdd};
};

}  // namespace

CreatureAttributeType GetAttributeSpecialType(CreatureAttributeType attributeType) {
  using enum CreatureAttributeType;
  // The pair of wind and flame is odd, but rows of buffs count on it.
  static constexpr std::pair<CreatureAttributeType, CreatureAttributeType> kPartners[] = {
      {MaxHP, CurrentHP},
      {MaxBlockValue, BlockValue},
      {PaBodyValue, CurrentPaBodyValue},
      {FeatureResMax, FeatureResCurrent},
      {WindDmg, FlameDmg},
      {MaxPeerless, CurrentPeerless},
  };
  for (const auto& [maximum, current] : kPartners) {
    if (maximum == attributeType) return current;
  }
  return attributeType;
}

void CreatureData::InitCreateData() {
  m_attributeMap.fill(VInt::zero);
  m_isSlowed = false;
  // With a scale of 0 the formula would hold every total at 0. The totals need no refresh here,
  // since the sums are still 0.
  for (int row = 0; row < kAttributeCount; ++row) SetValueOnly(static_cast<Type>(row), ValueType::BuffScale, VInt::One);
}

void CreatureData::SetValue(Type type, ValueType valueType, VInt value) {
  SetValueOnly(type, valueType, value);
  // Working out `Total` after writing it would at once replace the written value.
  if (valueType != ValueType::Total) RefreshTotal(type);
}

void CreatureData::AddAttrValue(Type type, ValueType valueType, VInt value) {
  SetValue(type, valueType, GetAttributeValue(type, valueType) + value);
}

void CreatureData::MinusAttrValue(Type type, ValueType valueType, VInt value) {
  SetValue(type, valueType, GetAttributeValue(type, valueType) - value);
}

// With 100 in `Original`, 20 in `BuffEffect` and a scale of 1.5 the total is 180. A slowed
// `MoveSpeed` of 10 comes out as 10 - 7 = 3.
void CreatureData::RefreshTotal(Type type) {
  constexpr VInt kLossOfSlowed{0.7f};
  const VInt sum = GetAttributeValue(type, ValueType::Original) + GetAttributeValue(type, ValueType::BuffEffect);
  const VInt total = sum * GetAttributeValue(type, ValueType::BuffScale);
  SetTotal(type, m_isSlowed && type == Type::MoveSpeed ? total - total * kLossOfSlowed : total);
}

// Works from the three stored parts, so setting the flag twice does not slow twice, and clearing
// it brings back the full value.
void CreatureData::SetIsSlowed(bool isSlowed) {
  m_isSlowed = isSlowed;
  RefreshTotal(Type::MoveSpeed);
}

void CreatureData::SetCurrentHPVint(VInt value) {
  // Stored before the call, so that a listener reads the new value. Nothing here limits it to 0 or
  // to `MaxHP`.
  SetTotal(Type::CurrentHP, value);
  if (m_onHPChanged) m_onHPChanged();
}

void CreatureData::SetShieldValue(VInt value) {
  SetTotal(Type::ShieldValue, value);
  if (m_onShieldChanged) m_onShieldChanged();
}

// The stored total stays unlimited. With a maximum of 1, a bonus of 1.4 reads as 1, and once a
// buff of 0.6 is taken off it reads as 0.8.
VInt CreatureData::m_moveSpeedAdd() const {
  return processState<SpeedLimits>().move.Limit(GetTotal(Type::MoveSpeedAdd));
}

VInt CreatureData::m_MoveAnimSpeedAdd() const {
  return processState<SpeedLimits>().animation.Limit(GetTotal(Type::MoveSpeedAdd));
}

}  // namespace brelm
