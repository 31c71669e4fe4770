/*
 * Turns an actor's combos into interface events, short texts and phone vibration. TellHeroCombo
 * reports a started combo at once, but holds its text back until the skill's UI moment;
 * TellSkippedCombo handles a combo that is handed in and need not be the current one.
 * UpdateVibration looks at the current combo and sends an event for each new vibration window. The
 * delayed texts of TellHeroCombo read m_currentCombo again when the timer fires, so the combo
 * playing then decides what they say.
 */
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "combat/damage/records/SkillNumber.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "core/events/EventSys.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

// What an ActorComboComponent lets the player see and feel.

namespace {

constexpr int kFirstNamedFinisher = 12, kTacticBegin = 50, kEquipmentBegin = 52;
/// The names of finishers follow their begin ids from here.
constexpr int kFinisherTexts = 1111011;
constexpr int kExtraSkillText = 1111022, kCounterText = 1111031, kTacticText = 1111033, kEquipmentText = 11122071;

void showExSkillText(int text, const std::vector<std::string>& arguments = {}) {
  EventSys::AddEventNow(EEventType::UI_Msg_ShowExSkillUI, box(TextData::GetText(text, arguments)));
}

void showDescription(int text, int skillID) {
  if (const Ptr<ResSkill> row = TableHelper::GetResSkill(skillID)) showExSkillText(text, {row->Describe.str()});
}

// The callback runs after this call has returned, so it must not keep the reference to the combo;
// callers capture an id or a weak `this`.
void atUIMoment(const CCombo& combo, const TimerSys::CallBack& show) {
  TimerSys::Instance()->AddTimerEventByLeftTime(show, combo.m_skill->m_uimoment, true);
}

}  // namespace

// Does nothing unless the owner is the hero here, nor during the starting phase of lockstep. A
// combo from key A or B shows the chain so far, one from another key wipes it.
void ActorComboComponent::TellHeroCombo(const Ptr<CCombo>& combo, bool isForce) {
  if (!LockStepRoles::IsHeroHere(GetOwner()) || LockStepNetMsgLogic::IsInStartingPhase()) return;
  if (combo->m_triggerKey == SkillKey::SkillKeyA || combo->m_triggerKey == SkillKey::SkillKeyB) {
    EventSys::AddEventNow(EEventType::SkillCombo, box(m_curComboKeyInputChain()), combo);
  } else {
    EventSys::AddEventNow(EEventType::ClearSkillCombo);
  }

  // Each text is about the combo that plays when its moment has come.
  const auto later = [&](auto show) {
    // By then the combo may have ended; without a current one no text appears.
    atUIMoment(*combo, weakly(this, [this, show](int) {
      if (m_currentCombo) show(*m_currentCombo);
    }));
  };
  const int begin = combo->m_skillBeigin;
  if (begin >= kFirstNamedFinisher && begin <= SkillNumber::LastSkill) {
    later([this](const CCombo& now) {
      // Begin 12 gives text 1111011 + 12 = 1111023.
      if (const auto detail = TableHelper::GetResSkillDetail(m_comboState.m_cardID(), now.m_skillBeigin))
        showExSkillText(kFinisherTexts + now.m_skillBeigin, {detail->effectName.str()});
    });
  } else if (begin == SkillNumber::Peerless || begin == SkillNumber::Extra) {
    // A forced combo leaves out this event but still sends the tips.
    if (!isForce) EventSys::AddEventNow(EEventType::UI_Msg_ActorUseSkillNum, box(begin));
    EventSys::AddEventNow(EEventType::SkillComboTips, box(begin));
    if (begin == SkillNumber::Extra && combo->m_comboIndex == 1)
      later([](const CCombo&) { showExSkillText(kExtraSkillText); });
  } else if (begin == kTacticBegin || begin == kEquipmentBegin) {
    later([begin](const CCombo& now) {
      showDescription(begin == kTacticBegin ? kTacticText : kEquipmentText, now.m_skillID);
    });
  }
}

void ActorComboComponent::TellSkippedCombo(const CCombo& combo, const std::string& key) {
  if (combo.m_skillBeigin == kTacticBegin && LockStepRoles::IsHeroHere(GetOwner()))
    atUIMoment(combo, [skillID = combo.m_skillID](int) { showDescription(kTacticText, skillID); });
  if (key != SkillKey::AntiSkill) return;
  showExSkillText(kCounterText);
  SkillState::CastVibration(GetOwner(), combo);
}

// Needs a current combo, which is used here without a test.
void ActorComboComponent::UpdateVibration() {
  if (m_currentCombo->m_skill->m_resVibrationList.empty() || !SkillState::CanVibrate(GetOwner())) return;
  int start = 0, end = 0, intensity = 0;
  // Forgetting the start outside the windows lets the same window vibrate again later.
  if (!m_currentCombo->CheckIsInVibrateTime(start, end, intensity)) return m_currentVibrationStartTime.reset();
  // Further calls within a window find the same start and send nothing: a window from 200 to 500
  // gives one event of length 300.
  if (std::exchange(m_currentVibrationStartTime, start) != start)
    EventSys::AddEventNow(EEventType::PhoneVibrate, box(intensity), box(std::max(end - start, 0)));
}

}  // namespace brelm
