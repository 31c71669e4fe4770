#include "combat/buffs/Buff.h"

#include <algorithm>
#include <ranges>
#include <string>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/kinds/NPCActor.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/BuffBaseData.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/conditions/BuffConditionBase.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/buffs/effects/BuffDisplay.h"
#include "combat/buffs/effects/BuffFactory.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/ExSkillFormulaMgr.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "math/VInt.h"
#include "records/RecordClass.h"
#include "schema/enums/EEventType.h"
#include "schema/tables/buffs.h"
#include "tables/TableHelper.h"
#include "ui/hud/DamagePopupInfo.h"

namespace brelm {
namespace {

constexpr char kDefaultBuffPopColor[] = "C9FFABFF,31B452FF,123E33FF";

VInt buffClock() { return GameActorMgr::m_fActorTime(); }

}  // namespace

Buff::Buff(int seq) { SetBuffSeq(seq); }
Buff::~Buff() = default;

// ---- The row

const ResBuff& Buff::Row() const {
  struct Missing {
    const Ptr<ResBuff> row = make<ResBuff>();
  };
  return m_resBuff ? *m_resBuff : *processState<Missing>().row;
}

bool Buff::m_isDeathRemoveBuff() const { return Row().DeathRemove == 1; }
int Buff::ConditionTypeOf(const ResBuff& row) { return row.condition.empty() ? 0 : row.condition[0]->type; }
bool Buff::IsAreaMode() const {
  return TriggerBuffType{ConditionTypeOf(Row())} == TriggerBuffType::Area && LockStep::IsOn();
}
bool Buff::HasOtherTargets(const ResBuff& row) {
  return std::ranges::any_of(row.effecttarget, [](int target) {
    return BuffTargetType{target} != BuffTargetType::BTT_None && BuffTargetType{target} != BuffTargetType::BTT_Self;
  });
}

// ---- What it is to its carrier

int Buff::m_buffKind() const { return OnlyHandsOn() ? kNoKind : Row().buffkind; }
const List<int>& Buff::m_buffTypeList() const {
  struct None {
    const List<int> types;
  };
  return OnlyHandsOn() ? processState<None>().types : Row().bufftype;
}

// ---- A life

void Buff::Init(int seq, int buffId, const ActorBuffAddEvent& add, int nValue) {
  m_id = m_baseData->m_id = buffId;
  m_resBuff = TableHelper::GetResBuff(buffId);
  if (!m_resBuff) return;
  m_maxBuffStackCount = Row().buffpile;
  m_cooldown = FromThousandths(Row().cooldown);
  m_interval = FromThousandths(Row().interval);

  buffEffectList.clear();
  for (const int effectId : Row().buffEffect) {
    if (const Ptr<BaseBuff> effect = effectId != 0 ? BuffFactory::GetBuffByType(*this, effectId) : nullptr)
      buffEffectList.add(effect);
  }
  if (!buffEffectList.empty()) buffEffectList[0]->m_isShowFx = buffEffectList[0]->Display().HasFx();
  if (add.m_buffId != 0) AttachPlayerData(seq, add, nValue, true);
}

void Buff::AttachPlayerData(int seq, const ActorBuffAddEvent& add, int nValue, bool forceSet) {
  if (!m_resBuff) return;
  SetBuffSeq(seq);
  m_targetActor = add.m_targetActor;
  m_sourceActor = add.m_sourceActor ? add.m_sourceActor : add.m_targetActor;
  m_overwriteEffectRate = add.m_effectRate;
  SetBuffStackCount(add.m_buffStackCount + 1);
  SetStartTime(VInt::zero);
  m_areaPhase = AreaPhase::Watching;
  m_areaReportedOn = 0;
  m_cycleStart.reset();
  AttachCondition(add.m_isTriggerRun);

  if (forceSet || m_exValue != nValue) {
    m_exValue = nValue;
    m_resEffectRate = ExSkillFormulaMgr::GetExSkillFormulaValue(Row().effectRateformula, nValue, Row().effectRate);
    m_buffLastTime = ExSkillFormulaMgr::GetExSkillFormulaValue(Row().Lasttimeformula, nValue, Row().Lasttime) *
                     Constants::VALUE_RATIO_VINT;
  }
  m_kangXingType = ActorBuffComponent::GetBuffKangXingTypeByBuff(m_buffTypeList());
  const VInt duration = add.m_duration != VInt::zero ? add.m_duration : m_buffLastTime;
  ActorBuffComponent* container = m_targetActor ? m_targetActor->buffComponent.get() : nullptr;
  SetBuffRealLastTime(container ? container->GetLastTimeByTime(duration, m_kangXingType) : duration);

  for (const Ptr<BaseBuff>& effect : buffEffectList) effect->InitBuffData(m_targetActor, m_sourceActor, nValue);
}

void Buff::AttachCondition(bool isTriggerRun) {
  if (!isTriggerRun && !m_buffCondition)
    m_buffCondition = BuffConditionFactory::GetBuffConditionByType(*this, ConditionTypeOf(Row()));
  m_waitsForCondition = !isTriggerRun && m_buffCondition && m_targetActor;
  m_phase = FirstPhase();
  if (m_waitsForCondition) m_buffCondition->Init();
}

void Buff::Execute(bool ignoreStartTime, bool InitBuffUI, bool ignoreIntervalStartTime) {
  if (!ignoreStartTime) SetStartTime(buffClock());
  MarkResistanceClass();
  if (!ignoreIntervalStartTime) m_cycleStart.reset();
  for (const Ptr<BaseBuff>& effect : buffEffectList) {
    if (!ignoreStartTime) {
      effect->BaseStart();
      SetStartTime(effect->m_startTime);
    } else if (effect->m_startTime == VInt::zero) {
      effect->m_startTime = m_start;
    }
  }
  if (InitBuffUI) TellInterface(EEventType::UI_Msg_InitBuff);
}

void Buff::Restart(bool resetStartTime) {
  if (resetStartTime) SetStartTime(buffClock());
  m_phase = FirstPhase();
  m_cycleStart.reset();
  for (const Ptr<BaseBuff>& effect : buffEffectList) effect->ReStart(false);
  TellInterface(EEventType::UI_Msg_InitBuff);
}

void Buff::Finish(Phase phase) {
  const bool wasOver = IsOver();
  m_phase = std::max(m_phase, phase);
  if (!wasOver) MarkResistanceClass();
  m_noticeUpdateBuff = false;
  for (const Ptr<BaseBuff>& effect : buffEffectList | std::views::reverse) {
    if (IsRemoved() || !effect->OutlivesBuff()) effect->RequestEndExecute(true);
  }
  if (!wasOver) TellInterface(EEventType::UI_Msg_RemoveBuff);
}

void Buff::Release() {
  if (m_buffCondition) m_buffCondition->Release();
  for (const Ptr<BaseBuff>& effect : buffEffectList) effect->Release();
  m_phase = Phase::Removed;
  m_targetActor = m_sourceActor = nullptr;
}

// ---- How it stands

VInt Buff::Age() const { return buffClock() - m_start; }
bool Buff::IsExecuting() const { return std::ranges::any_of(buffEffectList, &BaseBuff::IsApplied); }

bool Buff::HasDelayedEffect() const {
  return m_phase == Phase::Working && std::ranges::any_of(buffEffectList, [](const Ptr<BaseBuff>& effect) {
           return !effect->IsEnd && !effect->m_isDelayEnd;
         });
}

// ---- A tick

int Buff::Update() {
  if (m_isEnd()) return 0;
  const bool isLast = HasRunOut() && !IsOver();
  int forOthers = 0;
  if (!IsOver() && !CheckIsInterval() && !HasDelayedEffect()) {
    if (!m_waitsForCondition) {
      if (m_interval > VInt::zero) StartCycle();
    } else if (ShallFire()) {
      forOthers = Fire();
    }
  }
  UpdateEffects();
  if (std::exchange(m_noticeUpdateBuff, false)) TellInterface(EEventType::UI_Msg_UpdateBuff);
  if (isLast) Finish(Phase::Ended);
  return forOthers;
}

bool Buff::ShallFire() {
  if (m_areaPhase == AreaPhase::Fired) return false;
  const bool holds = m_buffCondition->IsUsable() && m_buffCondition->Check();
  if (!IsAreaMode()) return holds;
  // Every client has counted just now, also the one that has reported.
  const bool isConfirmed = m_areaPhase == AreaPhase::Confirmed;
  m_areaPhase = isConfirmed ? AreaPhase::Fired : holds ? AreaPhase::Reached : AreaPhase::Watching;
  return isConfirmed;
}

bool Buff::ConfirmArea() {
  if (!m_waitsForCondition || IsOver() || m_areaPhase >= AreaPhase::Confirmed) return false;
  m_areaPhase = AreaPhase::Confirmed;
  return true;
}

int Buff::Fire() {
  const int stacks = std::max({m_buffStackCount(), m_buffCondition->ProposedStackCount(), 1});
  if (OnlyHandsOn()) {
    m_cycleStart = buffClock();
    return stacks;
  }
  if (!Row().effecttarget.contains(static_cast<int>(BuffTargetType::BTT_Self))) return 0;
  for (const Ptr<BaseBuff>& effect : buffEffectList) effect->m_buffStackCount = stacks;
  StartCycle();
  return 0;
}

void Buff::StartCycle() {
  m_phase = Phase::Working;
  m_cycleStart = buffClock();
  for (const Ptr<BaseBuff>& effect : buffEffectList | std::views::reverse) {
    // What runs out now must not add up with its next run. Its end may bring about that of the buff.
    if (effect->IsApplied()) effect->UpdateEndExecute();
    if (IsOver()) return;
    effect->ReStart(true);
  }
}

void Buff::UpdateEffects() {
  for (const Ptr<BaseBuff>& effect : buffEffectList | std::views::reverse) {
    if (effect->IsEnd) continue;
    if (m_phase != Phase::Waiting) {
      effect->UpdateDelayExecute();
      if (effect->m_isDelayEnd) effect->UpdateExecute();
    }
    effect->UpdateEndExecute();
  }
  if (m_phase == Phase::Working && !HasDelayedEffect()) m_phase = FirstPhase();
}

void Buff::TriggerBuff(int buffStackCount) {
  if (!m_targetActor) return;
  m_targetActor->HandleAddTargetBuff({.m_targetActor = m_targetActor,
                                      .m_sourceActor = m_sourceActor,
                                      .m_buffId = m_id,
                                      .m_isTriggerRun = true,
                                      .m_buffStackCount = buffStackCount - 1});
}

// ---- Stacks and time

void Buff::SetBuffStackCount(int count) {
  m_stackCount = m_baseData->m_buffStackCount = m_maxBuffStackCount > 0 ? std::min(count, m_maxBuffStackCount) : count;
  m_noticeUpdateBuff = true;
}

void Buff::AddBuffStackCount(int num) {
  const int before = m_buffStackCount();
  SetBuffStackCount(std::max(before + num, 0));
  if (m_buffStackCount() < 1 || IsOver()) return;
  if (m_buffStackCount() > before) TellStacks();
  for (const Ptr<BaseBuff>& effect : buffEffectList) {
    effect->m_buffStackCount = m_buffStackCount();
    // What has run out does not come back with fewer stacks.
    if (num >= 0 || !effect->IsEnd) effect->ReStart(false);
  }
}

void Buff::TellStacks() const { EventSys::AddEvent(EEventType::AddBuff, m_targetActor.get(), box(m_id)); }

void Buff::SetStartTime(VInt time) {
  m_start = time;
  m_baseData->m_startTime = time.scalar();
  m_noticeUpdateBuff = true;
}

void Buff::SetBuffRealLastTime(VInt time) {
  m_lastTime = time;
  m_baseData->m_buffLastTime = time.scalar();
  m_noticeUpdateBuff = true;
}

void Buff::CloneFrom(const Ptr<Buff>& old) {
  if (!old) return;
  SetBuffSeq(old->m_buffSeq());
  SetStartTime(old->m_start);
  for (const Ptr<BaseBuff>& effect : buffEffectList) {
    for (const Ptr<BaseBuff>& other : old->buffEffectList) {
      if (other->m_BuffEffectId() == effect->m_BuffEffectId()) effect->m_startTime = other->m_startTime;
    }
  }
}

void Buff::RefreshTime() {
  SetStartTime(buffClock());
  for (const Ptr<BaseBuff>& effect : buffEffectList) effect->m_startTime = m_start;
}

bool Buff::CheckIsInterval() const { return m_cycleStart && buffClock() - *m_cycleStart < m_interval; }

int Buff::StartFrameSeq() const {
  constexpr VInt kTick = VInt::Raw(333);
  if (m_start == VInt::zero) return -1;
  return std::max(0, LockStep::ServerFrame() - ((buffClock() - m_start) / kTick).scalari());
}

void Buff::MarkResistanceClass() const {
  if (!m_targetActor || !m_targetActor->attributeComponent || !m_targetActor->buffComponent) return;
  const bool runs = std::ranges::any_of(m_targetActor->buffComponent->BuffList(), [this](const Ptr<Buff>& buff) {
    return buff->m_kangXingType == m_kangXingType && !buff->IsOver();
  });
  m_targetActor->attributeComponent->AddBuffKangXingType(m_kangXingType, !runs);
}

// ---- What is seen

void Buff::ResumeEffect() {
  for (const Ptr<BaseBuff>& effect : buffEffectList) effect->Display().ResumeEffect();
}

void Buff::showBuffTips() const {
  const SharedLogic::ForTheView onlySeen;
  if (Row().tipText.empty() || !Fighter::WantsPopups(m_targetActor)) return;
  const Ptr<DamagePopupInfo> tip = FightRecords::TextPopup(Row().tipText.str());
  tip->buffPopColor =
      List<std::string>(splitText(Row().tipTextColor.empty() ? kDefaultBuffPopColor : Row().tipTextColor.str(), ","));
  EventSys::AddEventNow(EEventType::UI_Msg_UpdateDamagePopup, GameActorMgr::Instance()->GetHero(), tip);
}

void Buff::TellInterface(EEventType event) const {
  const NPCActor* npc = Fighter::AsNpc(m_targetActor);
  if (m_targetActor && !(npc && npc->CheckIsNormalMonster()))
    EventSys::AddEventNow(event, m_baseData, m_targetActor.get());
}

}  // namespace brelm
