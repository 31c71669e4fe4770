#include "combat/skills/entries/CFx.h"

#include "schema/tables/skill_display.h"

namespace brelm {

CFx::CFx(const ResEffect& row, int index, int skillID, int skillNumber)
    : m_fxName(row.Type.str()),
      m_boneName(row.BoneName.str()),
      m_fxIndex(index),
      m_position(row.Position),
      m_isDisappear(row.disappear),
      m_skillID(skillID),
      m_skillNumber(skillNumber),
      m_isErase(row.Erase == 1),
      m_ignoreDelayTime(row.IgnoreDelayTime == 1),
      m_isLookSpeed(row.involved == 1),
      m_ignoreHideCtrl(row.IgnoreHideCtrl == 1) {
  m_type = EffectType::CFXEffect;
  m_time = {Milliseconds(row.Time, 0), Milliseconds(row.Time, 1)};
}

Ptr<CFx> CFx::Clone() const {
  const auto copy = make<CFx>(*this);
  if (m_hitFx) copy->m_hitFx = m_hitFx->Clone();
  copy->m_skillLevel = 0;
  copy->m_fxLoadID = 0;
  copy->m_origin = {};
  copy->m_target = nullptr;
  copy->m_fxTrans = nullptr;
  return copy;
}

}  // namespace brelm
