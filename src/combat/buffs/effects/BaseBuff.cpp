#include "combat/buffs/effects/BaseBuff.h"

#include <limits>
#include <string>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/CreatureData.h"
#include "actors/states/ActorStateType.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/CBuffEffect.h"
#include "combat/buffs/effects/BuffDisplay.h"
#include "combat/buffs/effects/BuffScreen.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/ExSkillFormulaMgr.h"
#include "core/settings/Constants.h"
#include "core/time/ActorClock.h"
#include "lua/CLuaSystemManager.h"
#include "math/VInt.h"
#include "schema/enums/BuffEffectType.h"
#include "schema/tables/buffs.h"

namespace brelm {

BaseBuff::BaseBuff() = default;
BaseBuff::~BaseBuff() = default;

// ---- What it is

const ResBuffEffect& BaseBuff::Row() const { return *m_resBuffEffect; }
int BaseBuff::m_id() const { return m_ownBuff->m_id; }
int BaseBuff::m_buffSeq() const { return m_ownBuff->m_buffSeq(); }
int BaseBuff::m_BuffEffectId() const { return Row().ID; }
BuffEffectType BaseBuff::m_effectValueType() const { return static_cast<BuffEffectType>(Row().effectKind); }
int BaseBuff::TypeParam(int index) const { return ElementOrZero(Row().effectType, index); }
bool BaseBuff::OutlivesBuff() const { return Row().interrelatebufftime == 2; }
bool BaseBuff::IsRatio() const { return Row().effectChangeType == 0; }
VInt BaseBuff::GetEffectValueFromType(VInt value) const {
  return IsRatio() ? value * Constants::VALUE_RATIO_VINT : value;
}
int BaseBuff::RowNumber() const { return GetEffectValueFromType(ElementOrZero(Row().effectValue, 0)).scalari(); }
ActorBuffComponent* BaseBuff::m_component() const { return m_container; }
BuffDisplay& BaseBuff::Display() const { return *m_display; }
ActorAttributeComponent* BaseBuff::Attributes() const {
  return m_targetCreature ? m_targetCreature->attributeComponent.get() : nullptr;
}
CreatureData* BaseBuff::Creature() const {
  return m_targetCreature ? m_targetCreature->GetCreatureData().get() : nullptr;
}

// ---- A life

void BaseBuff::InitBuffRes(Buff& ownBuff, const Ptr<ResBuffEffect>& effectRes) {
  m_ownBuff = &ownBuff;
  m_resBuffEffect = effectRes;
  m_effectTypeValue = TypeParam(0);
  m_intervalTime = FromThousandths(Row().intervalTime);
  m_delayTime = FromThousandths(Row().delayTime);
  m_duration = CBuffEffect::DurationOf(Row());
  m_display = make<BuffDisplay>(*this, ownBuff.Row());
  ComputeValues(0);
}

void BaseBuff::InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue) {
  m_targetCreature = actor;
  m_sourceActor = sourceActor;
  m_container = actor ? actor->buffComponent.get() : nullptr;
  IsEnd = m_isApplied = false;
  m_isDelayEnd = true;
  m_startTime = VInt::zero;
  m_lastExecution.reset();
  m_buffStackCount = m_ownBuff->m_buffStackCount();
  m_executedStackCount = 0;
  m_display->Reset();

  m_duration = CBuffEffect::DurationOf(Row());
  if (!IsForever() && m_container) m_duration = m_container->GetLastTimeByTime(m_duration, m_ownBuff->m_kangXingType);
  if (nValue != std::numeric_limits<int>::min()) ComputeValues(nValue);
}

void BaseBuff::ComputeValues(int nValue) {
  m_nValue = nValue;
  m_effectValueList.clear();
  for (int i = 0; i < Row().effectValue.count(); ++i) {
    VInt value = Row().effectValue[i];
    if (const int formula = ElementOrZero(Row().effectValueformula, i); nValue != 0 && formula != 0)
      value = ExSkillFormulaMgr::GetExSkillFormulaValue(formula, nValue, value) + VInt(CardBonus(formula));
    m_effectValueList.add(GetEffectValueFromType(value));
  }
  m_effectValue = ValueAt(0);
  m_effectRadio = m_effectValueList.empty() ? VInt::One : m_effectValue;
}

int BaseBuff::CardBonus(int formulaId) const {
  const auto* card =
      m_targetCreature ? dynamic_cast<CreateCardParam*>(m_targetCreature->GetCreateActorParamData().get()) : nullptr;
  if (!card || card->m_cardID <= 0) return 0;
  const auto& ask = CLuaSystemManager::Instance()->GetLuaSysFunction<int(const std::string&)>("CardRakaiSys",
                                                                                              "GetCacheCardRakaiInfo");
  return ask ? ask(concat(card->m_rid, ",", card->m_cardID, ",", formulaId)) : 0;
}

void BaseBuff::BaseStart() { m_startTime = ActorClock::Now(); }

void BaseBuff::ReStart(bool clearExecutedCount) {
  m_startTime = ActorClock::Now();
  m_lastExecution.reset();
  if (clearExecutedCount) m_executedStackCount = 0;
  IsEnd = false;
  m_display->SetStartTime(m_startTime);
}

void BaseBuff::Release() {
  m_display->HandelEndEffect();
  BuffScreen::Shared().EndAll(*this);
  m_targetCreature = m_sourceActor = nullptr;
  m_container = nullptr;
}

// ---- A tick

void BaseBuff::UpdateDelayExecute() {
  m_isDelayEnd = ActorClock::Now() - m_startTime >= m_delayTime;
  m_display->UpdateTint();
}

void BaseBuff::UpdateExecute() {
  const VInt now = ActorClock::Now();
  if (m_lastExecution && (m_intervalTime == VInt::zero || now - *m_lastExecution < m_intervalTime)) return;
  m_lastExecution = now;
  BaseEffectExecute();
}

void BaseBuff::BaseEffectExecute() {
  if (IsEnd || !Attributes()) return;
  m_display->ShowLooks();
  const int stacks = m_buffStackCount;
  if (m_needExecuteStackCount() != 0) {
    m_needExecuteStackCount() > 0 ? Execute() : LoseStacks();
    if (m_isShowFx && !IsEnd) m_display->UpdateBuffEffectState();
  }
  m_executedStackCount = stacks;
  m_isApplied = true;
  // It has brought about its own end before it had anything to take back.
  if (IsEnd) TakeBack();
}

void BaseBuff::UpdateEndExecute() {
  if (IsForever()) return;
  if (Fighter::IsInState(m_targetCreature, ActorStateType::Dead) ||
      ActorClock::Now() - m_startTime >= m_duration + m_delayTime)
    RequestEndExecute(false);
}

void BaseBuff::RequestEndExecute(bool ownerBuffEnd) {
  if (ownerBuffEnd) m_display->HandelEndEffect();
  if (IsEnd) return;
  if (!Attributes()) return Log::error("buff end target is null!");
  IsEnd = true;
  TakeBack();
  m_display->EndTint();
}

void BaseBuff::TakeBack() {
  if (!std::exchange(m_isApplied, false)) return;
  m_executedStackCount = 0;
  if (!Attributes()) return;
  EndExecute();
  m_display->EndLooks();
}

}  // namespace brelm
