#include "combat/skills/timeline/SkillEffectHandle.h"

#include "actors/SceneActor.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/settings/ConstantsData.h"
#include "core/time/ActorClock.h"
#include "math/geometry/MathUtil.h"

namespace brelm {

namespace {

/// From the last entry to the first, for as long as `visit` says true. The list may shrink meanwhile.
template <class Visit>
void fromTheTail(const List<Ptr<BaseEffectInfo>>& list, Visit visit) {
  for (int i = list.count() - 1; i >= 0; i = std::min(i, list.count()) - 1) {
    if (!visit(Ptr(list[i]))) return;
  }
}

}  // namespace

bool SkillEffectHandle::Is(const BaseEffectInfo& info, EffectExecuteType type) const {
  return ActorFightLogicComponent::GetEffectUpdateType(info) == type;
}

void SkillEffectHandle::QueueEffect(const Ptr<BaseEffectInfo>& info) {
  info->m_curPhase = BaseEffectInfo::Phase::Queueing;
  info->m_isLive = true;
  m_queueList.add(info);
}

void SkillEffectHandle::AdmitQueued() {
  for (const Ptr<BaseEffectInfo>& info : m_queueList) {
    info->m_curPhase = BaseEffectInfo::Phase::Waiting;
    // In front of those with the same start: they were queued first.
    m_list.insert(std::find_if(m_list.begin(), m_list.end(),
                               [&](const auto& waiting) { return waiting->StartTime() <= info->StartTime(); }),
                  info);
  }
  m_queueList.clear();
}

void SkillEffectHandle::UpdateLogic(VInt deltaTime) {
  AdmitQueued();
  bool isBlocked = false;
  fromTheTail(m_list, [&](const Ptr<BaseEffectInfo>& info) {
    info->Update(deltaTime);
    if (!isBlocked && Is(*info, EffectExecuteType::Logic)) isBlocked = !CheckCanStart(info);
    return true;
  });
  fromTheTail(m_usingList, [&](const Ptr<BaseEffectInfo>& info) {
    info->Update(deltaTime);
    CheckRepeat(*info);
    if (Is(*info, EffectExecuteType::Logic)) CheckCanEnd(info);
    return true;
  });
}

void SkillEffectHandle::Update() {
  fromTheTail(m_list, [&](const Ptr<BaseEffectInfo>& info) {
    return !Is(*info, EffectExecuteType::View) || CheckCanStart(info);
  });
  fromTheTail(m_usingList, [&](const Ptr<BaseEffectInfo>& info) {
    if (Is(*info, EffectExecuteType::View)) CheckCanEnd(info);
    return true;
  });
}

bool SkillEffectHandle::CheckCanStart(const Ptr<BaseEffectInfo>& info) {
  if (!info->CheckTimeStart()) return false;
  info->m_curPhase = BaseEffectInfo::Phase::Using;
  m_list.remove(info);
  m_usingList.add(info);
  m_fightLogic.StartExecuteEffect(*info);
  return true;
}

void SkillEffectHandle::CheckCanEnd(const Ptr<BaseEffectInfo>& info) {
  if (info->m_IsUpdate && info->m_curPhase == BaseEffectInfo::Phase::Using) m_fightLogic.UpdateEffect(*info);
  if (info->CheckIsEnd()) End(m_usingList, info, false);
}

void SkillEffectHandle::CheckRepeat(BaseEffectInfo& info) {
  auto* repeatable = dynamic_cast<RepeatableEffectInfo*>(&info);
  // A repeat may stop its own skill, by a counter for instance.
  while (repeatable && info.m_curPhase == BaseEffectInfo::Phase::Using && repeatable->CheckTimeRepeat()) {
    m_fightLogic.StartExecuteEffect(info);
    repeatable->OnRepeated();
  }
}

void SkillEffectHandle::End(Entries& list, const Ptr<BaseEffectInfo>& info, bool isForceStop) {
  if (!list.remove(info)) return;
  info->m_curPhase = BaseEffectInfo::Phase::Invalid;
  info->m_isLive = false;
  m_fightLogic.EndExecuteEffect(*info, isForceStop);
}

void SkillEffectHandle::Clear(int clearSeq, bool clearAll, bool revertConsume, bool skillEnd) {
  SceneActor* owner = m_fightLogic.GetOwner();
  const auto mustGo = [&](const BaseEffectInfo& info) {
    return (clearSeq < 0 || clearSeq == info.m_skillSeq) &&
           ((clearAll && !skillEnd) || !info.CanStayWhenSkillInterrupt());
  };
  fromTheTail(m_usingList, [&](const Ptr<BaseEffectInfo>& info) {
    const bool isForced = mustGo(*info);
    isForced || info->CheckIsEnd() ? End(m_usingList, info, isForced) : info->Interrupt(owner);
    return true;
  });
  fromTheTail(m_list, [&](const Ptr<BaseEffectInfo>& info) {
    mustGo(*info) ? End(m_list, info, false) : info->Interrupt(owner);
    return true;
  });

  const Ptr<CCombo>& combo = m_fightLogic.StateCombo();
  if (revertConsume && combo && owner && owner->comboComponent && ConsumeComboKey().contains(combo->m_triggerKey))
    owner->comboComponent->RevertComboConsume();
}

void SkillEffectHandle::EndAll(EffectType type) {
  for (Entries* list : {&m_usingList, &m_list}) {
    fromTheTail(*list, [&](const Ptr<BaseEffectInfo>& info) {
      if (info->m_type == type) End(*list, info, true);
      return true;
    });
  }
}

void SkillEffectHandle::Forget() {
  for (Entries* list : {&m_queueList, &m_list, &m_usingList}) {
    for (const Ptr<BaseEffectInfo>& info : *list) {
      info->m_curPhase = BaseEffectInfo::Phase::Invalid;
      info->m_isLive = false;
    }
    list->clear();
  }
}

Ptr<CAttackedInfo> SkillEffectHandle::GetActiveFxHitAttInfo(ActorMoveComponent* mover, int skillSeq) const {
  // Hits of this scope do not spare those whom it has hit before.
  constexpr auto kRepeatedContact = static_cast<DamageScope>(9);
  for (const Ptr<BaseEffectInfo>& info : m_usingList) {
    const Ptr<CAttackedInfo> attack = as<CAttackedInfo>(info);
    if (!attack || attack->m_skillSeq != skillSeq || !attack->m_attInfo) continue;
    const DamageScope scope = attack->m_attInfo->m_damageScopeType;
    const bool mayHit = scope == kRepeatedContact ||
                        (scope == DamageScope::Contact && !attack->m_DefenserCreatureDataList->Contains(mover));
    const VInt time = ActorClock::Now() - attack->m_SkillStartPlayTime;
    if (mayHit && MathUtil::IsInTime(time, attack->m_time.x, attack->m_time.y)) return attack;
  }
  return nullptr;
}

const List<std::string>& SkillEffectHandle::ConsumeComboKey() {
  struct Keys {
    List<std::string> all{splitText(ConstantsData::GetStringSymbol(2172706), ",", false)};
  };
  return processState<Keys>().all;
}

}  // namespace brelm
