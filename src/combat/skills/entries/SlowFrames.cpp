#include "combat/skills/entries/SlowFrames.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorComponentEvents.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/logging/FileLog.h"
#include "engine/base/SharedLogic.h"
#include "schema/tables/skill_display.h"

namespace brelm {

namespace {

void removeSlowFx(SceneActor& caster, AddFxEventInfo& shown) {
  caster.HandleRemoveFx(shown.m_keyword);
  shown.m_released = true;
}

}  // namespace

SkillSlowEffectInfo::SkillSlowEffectInfo(const Ptr<ResSkillSlowFrame>& row) : m_enable(row && row->endTime > 0) {
  if (!m_enable) return;
  m_row = row;
  m_start = Milliseconds(row->startTime);
  m_end = Milliseconds(row->endTime);
  m_recovertime = Milliseconds(row->recovertime);
  m_rate = row->rate;
}

void SkillSlowEffectInfo::Reset() {
  BaseEffectInfo::Reset();
  m_time = {m_start, m_end + m_recovertime};
  m_fxWaitAdd.clear();
  m_fxWaitRemove.clear();
  m_hasAddFxKey.clear();
}

void SkillSlowEffectInfo::OnClear(SceneActor* actor) {
  if (actor && actor == m_caster.get() && actor->fightLogicComponent)
    SkillSlowHandle::OnEnd(*actor->fightLogicComponent, *this);
}

void SkillSlowHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  if (!skill.m_SkillSlowEffectInfo->m_enable) return;
  SceneActor* caster = fightLogic.GetOwner();
  skill.m_SkillSlowEffectInfo->OnClear(caster);

  SkillSlowEffectInfo& slow = TakeIdle(skill.m_SkillSlowEffectInfo);
  slow.Reset();
  slow.m_stage = ENStage::Pre;
  slow.m_caster = caster;
  slow.m_IsUpdate = true;
  if (const SharedLogic::ForTheView onlySeen; GameActorMgr::Instance()->CheckIsEnemy(caster))
    slow.m_fxWaitAdd = slow.m_row->fx;
  Queue(slow, EffectType::SkillSlowEffect, skillSeq, fightLogic);
}

void SkillSlowHandle::Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  auto& slow = static_cast<SkillSlowEffectInfo&>(info);
  const VInt time = fightLogic.SkillRunTime;
  switch (slow.m_stage) {
    case ENStage::Pre:
      if (time < slow.m_start) return;
      slow.m_stage = ENStage::Slow;
      _Begin(fightLogic, slow);
      return _SlowTick(fightLogic, slow);
    case ENStage::Slow:
      _SlowTick(fightLogic, slow);
      if (time >= slow.m_end) slow.m_stage = ENStage::Recover;
      return;
    case ENStage::Recover:
      _SlowTick(fightLogic, slow);
      return time >= slow.m_end + slow.m_recovertime ? OnEnd(fightLogic, slow) : _OnRecover(fightLogic, slow);
    case ENStage::Finish:
      return;
  }
}

void SkillSlowHandle::EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool) {
  OnEnd(fightLogic, static_cast<SkillSlowEffectInfo&>(info));
}

void SkillSlowHandle::_Begin(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow) {
  SceneActor* caster = fightLogic.GetOwner();
  fightLogic.SetSkillSlowRate(slow.m_rate);
  for (const int buff : slow.m_row->buff) caster->HandleAddTargetBuff({.m_targetActor = caster, .m_buffId = buff});
}

void SkillSlowHandle::_OnRecover(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow) {
  const VInt passed = fightLogic.SkillRunTime - slow.m_end;
  fightLogic.SetSkillSlowRate(((slow.m_recovertime - passed) * slow.m_rate + passed) / slow.m_recovertime);
}

void SkillSlowHandle::_SlowTick(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow) {
  try {
    _SlowTickImpl(fightLogic, slow);
  } catch (...) {
    const ErrorReport error = currentError();
    Log::error(error.message + error.stack);
    FileLog::Push("_SlowTick Exception:", error.message, error.stack);
  }
}

void SkillSlowHandle::_SlowTickImpl(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow) {
  SceneActor& caster = *fightLogic.GetOwner();
  const VInt passed = fightLogic.SkillRunTime - slow.m_start;
  for (int i = 0; i < slow.m_fxWaitAdd.count(); ++i) {
    const Ptr<ResSkillSlowFrameEffect> row = slow.m_fxWaitAdd[i];
    if (!row || passed < Milliseconds(row->startTime)) continue;
    slow.m_fxWaitAdd.removeAt(i--);
    const std::string key = row->name.str() + row->BoneName.str();
    if (slow.m_hasAddFxKey.contains(key)) continue;
    slow.m_hasAddFxKey.add(key);

    AddFxEvent event;
    event.fxName = row->name.str();
    event.parentName = row->BoneName.str();
    event.keyWord = key;
    event.isControl = event.isFollow = event.lockSpeed = true;
    event.lifeTime = std::numeric_limits<float>::max();
    event.info = slow.m_fxWaitRemove.emplace_back(make<AddFxEventInfo>(key, row));
    caster.HandleAddFx(event);
  }
  for (int i = 0; i < slow.m_fxWaitRemove.count(); ++i) {
    const Ptr<AddFxEventInfo> shown = slow.m_fxWaitRemove[i];
    if (passed < Milliseconds(shown->m_effect->endTime)) continue;
    slow.m_fxWaitRemove.removeAt(i--);
    removeSlowFx(caster, *shown);
  }
}

void SkillSlowHandle::OnEnd(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow) {
  if (slow.IsFinish()) return;
  slow.m_stage = ENStage::Finish;
  slow.m_caster = nullptr;
  // The timeline drops it at its next look.
  slow.m_time.y = VInt::zero;
  fightLogic.SetSkillSlowRate(VInt::One);

  SceneActor& caster = *fightLogic.GetOwner();
  for (const int buff : slow.m_row->buff) caster.HanleRemoveBuff(buff);
  for (const Ptr<AddFxEventInfo>& shown : std::exchange(slow.m_fxWaitRemove, {})) removeSlowFx(caster, *shown);
  slow.m_fxWaitAdd.clear();
}

}  // namespace brelm
