#pragma once
#include "math/VInt.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResBuffAdd;
}  // namespace brelm_resource

namespace brelm {

/// A buff that a skill or a blow brings. Skills and damage records keep copies of their own, which adjustments change.
struct BuffAddData {
  BuffAddData() = default;
  BuffAddData(int id, float effectRate, float duration, float startTime, int formulaValue, bool bindSkill)
      : m_id(id),
        m_effectRate(effectRate),
        m_duration(duration),
        m_startTime(startTime),
        m_formulaValue(formulaValue),
        m_bindSkill(bindSkill) {}
  /// The entries of a table's list, without the empty ones.
  static List<BuffAddData> FromRows(const List<Ptr<ResBuffAdd>>& rows);

  int m_id = 0;
  /// The chance in thousandths.
  VInt m_effectRate;
  /// Seconds; 0 leaves the buff its own.
  VInt m_duration;
  /// Seconds from the start of the skill.
  VInt m_startTime;
  int m_formulaValue = 0;
  /// The buff ends with the skill.
  bool m_bindSkill = false;
};

/// The same as it is shared by all instances of a skill or a damage row.
using BuffAddDataCommonData = BuffAddData;

}  // namespace brelm
