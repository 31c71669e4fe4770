#include "combat/buffs/effects/AttributeEffects.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorFeatureRes.h"
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterCreatureTemplateMgr.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/SharedHolds.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/formula/ConditionalAttributeData.h"
#include "combat/damage/formula/ConditionalAttributeHelper.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "math/VInt.h"
#include "schema/enums/CreatureAttributeType.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/FightInfoKey.h"
#include "schema/tables/buffs.h"

namespace brelm {
namespace {

using AttributeColumn = CreatureAttributeValueType;

bool isDamageLimit(CreatureAttributeType type) {
  return type == CreatureAttributeType::GetDmgUpperLimit || type == CreatureAttributeType::GetDmgFloorLimit;
}

HeldValue holdOfLimit(CreatureAttributeType type) {
  return type == CreatureAttributeType::GetDmgUpperLimit ? HeldValue::DamageUpperLimit : HeldValue::DamageFloorLimit;
}

/// These have no lasting side, whatever the row says.
bool isAlwaysCurrent(CreatureAttributeType type) {
  using enum CreatureAttributeType;
  return type == CurrentHP || type == FeatureResCurrent || type == CurrentPeerless;
}

}  // namespace

void SourcedEffect::InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue) {
  BaseBuff::InitBuffData(actor, sourceActor, nValue);
  m_sourceMonsterData = sourceActor ? sourceActor->GetMonsterData() : nullptr;
}

void SourcedEffect::Release() {
  m_sourceMonsterData = nullptr;
  BaseBuff::Release();
}

std::optional<CreatureAttributeType> SourcedEffect::AttributeOf(int serverId, bool current) {
  const AttributeTypeMapData* entry = MonsterCreatureTemplateMgr::Instance()->GetAttributeTypeMapData(serverId);
  if (!entry || static_cast<int>(entry->m_attribType) < 0) return std::nullopt;
  return current ? GetAttributeSpecialType(entry->m_attribType) : entry->m_attribType;
}

void SourcedEffect::CreditKill() const {
  if (!m_sourceActor || !m_targetCreature) return;
  if (m_targetCreature->attackedComponent) m_targetCreature->attackedComponent->SetKiller(m_sourceActor);
  if (m_sourceActor->buffComponent)
    m_sourceActor->buffComponent->SendTriggerEvent(TriggerBuffType::KillType, {Fighter::ShapeOf(m_targetCreature)});
}

// ---- Attributes

void BuffAttributeChangeByType::InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue) {
  SourcedEffect::InitBuffData(actor, sourceActor, nValue);
  m_applied = VInt::zero;
  m_limit.reset();
}

void BuffAttributeChangeByType::Execute() {
  const auto type = AttributeOf(m_effectTypeValue, IsOnCurrentValue());
  if (!type || !Creature()) return;
  const VInt value = m_effectValue * m_needExecuteStackCount();
  if (value > VInt::zero) RecordBoost(*type, value);
  if (isDamageLimit(*type)) return HoldDamageLimit(*type, m_effectValue * m_buffStackCount);
  if (IsOnCurrentValue() || isAlwaysCurrent(*type))
    return ChangeCurrent(*type, *AttributeOf(m_effectTypeValue, false), value);
  AddLasting(*type, value);
}

void BuffAttributeChangeByType::LoseStacks() {
  const auto type = AttributeOf(m_effectTypeValue, false);
  if (!type || !Creature()) return;
  if (m_limit) HoldDamageLimit(*type, m_effectValue * m_buffStackCount);
  if (m_applied != VInt::zero) AddLasting(*type, m_effectValue * m_needExecuteStackCount());
}

void BuffAttributeChangeByType::EndExecute() {
  const auto type = AttributeOf(m_effectTypeValue, false);
  if (!type || !Creature()) return;
  if (m_applied != VInt::zero) ChangeLasting(*type, -std::exchange(m_applied, VInt::zero));
  if (std::exchange(m_limit, std::nullopt) && m_component()) LetGoOfDamageLimit(*type);
}

bool BuffAttributeChangeByType::IsRatioAttribute() const {
  using enum CreatureAttributeType;
  const AttributeTypeMapData& entry =
      *MonsterCreatureTemplateMgr::Instance()->GetAttributeTypeMapData(m_effectTypeValue);
  const List<CreatureAttributeType> neverRatios{MaxHP,      MaxBlockValue, PaBodyValue, StrDisabilityRes,
                                                VertigoRes, ElectricRes};
  return entry.m_serverAttribRatio != VInt::One && !neverRatios.contains(entry.m_attribType);
}

void BuffAttributeChangeByType::AddLasting(CreatureAttributeType type, VInt value) {
  // Converted before it is summed up, so that the end takes back exactly as much.
  const VInt change = IsRatioAttribute() && !IsRatio() ? value * Constants::VALUE_RATIO_VINT : value;
  m_applied += change;
  ChangeLasting(type, change);
}

void BuffAttributeChangeByType::ChangeLasting(CreatureAttributeType type, VInt value) const {
  using enum CreatureAttributeType;
  CreatureData& data = *Creature();
  const VInt before = data.GetTotal(type);
  ChangeAttributeCommon(type, value, IsRatioAttribute());
  const VInt after = data.GetTotal(type);

  if (type == MaxHP) {
    VInt health = VInt::Min(data.m_currentHPVint() / before, VInt::One) * after;
    // The share is coarse, and must not kill.
    if (data.m_currentHPVint() >= VInt::One) health = VInt::Max(health, VInt::One);
    data.SetCurrentHPVint(health);
    FightRecords::TellCardHealth(m_targetCreature);
  } else if (type == MaxBlockValue || type == PaBodyValue) {
    const CreatureAttributeType current = GetAttributeSpecialType(type);
    data.SetValueOnly(current, AttributeColumn::Total,
                      VInt::Clamp(data.GetTotal(current) + after - before, VInt::zero, after));
  }
}

void BuffAttributeChangeByType::ChangeAttributeCommon(CreatureAttributeType type, VInt value,
                                                      bool isRatioAttribute) const {
  Creature()->AddAttrValue(
      type, IsRatio() && !isRatioAttribute ? AttributeColumn::BuffScale : AttributeColumn::BuffEffect, value);
  Announce(type, VInt::Abs(value) * (m_effectValue < VInt::zero ? -1 : 1));
}

void BuffAttributeChangeByType::ChangeCurrent(CreatureAttributeType type, CreatureAttributeType base,
                                              VInt value) const {
  using enum CreatureAttributeType;
  CreatureData& data = *Creature();
  const VInt share = IsRatio() ? value : value * Constants::VALUE_RATIO_VINT;
  switch (type) {
    case CurrentHP:
      return ChangeCurrentHP(value);
    case StrDisabilityRes:
      return data.SetVnStrDisabilityReduce(data.m_vnStrDisabilityReduce() + share);
    case VertigoRes:
      return data.SetVnVertigoReduce(data.m_vnVertigoReduce() + share);
    case ElectricRes:
      return data.SetVnElectricReduce(data.m_vnElectricReduce() + share);
    case FeatureResCurrent:
      return Attributes()->FeatureRes().OnValueChange(value);
    case CurrentPeerless:
      if (m_targetCreature->RageComponent)
        m_targetCreature->RageComponent->AddRageValue(IsRatio() ? value * data.m_maxPeerless() : value);
      return;
    default:
      if (IsRatioAttribute()) value = share;
      data.SetValueOnly(type, AttributeColumn::Total, VInt::Min(data.GetTotal(base), data.GetTotal(type) + value));
      Announce(type, value);
  }
}

void BuffAttributeChangeByType::Announce(CreatureAttributeType type, VInt value) const {
  if (type == CreatureAttributeType::MaxHP)
    EventSys::AddEvent(EEventType::CardActorMaxHPChange, m_targetCreature.get(), box(value.scalar()));
  if (type == CreatureAttributeType::MoveSpeedAdd)
    EventSys::AddEvent(EEventType::CardMoveSpeedAdd, m_targetCreature.get(), box(value.scalar()));
  if (type == CreatureAttributeType::BlockValue) Attributes()->RefreshSucBlock(false);
}

void BuffAttributeChangeByType::HoldDamageLimit(CreatureAttributeType type, VInt value) {
  if (!m_component()) return;
  if (!m_limit) m_component()->Holds().Take(holdOfLimit(type), Creature()->GetTotal(type));
  m_limit = IsRatio() ? Creature()->m_maxHP() * value : value;
  Creature()->SetValueOnly(type, AttributeColumn::Total, *m_limit);
}

void BuffAttributeChangeByType::LetGoOfDamageLimit(CreatureAttributeType type) {
  std::optional<VInt> limit = m_component()->Holds().LetGo(holdOfLimit(type));
  if (!limit) {
    // That of the newest effect that still holds one.
    for (const Ptr<Buff>& buff : m_component()->BuffList()) {
      for (const Ptr<BaseBuff>& effect : buff->m_buffEffectList()) {
        const auto other = as<BuffAttributeChangeByType>(effect);
        if (other && other->m_limit && AttributeOf(other->m_effectTypeValue, false) == type) limit = other->m_limit;
      }
    }
  }
  if (limit) Creature()->SetValueOnly(type, AttributeColumn::Total, *limit);
}

void BuffAttributeChangeByType::ChangeCurrentHP(VInt value) const {
  SceneActor* target = m_targetCreature;
  const int64_t before = Fighter::Health(target), most = Fighter::WholePoints(Creature()->m_maxHP()),
                least = Attributes()->MinHP();
  if (!m_sourceMonsterData || before < 1 || (value < VInt::zero && Fighter::IsDriving(target))) return;
  const VInt change = IsRatio() ? value * most : value;
  const int64_t after = std::max(least, std::min(most, Fighter::WholePoints(VInt(before) + change)));
  const int64_t trueDamage = before - after;
  if (const CardActor* card = Fighter::AsMyCard(target); card && change > VInt::zero && Fighter::IsMine(m_sourceActor))
    FightRecords::RecordSeries(FightInfoKey::MilitaryUseHpBotCount, *card, change.scalarD());

  Creature()->SetCurrentHP(after);
  if (after < 1) CreditKill();
  FightRecords::TellCardHealth(target);
  if (const NPCActor* npc = Fighter::AsNpc(target); npc && npc->CheckIsEliteOrBoss())
    GameActorMgr::Instance()->NotifyUIMsgUpdateBossHpByBuff(target);
  if (trueDamage != 0 && (Fighter::WantsPopups(target) || Fighter::WantsPopups(m_sourceActor)))
    FightRecords::PopUp(target, FightRecords::BuffPopup(trueDamage, trueDamage < 0));
  if (trueDamage > 0) FightRecords::RecordHealthLoss(m_sourceActor, target, trueDamage);
  if (trueDamage < 0 && Fighter::AsCard(m_sourceActor)) FightRecords::RecordHealing(m_sourceActor, target, -trueDamage);
  LockStep::Log(target->m_uniqueID, " BuffChangeCurrentHP value:", trueDamage, " curHP:", after, " minHP:", least);
}

void BuffAttributeChangeByType::RecordBoost(CreatureAttributeType type, VInt value) const {
  constexpr double kEndless = 9999999;
  // Each has three keys in a row: count, greatest percentage, longest time.
  constexpr std::pair<CreatureAttributeType, int> kFirstKeys[] = {{CreatureAttributeType::PhysicalAttack, 0},
                                                                  {CreatureAttributeType::Defense, 3},
                                                                  {CreatureAttributeType::MoveSpeedAdd, 6}};
  for (const auto& [boosted, offset] : kFirstKeys) {
    if (boosted != type) continue;
    const auto key = [first = static_cast<int>(FightInfoKey::MilitaryAtkBuffCount) + offset](int index) {
      return static_cast<FightInfoKey>(first + index);
    };
    FightInfoReportHelper& report = *FightInfoReportHelper::Instance();
    report.AddReportDataValue(key(0), 1);
    if (IsRatio()) report.UpdateForMaxValue(key(1), (value * 100).scalar());
    report.UpdateForMaxValue(key(2), IsForever() ? kEndless : m_duration.scalar());
  }
}

// ---- Conditional corrections and the feature gauge

void BuffConditionalAttributeChange::InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue) {
  BaseBuff::InitBuffData(actor, sourceActor, nValue);
  m_conditionAttribID.reset();
}

void BuffConditionalAttributeChange::Execute() {
  ConditionalAttributeData& store = *Attributes()->m_conditionalAttribs;
  const VInt amount = m_effectValue * m_buffStackCount;
  if (m_conditionAttribID) return store.SetValue(*m_conditionAttribID, amount);

  List<int> members;
  uint64_t mask = 0;
  for (const int member : Row().effectType | std::views::drop(1)) {
    if (member <= 0) continue;
    members.add(member);
    mask |= uint64_t{1} << (member % 64);
  }
  const ConditionalAttributeType type{m_effectTypeValue};
  const ConditionalAttributeCheckType check = ConditionalAttributeHelper::GetCheckType(type);
  const int64_t parameter = check == ConditionalAttributeCheckType::Mask ? static_cast<int64_t>(mask) : TypeParam(1);
  m_conditionAttribID = check == ConditionalAttributeCheckType::Contains
                            ? store.AddValue(type, members, Row().effectCondition, amount)
                            : store.AddValue(type, parameter, Row().effectCondition, amount);
}

void BuffConditionalAttributeChange::EndExecute() {
  if (const auto id = std::exchange(m_conditionAttribID, std::nullopt))
    Attributes()->m_conditionalAttribs->RemoveValue(*id);
}

void BuffChangeFeature::Execute() {
  Attributes()->FeatureRes().SetFeatureType(m_effectTypeValue, m_effectValue.scalari());
}

}  // namespace brelm
