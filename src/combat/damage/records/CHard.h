#pragma once
#include <optional>

#include "combat/damage/records/DamageKinds.h"
#include "math/VInt.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResHardRelatedShape;
}  // namespace brelm_resource

namespace brelm {

struct HardAdjustData;

/// A stagger as its table row describes it: how the victim reacts, for how long and along which curve.
struct CHardData {
  CHardData() = default;
  /// None gives no stagger.
  explicit CHardData(const Ptr<ResHardRelatedShape>& row);

  HitType m_hardType = HitType::HT_None;
  /// Seconds.
  VInt m_hardHRime;
  /// Along the ground: first speed, its loss per second, the change of that loss, and the longest way.
  VInt m_hardHSpeed, m_hardHFix, m_hardHAddSpeedFix, m_hardHorizMax;
  /// Upwards: first speed, its loss per second, and the greatest height.
  VInt m_hardVerticalSpeed, m_hardVerticalFix, m_hardHightMax;
};

/// An attack's own copy of a stagger. Adjustments change it for good, and a reaction may give it another type for one
/// victim.
class CHard : public Object {
 public:
  CHard() = default;
  explicit CHard(const CHardData& data);
  explicit CHard(const Ptr<ResHardRelatedShape>& row) : CHard(CHardData(row)) {}

  HitType m_hardType() const { return m_overrideHardType.value_or(m_origHardType); }
  void SetHardType(HitType type) { m_origHardType = type; }
  /// None brings the record's own type back.
  void OverrideHardType(std::optional<HitType> type) { m_overrideHardType = type; }

  void AddDamageAdjust(const HardAdjustData& adjust);
  void MultiplyDamageAdjust(const HardAdjustData& adjust);
  /// The only one that changes the type as well.
  void ReplaceDamageAdjust(const HardAdjustData& adjust);

  // As in CHardData.
  VInt m_hardHRime, m_hardHSpeed, m_hardHFix, m_hardHAddSpeedFix, m_hardHorizMax;
  VInt m_hardVerticalSpeed, m_hardVerticalFix, m_hardHightMax;

 private:
  void Adjust(const HardAdjustData& adjust, VInt (*combine)(VInt own, VInt given));

  HitType m_origHardType = HitType::HT_None;
  std::optional<HitType> m_overrideHardType;
};

}  // namespace brelm
