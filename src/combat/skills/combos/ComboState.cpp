/*
 * Holds what one actor's next combo depends on and answers the questions that combo conditions
 * ask. The chain of keys, the previous combo and the forced move type are public and set from
 * outside; cooldowns are kept here as end times on the actor clock. Most other answers are read
 * from the actor's components when asked, so they are not stored and cannot go stale. Costs are
 * tested by IsAttributeValueEnough and paid or returned by ChangeAttributeByCondition, which reads
 * the amounts from the conditions of the combo row.
 */
#include "combat/skills/combos/ComboState.h"

#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/MonsterCreatureTemplateMgr.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/skills/ActiveSkillData.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "core/events/EventSys.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

// Assigning a fresh object also drops the cooldowns and the previous combo. Null is allowed: the
// methods that read the actor test for it.
void ComboState::Init(SceneActor* actor) {
  *this = {};
  m_sceneActor = actor;
}

// An empty chain returns at once, so the forced move type is then left alone. The previous combo
// and the cooldowns survive in either case.
void ComboState::ClearState() {
  if (m_skillKeyInputChain.empty()) return;
  if (LockStepRoles::IsHeroHere(m_sceneActor)) EventSys::AddEventNow(EEventType::ClearSkillCombo);
  m_froceSetMoveType = EMoveType::None;
  m_skillKeyInputChain.clear();
}

// ---- Cooldowns

void ComboState::AddComboCD(const std::string& key, VInt duration) {
  // Replaces an earlier end, even a later one.
  m_comboCDTimeDic[key] = ActorClock::Now() + duration;
}

// Ended cooldowns stay in the dictionary and are told apart by their time alone. With an end at 13
// the key is still blocked at 13 and free just after.
bool ComboState::IsComboInCD(const std::string& key) const {
  const VInt* end = m_comboCDTimeDic.get(key);
  return end && ActorClock::Now() <= *end;
}

VInt ComboState::GetComboCD(const std::string& key) const { return m_comboCDTimeDic.valueOr(key, VInt::zero); }

// ---- The actor

EMoveType ComboState::m_ActorMoveType() const {
  if (LockStep::IsOn()) return m_froceSetMoveType;
  return m_sceneActor ? m_sceneActor->attributeComponent->m_moveData.m_moveType() : EMoveType::None;
}

bool ComboState::m_actorOnMount() const {
  return m_sceneActor && m_sceneActor->viewComponent && m_sceneActor->viewComponent->m_isOnMount();
}

bool ComboState::m_actorIsHero() const { return m_sceneActor && m_sceneActor->m_isHero(); }

// In lockstep the team is found through the card's Rid, so each player's card gets its own team;
// one without a positive Rid gets an empty list.
List<CardActor*> ComboState::Team() const {
  const BattleTeamMgr& teams = *BattleTeamMgr::Instance();
  if (!LockStep::IsOn()) return m_actorIsHero() ? teams.GetFightCards() : List<CardActor*>();
  const auto* card = dynamic_cast<const CardActor*>(m_sceneActor);
  return card && card->Rid() > 0 ? teams.GetFightCards(card->Rid()) : List<CardActor*>();
}

int ComboState::m_cardID() const {
  const auto* card = dynamic_cast<const CardActor*>(m_sceneActor);
  return card ? card->m_cardID : -1;
}

// Missing data counts as active: only a level table that gives the site a level of 0 or less locks
// it.
bool ComboState::IsSkillActive(int site) const {
  if (!m_sceneActor || !m_sceneActor->GetMonsterData()) return true;
  const Ptr<ActiveSkillData>& levels = m_sceneActor->GetMonsterData()->m_activeSkillData;
  return !levels || levels->GetSkillLevelBySite(site) > 0;
}

bool ComboState::IsConstainsBuff(int buffID) const {
  return m_sceneActor && m_sceneActor->buffComponent && m_sceneActor->buffComponent->Constains(buffID);
}

// ---- Costs

int ComboState::GetAttributeType(int serverAttributeID) {
  // The server's number leads to an attribute, and GetAttributeSpecialType to the one that holds
  // its present value. ChangeAttribute uses the first as the upper limit of the second.
  const auto* attribute = MonsterCreatureTemplateMgr::Instance()->GetAttributeTypeMapData(serverAttributeID);
  return attribute ? static_cast<int>(GetAttributeSpecialType(attribute->m_attribType)) : -1;
}

// Having exactly the amount is enough: 30 covers a cost of 30. Incomplete parameters and unknown
// attributes fail the test.
bool ComboState::IsAttributeValueEnough(const List<int32_t>& parameters) const {
  if (parameters.count() < 2 || !m_sceneActor || !m_sceneActor->GetMonsterData()) return false;
  const int number = GetAttributeType(parameters[0]);
  if (number < 0) return false;
  const auto type = static_cast<CreatureAttributeType>(number);
  // While block recovers it cannot be spent, however much there is.
  if (type == CreatureAttributeType::BlockValue && m_sceneActor->attributeComponent->IsRecoveringBlock()) return false;
  return m_sceneActor->GetMonsterData()->GetTotal(type) >= VInt(parameters[1]);
}

// Paying and giving back walk the same conditions with opposite signs, so a cost of 30 becomes -30
// or +30. Whether the actor can afford it is not tested here.
void ComboState::ChangeAttributeByCondition(const RowID& combo, bool consume) {
  if (!m_sceneActor || !m_sceneActor->GetMonsterData()) return;
  const Ptr<ResCombo> row = TableHelper::GetResCombo(combo.ID, combo.ComboID);
  if (!row) return;
  const int sign = consume ? -1 : 1;
  for (const Ptr<ResComboCondition>& condition : row->condition) {
    const List<int32_t>& numbers = condition->intParam;
    if (condition->type == ComboConditionType::AttributeValue && numbers.count() >= 2)
      ChangeAttribute(numbers[0], VInt(numbers[1] * sign));
    if (condition->type == ComboConditionType::CombineSkillRage && !numbers.empty())
      CombineSkillMgr::Instance()->ChangeCombineSkillRage(numbers[0] * sign, false);
  }
}

// Relies on ChangeAttributeByCondition having found an actor with monster data.
void ComboState::ChangeAttribute(int serverAttributeID, VInt change) {
  const auto* attribute = MonsterCreatureTemplateMgr::Instance()->GetAttributeTypeMapData(serverAttributeID);
  if (!attribute) return;
  MonsterData& data = *m_sceneActor->GetMonsterData();
  const CreatureAttributeType current = GetAttributeSpecialType(attribute->m_attribType);
  const VInt before = data.GetTotal(current);
  // Taking stops at 0 and giving stops at the attribute's total: 80 + 30 with a total of 100 gives
  // 100.
  const VInt after = change < VInt::zero ? VInt::Max(before + change, VInt::zero)
                                         : VInt::Min(before + change, data.GetTotal(attribute->m_attribType));
  data.SetAttrValue(current, CreatureAttributeValueType::Total, after);
  // Sends the real change after the limits, which in that example is 20 and not 30.
  if (current == CreatureAttributeType::CurrentPeerless && m_sceneActor->RageComponent)
    m_sceneActor->RageComponent->SendPeerlessValueChangeEvent(after - before);
  if (current == CreatureAttributeType::BlockValue) m_sceneActor->attributeComponent->RefreshSucBlock(true);
}

}  // namespace brelm
