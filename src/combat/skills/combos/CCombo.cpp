/*
 * Builds a combo from its table row and tells in which window of the skill the play is. The window
 * tests all measure by m_framePassTime and compare it with times held by the skill. They read the
 * skill without testing for it, so a combo whose row was not found must not be asked.
 */
#include "combat/skills/combos/CCombo.h"

#include "actors/SceneActor.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/time/ActorClock.h"
#include "math/geometry/MathUtil.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

CCombo::CCombo(int skillID, int id, int comboIndex, int level, int cardID) {
  const Ptr<ResCombo> row = TableHelper::GetResCombo(id, comboIndex);
  // The fields keep their defaults and the skill stays none, which is how others recognise a combo
  // that cannot be played.
  if (!row) return;
  m_id = id;
  m_comboIndex = comboIndex;
  m_skillID = skillID;
  m_level = level;
  m_skillBeigin = row->Begin;
  m_triggerKey = row->Key.str();
  m_isHideWeapon = row->IsHideWeapon;
  m_disableDeathCamera = row->DisableDeathCamera == 1;
  for (const Ptr<ResComboCondition>& condition : row->condition) {
    // If a row has several such conditions, the last one gives the chain.
    if (condition->type == ComboConditionType::InputKeyChain) m_strKeyChain = condition->strParam.str();
  }
  m_skill = make<CSkill>(skillID, level, row->Begin, cardID);
}

void CCombo::Clear() {
  m_comboBeginTime = VInt::zero;
  if (m_skill) m_skill->Clear(m_actor.get());
}

VInt CCombo::m_framePassTime() const {
  // The fight component's time goes first, as it follows the speed of the skill. Otherwise the
  // clock decides: begun at 12.0 and now 12.5 gives 0.5.
  if (m_actor && m_actor->fightLogicComponent) return m_actor->fightLogicComponent->SkillRunTime;
  return ActorClock::Now() - m_comboBeginTime;
}

bool CCombo::DuringTrueInputTime() const {
  return MathUtil::IsInTime(m_framePassTime(), m_skill->m_inputTime.x, m_skill->m_inputTime.y);
}

// Stays true for the rest of the play, and is false before the window opens as well as during it.
bool CCombo::IsPassInputTime() const { return m_framePassTime() >= m_skill->m_inputTime.y; }

bool CCombo::IsPassClearTime() const { return m_framePassTime() >= m_skill->m_clearStateTime; }

bool CCombo::DuringSkillHardTime() const {
  return MathUtil::IsInTime(m_framePassTime(), m_skill->m_hardTime.x, m_skill->m_hardTime.y);
}

bool CCombo::PassSkillHardTime() const { return m_framePassTime() >= m_skill->m_hardTime.y; }

bool CCombo::DuringNoSkillHardTime() const {
  return MathUtil::IsInTime(m_framePassTime(), m_skill->m_hardTime.y, m_skill->m_hardTime.z);
}

bool CCombo::IsPassAllHardTime() const { return m_framePassTime() >= m_skill->m_hardTime.z; }

bool CCombo::IsInProtectTime() const {
  return MathUtil::IsInTime(m_framePassTime(), VInt::zero, m_skill->m_protectTime);
}

bool CCombo::IsDuringParticalHitTime() const {
  const VInt time = m_framePassTime();
  return std::any_of(m_skill->m_particialHit.begin(), m_skill->m_particialHit.end(), [time](const auto& row) {
    // The rows count in milliseconds and the play in seconds, so 300 in a row is compared as 0.3.
    return MathUtil::IsInTime(time, Milliseconds(row->Starttime), Milliseconds(row->Endtime));
  });
}

bool CCombo::IsAPMFightTime() const {
  const VInt time = m_framePassTime();
  return std::any_of(m_skill->m_APMFightTime.begin(), m_skill->m_APMFightTime.end(),
                     [time](const VInt2& window) { return MathUtil::IsInTime(time, window.x, window.y); });
}

bool CCombo::CheckIsInVibrateTime(int& start, int& end, int& intensity) const {
  const VInt time = m_framePassTime();
  for (const Ptr<ResVibration>& row : m_skill->m_resVibrationList) {
    if (!MathUtil::IsInTime(time, Milliseconds(row->StartTime), Milliseconds(row->EndTime))) continue;
    // The three results are written only when a window is found; otherwise the caller's values
    // stay as they were. If windows overlap, the earlier row in the list wins.
    start = row->StartTime;
    end = row->EndTime;
    intensity = row->Intensity;
    return true;
  }
  return false;
}

SkillInterruptType CCombo::InterruptType() const { return m_skill->m_skillInterrupt; }

}  // namespace brelm
