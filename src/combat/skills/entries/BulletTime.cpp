/*
 * Slows the game for the length of a skill's effect window. Execute starts the slowdown at once
 * or, for entries with a time on hit, leaves it to Update, which waits until the skill has hit
 * someone. Both go through stretch, which works out the scale and remembers it in the entry.
 * EndExecute uses that scale to tell whether the slowdown is still this entry's own.
 */
#include "combat/skills/entries/BulletTime.h"

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/time/LockStep.h"
#include "core/time/TimeScaleSys.h"
#include "schema/tables/skill_display.h"

namespace brelm {

namespace {

bool isGameAtNormalSpeed() { return TimeScaleSys::Instance()->Coefficient == VInt::One; }

/// So much game time is to last the entry's duration, but no more than twenty times as long.
void stretch(BulletTime& entry, VInt gameTime, TSTypeState how) {
  // Game time of 0.2 over a duration of 1 gives a scale of 0.2; 0.02 would be raised to 0.05.
  entry.m_timeScale = std::max((gameTime / entry.m_duration).scalar(), 0.05f);
  TimeScaleSys::Instance()->SetTimeScale(
      {.m_scaleType = TimeScaleType::SkillBullet,
       .m_setScaleType = how == TSTypeState::Set ? TimeScaleType::SkillBullet : TimeScaleType::None,
       .m_scale = VInt(entry.m_timeScale),
       .m_tsTypeState = how});
}

}  // namespace

BulletTimeData::BulletTimeData(const ResSkillDisplayBulletTime& row)
    : EffectWindow(row.Start, row.End), m_duration(Milliseconds(row.Last)), m_timeOnHit(Milliseconds(row.TimeOnHit)) {}

void BulletHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_bulletTimes, EffectType::ButlletEffect, skillSeq, fightLogic);
}

void BulletHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  auto& entry = static_cast<BulletTime&>(info);
  if (LockStep::IsOn()) {
    if (!isGameAtNormalSpeed()) TimeScaleSys::Instance()->SetTimeScale({.m_tsTypeState = TSTypeState::Set});
  } else if (entry.m_timeOnHit > VInt::zero) {
    // Keeps the entry updated without marking it as done, so that Update can act on the hit.
    entry.m_IsUpdate = true;
    return;
  } else if (isGameAtNormalSpeed()) {
    if (!fightLogic.GetOwner()->m_isHero() || entry.RunTime > entry.m_time.y) return;
    // Only the rest of the window is stretched: with the end at 1.0 and a run time of 0.4, that is
    // 0.6.
    stretch(entry, entry.m_time.y - entry.RunTime, TSTypeState::Start);
  }
  entry.m_isEffected = true;
}

// Acts once, at the first update after a hit with the game at normal speed, and only for the hero
// here.
void BulletHandle::Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  auto& entry = static_cast<BulletTime&>(info);
  if (entry.m_isEffected || !fightLogic.m_isSkillHitActors || !LockStepRoles::IsHeroHere(fightLogic.GetOwner()) ||
      !isGameAtNormalSpeed())
    return;
  // Moves the end of the window to fit the hit: at 0.5 with a time on hit of 0.1 it ends at 0.6.
  entry.m_time.y = entry.RunTime + entry.m_timeOnHit;
  stretch(entry, entry.m_timeOnHit, TSTypeState::Set);
  entry.m_isEffected = true;
}

void BulletHandle::EndExecute(ActorFightLogicComponent&, BaseEffectInfo& info, bool) {
  const Ptr<TimeScaleSys>& time = TimeScaleSys::InstanceIfExists();
  // A different coefficient means that something else has set the speed since, and it is left
  // alone. The comparison is exact because both sides come from the same conversion of
  // m_timeScale.
  if (time && time->Coefficient == VInt(static_cast<BulletTime&>(info).m_timeScale))
    time->SetTimeScale({.m_scaleType = TimeScaleType::SkillBullet, .m_tsTypeState = TSTypeState::Revert});
}

}  // namespace brelm
