#pragma once
#include "core/systems/TSingleton.h"
#include "math/VInt.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResExSkillFormula;
}  // namespace brelm_resource

namespace brelm {

/// Turns the level or the stacks of an extra skill into a number, by the formula that the tables give it.
class ExSkillFormulaMgr : public TSingleton<ExSkillFormulaMgr> {
 public:
  enum class eFormulaType { None = 0, Formula_1 = 1, Formula_2 = 2, Formula_3 = 3 };

  /// The source value where the id has no formula.
  static VInt GetExSkillFormulaValue(int exSkillID, int x, VInt sourceValue);
  /// 0 for none.
  static VInt GetExSkillFormulaValue(const Ptr<ResExSkillFormula>& formula, int x);
  static Ptr<ResExSkillFormula> GetResExSkillFormulaByExID(int exSkillID);
  /// Formula 1 is p1 / p2 * x ^ (p3 / p4) + p0, kept to p5 decimals: rounded down, up or to the nearest for a p6 of 0,
  /// 1 or 2. Everything else gives 0.
  static VInt GetFormulaTypeValue(eFormulaType type, const List<int32_t>& parameters, int x);
};

}  // namespace brelm
