#include <array>
#include <ranges>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/kinds/CardActor.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffDataMgr.h"
#include "combat/buffs/BuffEvents.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/BuffMarks.h"
#include "combat/buffs/BuffSelector.h"
#include "combat/buffs/BuffUtil.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/TableLists.h"
#include "core/events/EventSys.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "math/VInt.h"
#include "schema/enums/BuffEffectType.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/FightInfoKey.h"
#include "schema/tables/buffs.h"
#include "tables/TableHelper.h"

namespace brelm {

// The way of a buff onto an actor: to whom it goes, whether it takes hold, and what it does to those that stand.
namespace {

/// For the same buff, by the row's `stacktype`.
BuffStackType GetBuffStackType(int stacktype) {
  using enum BuffStackType;
  constexpr std::array kTypes{None, BuffStackAndRefreshTime, BuffStackNotRefreshTime, RefreshTimeOnly, Ignore, None};
  return stacktype >= 0 && stacktype < std::ssize(kTypes) ? kTypes[stacktype] : Ignore;
}

/// The row's `buffgroupstacktype`: what a buff does to a standing one of its group.
enum class GroupRule { KeepTime = 0, StackAndRefresh = 1, Stack = 2, Refresh = 3 };

/// For one of a higher level.
BuffStackType replacementBy(int groupRule) {
  using enum BuffStackType;
  constexpr std::array kTypes{NotRefreshTime, ReplaceAndAddStackCount, BuffStackNotRefreshTime, ReplaceAndRefreshTime};
  return groupRule >= 0 && groupRule < std::ssize(kTypes) ? kTypes[groupRule] : Ignore;
}

/// Buffs bring buffs, on any actor. Rows that do so in a circle must neither end the program nor hold it up.
class Adding {
 public:
  explicit Adding(int buffId) {
    if (m_state.depth++ == 0) m_state = {.depth = 1};
    // A spread takes two levels. It may reach a whole field, and from each of them so may what it brings.
    constexpr int kMostLevels = 10, kMostAdds = 20000;
    m_isRefused = m_state.depth > kMostLevels || ++m_state.adds > kMostAdds;
    if (m_isRefused && !std::exchange(m_state.isTold, true))
      Log::error(concat("Buffs bring each other without end; refused is buff ", buffId));
  }
  ~Adding() { --m_state.depth; }
  Adding(const Adding&) = delete;

  bool IsRefused() const { return m_isRefused; }

 private:
  /// Of the outermost add.
  struct State {
    int depth = 0, adds = 0;
    bool isTold = false;
  };
  State& m_state = processState<State>();
  bool m_isRefused = false;
};

bool waitsWhenAdded(const ResBuff& row, const ActorBuffAddEvent& add) {
  return Buff::ConditionTypeOf(row) >= static_cast<int>(TriggerBuffType::Attack) && !add.m_isTriggerRun;
}

std::string monsterIDOf(const SceneActor* actor) {
  return actor && actor->GetMonsterData() ? concat(actor->GetMonsterData()->m_ID) : "nobody";
}

void recordControlBuff(SceneActor* owner, const Buff& buff) {
  const CardActor* card = Fighter::AsMyCard(owner);
  if (!card) return;
  const int type = ElementOrZero(buff.m_buffTypeList(), 0);
  if (type == KnownBuffType::Electric)
    FightRecords::RecordSpell(FightInfoKey::MilitaryElectricityCount, *card, buff.m_buffRealLastTime());
  if (type == KnownBuffType::Stun)
    FightRecords::RecordSpell(FightInfoKey::MilitaryVertigoCount, *card, buff.m_buffRealLastTime());
  if (!buff.m_buffEffectList().empty() &&
      buff.m_buffEffectList()[0]->m_effectValueType() == BuffEffectType::BUF_SuperArmor)
    FightRecords::RecordSpell(FightInfoKey::MilitaryHgmBodyCount, *card, buff.m_buffRealLastTime());
}

}  // namespace

void ActorBuffComponent::HandleAddTargetBuff(const ActorBuffAddEvent& add) {
  const Ptr<ResBuff> row = TableHelper::GetResBuff(add.m_buffId);
  if (!row)
    return Log::error(concat("can't find buff config, id:", add.m_buffId, ", which ", monsterIDOf(add.m_sourceActor),
                             " gives to ", monsterIDOf(GetOwner())));
  if (m_isClosing || (row->DeathRemove == 1 && Fighter::Health(GetOwner()) < 1)) return;
  const Adding adding(row->ID);
  if (adding.IsRefused()) return;

  const AtWork working(*this);
  waitsWhenAdded(*row, add) ? AttachBuff(*row, add) : Spread(*row, add);
}

void ActorBuffComponent::TakeOver(const ActorBuffAddEvent& add) {
  const AtWork working(*this);
  if (const Ptr<ResBuff> row = TableHelper::GetResBuff(add.m_buffId); row && !m_isClosing) AttachBuff(*row, add);
}

void ActorBuffComponent::Spread(const ResBuff& row, const ActorBuffAddEvent& add) {
  const LifePtr<SceneActor> owner = GetOwner();
  List<SceneActor*> targets;
  for (const int entry : row.effecttarget | std::views::reverse) {
    const BuffTargetType type{entry};
    if (type == BuffTargetType::BTT_None || !owner) continue;
    if (type == BuffTargetType::BTT_Self || add.m_isSecond) {
      AttachBuff(row, add);
    } else {
      BuffUtil::HandleArea(targets, *owner, add.m_targetActor ? *add.m_targetActor : *owner, type, row);
    }
  }
  for (SceneActor* target : targets) {
    target->HandleAddTargetBuff({.m_targetActor = target,
                                 .m_sourceActor = owner,
                                 .m_buffId = add.m_buffId,
                                 .m_isSecond = true,
                                 .m_isTriggerRun = add.m_isTriggerRun,
                                 .m_nFormulaValue = add.m_nFormulaValue});
  }
}

void ActorBuffComponent::AttachBuff(const ResBuff& row, const ActorBuffAddEvent& add) {
  const int firstEffect = ElementOrZero(row.buffEffect, 0);
  const Ptr<ResBuffEffect> effect = TableHelper::GetResBuffEffect(firstEffect);
  if (!effect) return Log::error(concat("Could not find ", firstEffect, " in BuffEffectList"));
  const bool doesNothingHere = waitsWhenAdded(row, add) && Buff::HasOtherTargets(row);
  if (m_isClearing || (!doesNothingHere && (!BuffUtil::IsBuffWorking(effect.get(), GetOwner()) || CheckImmune(row))))
    return;
  ActorBuffAddEvent own = add;
  if (!own.m_targetActor) own.m_targetActor = GetOwner();
  HandleAddBuff(own);
}

void ActorBuffComponent::HandleAddBuff(const ActorBuffAddEvent& add) {
  m_isCanBuffEffect = true;
  const Ptr<Buff> buff = BuffDataMgr::Instance()->GetBuff(add.m_buffId, add, add.m_nFormulaValue);
  if (!m_isCanBuffEffect) TellResistance(buff->m_kangXingType);
  if (!CheckCanAddBuff(*buff) || !GetOwner()->attributeComponent) return BuffDataMgr::Instance()->StoreBuff(buff);

  recordControlBuff(GetOwner(), *buff);
  buff->showBuffTips();
  if (LockStep::IsLogging())
    LockStep::Log(GetOwner()->m_uniqueID, " AddBuff buffID:", add.m_buffId, BrelmTools::GetStackInfo(15, false));
  if (!MergeWithStanding(buff)) StartNewBuff(buff, add.m_startTime);
}

bool ActorBuffComponent::CheckCanAddBuff(const Buff& buff) {
  if (!BuffUtil::IsInRate(buff.m_effectRate()) || !m_isCanBuffEffect) return false;
  if (buff.m_cooldown == VInt::zero) return true;
  if (buff.Row().playershare == 1) return CheckBuffNoCD(m_shareBuffCDDic, buff.m_id, buff.m_cooldown);
  return buff.m_sourceActor &&
         CheckBuffNoCD(m_buffCDDic[buff.m_id], buff.m_sourceActor->GetHashCode(), buff.m_cooldown);
}

bool ActorBuffComponent::CheckBuffNoCD(Cooldowns& cooldowns, int key, VInt cooldown) {
  const VInt now = ActorClock::Now();
  if (cooldowns.contains(key) && now - cooldowns[key] < cooldown) return false;
  cooldowns[key] = now;
  return true;
}

void ActorBuffComponent::StartNewBuff(const Ptr<Buff>& buff, VInt startTime) {
  const BuffAddTimeValue& bonus = GetOwner()->attributeComponent->m_addBuffTime;
  if (bonus.m_time > VInt::zero && !buff->IsEndless() && BuffSelector::OfLater(bonus.m_type).Matches(*buff)) {
    const VInt extra = bonus.m_isPercent ? buff->m_buffRealLastTime() * bonus.m_time : bonus.m_time;
    buff->SetBuffRealLastTime(buff->m_buffRealLastTime() + GetLastTimeByTime(extra, buff->m_kangXingType));
  }
  AddBuffToList(buff);
  buff->SetStartTime(startTime);
  buff->Execute(startTime != VInt::zero, true, false);
  UpdateAtOnce(*buff);
  DispatchCheckExeTriggerBuffWithGetBuffEvent(*buff);
}

void ActorBuffComponent::AddBuffToList(const Ptr<Buff>& buff) {
  m_buffList.add(buff);
  m_buffBaseDataList.add(buff->m_baseData);
  m_masks.Dirty();
  buff->TellStacks();
}

// ---- Meeting a buff that stands

bool ActorBuffComponent::MergeWithStanding(const Ptr<Buff>& buff) {
  const ResBuff& row = buff->Row();
  const BuffStackType stackType = GetBuffStackType(row.stacktype);
  for (const Ptr<Buff>& standing : walk(m_buffList)) {
    if (standing->IsOver()) continue;
    if (row.playershare != 1 && standing->m_sourceActor != buff->m_sourceActor) continue;
    // One that waits and one that works stand side by side, be it the copy that it has fired or another of its group.
    if (standing->m_isTriggerBuff() != buff->m_isTriggerBuff()) continue;
    if (standing->m_id == buff->m_id && stackType != BuffStackType::None) {
      ReplaceBuff(stackType, standing, buff);
      return true;
    }
    if (row.buffgroup > 0 && standing->Row().buffgroup == row.buffgroup) {
      HandleGroupBuff(standing, buff);
      return true;
    }
  }
  return false;
}

void ActorBuffComponent::ReplaceBuff(BuffStackType type, const Ptr<Buff>& standing, const Ptr<Buff>& buff) {
  using enum BuffStackType;
  if (type == BuffStackAndRefreshTime || type == BuffStackNotRefreshTime || type == RefreshTimeOnly)
    DispatchCheckExeTriggerBuffWithGetBuffEvent(*buff);

  if (type == BuffStackAndRefreshTime || type == RefreshTimeOnly) {
    if (type == BuffStackAndRefreshTime) standing->AddBuffStackCount(buff->m_buffStackCount());
    standing->Execute(type == RefreshTimeOnly, false, type == RefreshTimeOnly);
    standing->RefreshTime();
    return BuffDataMgr::Instance()->StoreBuff(buff);
  }
  if (type == None || type == Ignore) return BuffDataMgr::Instance()->StoreBuff(buff);

  // The new one takes the place, and for the interface the identity, of the standing one.
  if (type == BuffStackNotRefreshTime || type == ReplaceAndAddStackCount) {
    buff->AddBuffStackCount(standing->m_buffStackCount());
    buff->CloneFrom(standing);
  }
  buff->SetBuffSeq(standing->m_buffSeq());
  buff->SetStartTime(standing->m_startTime());
  if (type == ReplaceAndRefreshTime || type == ReplaceAndAddStackCount) buff->RefreshTime();
  RemoveBuff(standing);
  AddBuffToList(buff);
  buff->Execute(true, true, false);
}

void ActorBuffComponent::HandleGroupBuff(const Ptr<Buff>& standing, const Ptr<Buff>& buff) {
  const ResBuff& row = buff->Row();
  if (standing->Row().buffgrouplevel < row.buffgrouplevel)
    return ReplaceBuff(replacementBy(row.buffgroupstacktype), standing, buff);

  const GroupRule rule{row.buffgroupstacktype};
  if (rule == GroupRule::StackAndRefresh || rule == GroupRule::Stack) {
    DispatchCheckExeTriggerBuffWithGetBuffEvent(*buff);
    standing->AddBuffStackCount(1);
    standing->Restart(rule == GroupRule::StackAndRefresh);
  } else if (rule == GroupRule::Refresh) {
    DispatchCheckExeTriggerBuffWithGetBuffEvent(*buff);
    standing->RefreshTime();
  }
  BuffDataMgr::Instance()->StoreBuff(buff);
}

void ActorBuffComponent::DispatchCheckExeTriggerBuffWithGetBuffEvent(const Buff& buff) {
  if (GetOwner()) GetOwner()->SendActorComponentEvent(ActorGetBuffTriggerEvent(buff));
}

}  // namespace brelm
