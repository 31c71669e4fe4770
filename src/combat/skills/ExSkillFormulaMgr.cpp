#include "combat/skills/ExSkillFormulaMgr.h"

#include <cmath>

#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

Ptr<ResExSkillFormula> ExSkillFormulaMgr::GetResExSkillFormulaByExID(int exSkillID) {
  return TableHelper::GetResExSkillFormula(exSkillID);
}

VInt ExSkillFormulaMgr::GetExSkillFormulaValue(int exSkillID, int x, VInt sourceValue) {
  const Ptr<ResExSkillFormula> formula = GetResExSkillFormulaByExID(exSkillID);
  return formula ? GetExSkillFormulaValue(formula, x) : sourceValue;
}

VInt ExSkillFormulaMgr::GetExSkillFormulaValue(const Ptr<ResExSkillFormula>& formula, int x) {
  return formula ? GetFormulaTypeValue(static_cast<eFormulaType>(formula->formulatype), formula->value, x) : VInt::zero;
}

VInt ExSkillFormulaMgr::GetFormulaTypeValue(eFormulaType type, const List<int32_t>& parameters, int x) {
  if (type != eFormulaType::Formula_1 || x == 0 || parameters.count() <= 6 || parameters[2] == 0 || parameters[4] == 0)
    return VInt::zero;
  const auto p = [&](int i) { return static_cast<float>(parameters[i]); };
  // Powers are taken as doubles and then rounded: libraries differ in the last place, which that rounding hides.
  const auto power = [](float base, float exponent) {
    return static_cast<float>(std::pow(double{base}, double{exponent}));
  };

  const float scale = power(10, p(5));
  float value = (p(1) / p(2) * power(static_cast<float>(x), p(3) / p(4)) + p(0)) * scale;
  if (parameters[6] == 0) value = std::floor(value);
  if (parameters[6] == 1) value = std::ceil(value);
  if (parameters[6] == 2) value = static_cast<float>(RoundHalfEven(value));
  return VInt(value / scale);
}

}  // namespace brelm
