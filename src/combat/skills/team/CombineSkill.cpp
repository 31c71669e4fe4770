/*
 * Turns the table row of a combine skill into a list of timed plays and runs casts of it. The
 * skill holds the plays, sorted by start, and its casts share them; a cast adds its own clock, its
 * living members and a phase for each play, matched by index. Every update enters the plays that
 * are due, ends those whose time is up and leaves after the last one. Leaving, by time or by
 * force, ends open plays first and then hands the members back, which happens once per cast.
 */
#include "combat/skills/team/CombineSkill.h"

#include "actors/components/ActorAttributeComponent.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/skills/SkillTiming.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/team/CombinePlays.h"
#include "core/events/EventSys.h"
#include "core/time/ActorClock.h"
#include "schema/tables/skills.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {

namespace {

// Ends the running combo on the way in and on the way out alike. The flag changes first, so that
// whatever the ending sets off already sees the new state.
void SetActorCombinSkillState(SceneActor& actor, bool isIn) {
  actor.attributeComponent->IsInCombineSkill = isIn;
  actor.UpdateComboPlay(SkillStep::Leave, false, nullptr);
  if (isIn) actor.SetAIEnable(false);
  if (actor.viewComponent) actor.viewComponent->m_shaderComponent->SetCombineSkillLightStrength(isIn ? 1 : 0);
}

}  // namespace

CombineSkill::CombineSkill(const ResCombineSkillInfo& row)
    : m_skillID(row.ID), m_casterID(row.SkillCaster), m_requireMembers(row.Member) {
  if (row.HideSceneTime >= 1) AddSkillPlay(make<CombineHideScenePlay>(Thousandths(row.HideSceneTime)));
  bool isStageClear = false;
  for (const Ptr<ResCombineSkill>& step : row.Skill) {
    // The first step that brings a member in empties the stage at that moment; the exchange makes
    // this happen once.
    if (step->ApearMember != 0 && !std::exchange(isStageClear, true)) {
      AddSkillPlay(make<CombineCardDisApearPlay>(m_casterID, Thousandths(step->ApearTime)));
      for (const uint32_t member : m_requireMembers) {
        // The caster has been added above, so he is skipped here and gets no second play if he is
        // also listed as a member.
        if (member != m_casterID) AddSkillPlay(make<CombineCardDisApearPlay>(member, Thousandths(step->ApearTime)));
      }
    }
    if (step->ApearMember != 0) AddSkillPlay(make<CombineCardApearPlay>(*step));
    if (step->IsChangeCamera == 1) AddSkillPlay(make<CombineSwitchCardPlay>(*step));
    if (step->SkillID > 0) AddSkillPlay(make<CombineCastSkillPlay>(*step));
    // A step without this time leaves its card on stage until the cast is over.
    if (step->DisappearTime > 0) AddSkillPlay(make<CombineCardDisApearPlay>(*step));
  }
}

CombineSkill::~CombineSkill() = default;

void CombineSkill::AddSkillPlay(const Ptr<CombineBaseSkillPlay>& play) {
  m_startTime = play->m_startTime;
  m_endTime = std::max(m_endTime, play->m_endTime);
  // Among equal starts the new play goes last. The constructor relies on this: at 0.5 seconds the
  // stage is emptied before the first card comes in, not after.
  m_skillList.insert(
      std::ranges::upper_bound(m_skillList, m_startTime, {}, [](const auto& one) { return one->m_startTime; }), play);
}

// ---- A cast

CombineSkillCastInstance::CombineSkillCastInstance(const Ptr<CombineSkill>& skill, const List<CardActor*>& cards)
    : m_skill(skill), m_castStartTime(ActorClock::Now()), m_curActorID(skill->m_casterID) {
  m_phases.resize(skill->m_skillList.size(), CombineSkillPlayPhase::Waiting);
  for (SceneActor* card : cards) {
    // The fallen stay out, also when the caster has another such skill that he could cast without them.
    if (card && !card->IsDead() && skill->IsRequireActor(card->m_roleID)) m_actorsDic.add(card->m_roleID, card);
  }
  // Whose cast it is depends on the caster alone, not on the other members.
  m_isOfHero = GetCastActor() && GetCastActor()->m_isHero();
}

// Null for a role outside the cast and for a member that no longer exists.
SceneActor* CombineSkillCastInstance::GetActor(uint32_t role) const {
  const LifePtr<SceneActor>* actor = m_actorsDic.get(role);
  return actor ? actor->get() : nullptr;
}

void CombineSkillCastInstance::SetCurActor(uint32_t role) {
  // A role that is not there leaves the lead with the actor who had it.
  if (GetActor(role)) m_curActorID = role;
}

List<SceneActor*> CombineSkillCastInstance::GetActorList() const {
  List<SceneActor*> actors;
  for (const auto& [role, actor] : m_actorsDic) {
    if (actor) actors.add(actor);
  }
  return actors;
}

float CombineSkillCastInstance::m_castedTime() const { return (ActorClock::Now() - m_castStartTime).scalar(); }

// The members are taken over in the first update, not on construction. Due plays run before the
// end is checked, so a long tick still enters and ends each of them.
void CombineSkillCastInstance::Update() {
  if (std::exchange(m_isFirst, false)) Enter();
  CastSkill();
  if (m_castedTime() >= m_skill->m_endTime) ForceLeave();
}

void CombineSkillCastInstance::Enter() {
  for (SceneActor* actor : GetActorList()) SetActorCombinSkillState(*actor, true);
  if (m_isOfHero) EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(false));
}

void CombineSkillCastInstance::CastSkill() {
  const float now = m_castedTime();
  // What a play sets off may end the cast.
  for (int i = 0; i < m_phases.count() && !m_hasLeft; ++i) {
    CombineBaseSkillPlay& play = *m_skill->m_skillList[i];
    // The list is sorted by start, so nothing after this play is due either.
    if (play.m_startTime > now) break;
    if (GetSkillPlayPhase(i) == CombineSkillPlayPhase::Waiting) {
      // The phase changes before Enter: if Enter breaks off the cast, ForceLeave finds this play
      // Casting and ends it.
      SetSkillPlayPhase(i, CombineSkillPlayPhase::Casting);
      play.Enter(*this);
    }
    // After a long tick a play can begin and end in one pass, such as one from 0.5 to 0.6 first
    // seen at 0.7.
    if (now >= play.m_endTime) EndPlay(i);
  }
}

void CombineSkillCastInstance::EndPlay(int index) {
  // A play that never began gets no Leave, and one that has ended gets no second.
  if (GetSkillPlayPhase(index) != CombineSkillPlayPhase::Casting) return;
  SetSkillPlayPhase(index, CombineSkillPlayPhase::End);
  m_skill->m_skillList[index]->Leave(*this);
}

void CombineSkillCastInstance::ForceLeave() {
  // Set before anything else, so that a call from within the events below returns at once.
  if (std::exchange(m_hasLeft, true)) return;
  // Plays end before the hand-back, because a going card is switched off in its Leave, and the
  // caster must be switched on after that.
  for (int i = 0; i < m_phases.count(); ++i) EndPlay(i);
  for (SceneActor* actor : GetActorList()) HandBack(*actor);
  EventSys::AddEventNow(EEventType::CameraReset);
  BattleTeamMgr::Instance()->MultiActorFightInScenes(CAccMgr::Instance()->RID, true);
  if (m_isOfHero) {
    EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(true));
    EventSys::AddEventNow(EEventType::CombineSkillOver);
  }
  FightInfoReportHelper::Instance()->UpdateForMaxValue(FightInfoKey::MilitarySkillFetterTime,
                                                       m_skill->m_endTime - m_skill->m_startTime);
  // Cleared last, as the plays and HandBack look up their actors here.
  m_actorsDic.clear();
}

void CombineSkillCastInstance::HandBack(SceneActor& actor) const {
  SetActorCombinSkillState(actor, false);
  actor.OnActorEnableCorrectHeight(true);
  const bool isCaster = &actor == GetCastActor();
  EventSys::AddEventNow(EEventType::EnableCard, &actor, box(isCaster));
  // The constructor takes only card actors, so the cast to CardActor fits every member.
  if (isCaster) EventSys::AddEventNow(EEventType::SimpleSwitchCard, box(static_cast<CardActor&>(actor).m_cardID));
}

}  // namespace brelm
