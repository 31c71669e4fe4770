/*
 * Builds and swaps the set of skills that an actor can cast, and answers which combo rows belong
 * to a key. InitData takes a set for the actor's weapon from SkillSys, may prepare its combos in
 * advance, and then attaches the card's tactic and equipment combos. Every change of
 * m_actorSkillInfo goes through ReplaceSkillSet, which hands the old set back to SkillSys. Extra
 * skills are kept elsewhere, as buffs and adjustments on the owner, so replacing the set does not
 * remove them; ChangeTacticCombo has to do that itself.
 */
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "ai/ActorBehaviorTools.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/damage/DamageTrigger.h"
#include "combat/skills/ActiveSkillData.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/adjustments/SkillAdjustData.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/combos/SkillSys.h"
#include "core/events/EventSys.h"
#include "engine/base/SharedLogic.h"
#include "engine/script/ScriptTable.h"
#include "lua/CacheLuaVariable.h"
#include "schema/tables/skills.h"
#include "schema/tables/weapons.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {

// What the actor of an ActorComboComponent can cast.

namespace {

/// The values under the keys from 1 on.
List<int> listedIds(const Ptr<ScriptTable>& table) {
  // Script keys may be numbers or text, so 2 and "2" both count. A key of another kind leaves the
  // place at 0 and its value is dropped. A missing table gives an empty list.
  List<int> ids;
  if (!table) return ids;
  table->each([&](const Value& key, const Value& value) {
    int32_t place = key.isNumber() ? static_cast<int32_t>(key.wholeNumber()) : 0;
    if (key.kind() == Value::Kind::Text) parseNumber(key.text(), place);
    if (place > 0) ids.add(static_cast<int>(value.wholeNumber()));
  });
  return ids;
}

}  // namespace

// Starts from a clean state for the owner, but leaves m_actorSkillInfo as it is: InitData supplies
// the set. The two cooldown dictionaries are emptied here and not in InitData, which also runs
// when tactics change in the middle of a fight.
void ActorComboComponent::Initialize() {
  m_comboState.Init(GetOwner());
  m_activeSkillData = nullptr;
  m_cacheInput = {};
  // Buffs hold on over a change of the skills, and take back what they have added.
  m_fixComboCDDic.clear();
  m_percentComboCDDic.clear();
  ForgetCasts();
  DamageTrigger::Instance()->InitActorInfo(GetOwner());
}

// Uses the DamageTrigger only if it still exists, so that tearing down does not create it again.
// Initializing the combo state with null drops its pointer to the owner.
void ActorComboComponent::UnInitialize() {
  SceneActorComponent::UnInitialize();
  if (const auto& triggers = DamageTrigger::InstanceIfExists()) triggers->UnInitActofInfo(GetOwner());
  ReplaceSkillSet(nullptr);
  m_comboState.Init(nullptr);
  m_cacheInput = {};
  ForgetCasts();
}

void ActorComboComponent::ForgetCasts() {
  m_currentCombo = nullptr;
  m_currentVibrationStartTime.reset();
  m_curInput = {};
}

// The new set is in place before the old one goes back to the pool, so m_actorSkillInfo does not
// point at a pooled set. Null just gives the present set back.
void ActorComboComponent::ReplaceSkillSet(const Ptr<ActorSkill>& skills) {
  const Ptr<ActorSkill> old = std::exchange(m_actorSkillInfo, skills);
  if (const Ptr<SkillSys>& system = SkillSys::InstanceIfExists()) system->RecycleActorSkill(old);
}

// Without monster data or a weapon row it returns early and the set stays as it was. A weapon ID
// of 0 is accepted silently, while an ID without a row is reported.
void ActorComboComponent::InitData(const Ptr<CreateActorParam>& data) {
  const Ptr<MonsterData> monster = data ? as<MonsterData>(data->m_creatureData) : Ptr<MonsterData>();
  if (!monster) return;
  m_activeSkillData = monster->m_activeSkillData;
  const Ptr<ResWeapon> weapon =
      monster->m_weaponID != 0 ? TableHelper::GetResWeapon(monster->m_weaponID) : Ptr<ResWeapon>();
  if (!weapon && monster->m_weaponID != 0)
    TableHelper::WarnOfMissing(
        concat("Monster ", monster->m_ID, " has no skills: ResWeaponList has no row ", monster->m_weaponID));
  if (!weapon) return;
  ReplaceSkillSet(SkillSys::Instance()->GenActorSkill(weapon->set, !monster->m_isCardCombo, false));

  // Runs before the card's own combos are attached, so only the rows of the weapon's set are
  // prepared in advance.
  if (CacheLuaVariable::Shared().m_needPrepareInitCombo) {
    const auto* card = dynamic_cast<const CardActor*>(GetOwner());
    const bool isAssist = card && card->isAssistCard;
    // Must live until the end of this block to cover the call of PreInitCombo.
    const SharedLogic::ForTheView onlyInAdvance;
    PreInitCombo(!isAssist && GetOwner()->m_isMyCard, isAssist);
  }
  if (const Ptr<CreateCardParam> card = as<CreateCardParam>(data)) {
    for (const List<int>* combos : {&card->m_tacticsCombos1, &card->m_equipmentCombosl}) {
      for (const int combo : *combos) {
        // Numbers of 0 or less in these lists name no combo.
        if (combo > 0) SkillSys::Instance()->AttachSkill(m_actorSkillInfo, combo);
      }
    }
  }
  ForgetCasts();
}

// The player's own card needs every row. An assist takes begins from 150 on, any other actor those
// below 70; a begin of 100 is thus prepared for the player's own card only.
bool ActorComboComponent::NeedInitCombo(bool isMyCard, bool isAssist, int begin) {
  constexpr int kFirstOfPlayersOnly = 70, kFirstOfAssists = 150;
  return isMyCard || (isAssist ? begin >= kFirstOfAssists : begin < kFirstOfPlayersOnly);
}

// Needs a skill set, which InitData has just put in place. Actors that are no cards use card ID 0
// and level 1; for cards, rows with a level below 1 are left out.
void ActorComboComponent::PreInitCombo(bool isMyCard, bool isAssist) {
  const bool isCard = m_comboState.m_cardID() >= 0;
  const int cardID = isCard ? m_comboState.m_cardID() : 0;
  for (const auto& [tableSkillID, rows] : m_actorSkillInfo->m_skillIDDic()) {
    const int skillID = cardID != 0 ? ReplacedSkill(tableSkillID) : tableSkillID;
    for (const Ptr<ResCombo>& row : rows) {
      if (!NeedInitCombo(isMyCard, isAssist, row->Begin)) continue;
      const int level = isCard ? LevelOf(row->Begin, cardID) : 1;
      if (level < 1) continue;
      AttackComboMgr::Instance()->PrepareCCombo(GetOwner(), row, skillID, level, cardID, false);
      // A replaced skill is prepared twice, with the last flag off and on, so both variants are
      // ready.
      if (skillID != tableSkillID)
        AttackComboMgr::Instance()->PrepareCCombo(GetOwner(), row, skillID, level, cardID, true);
    }
  }
}

// Rows come from the actor's set under the key itself. Only an NPC that has none there falls back
// on digit keys: "7" for Peerless, and "1" to "6", joined in that order, for SkillKeyB. Without a
// set the result is empty.
List<Ptr<ResCombo>> ActorComboComponent::GetComboListByKey(const std::string& key) {
  List<Ptr<ResCombo>> rows;
  const auto addRowsOf = [&](const std::string& one) {
    if (const NewSkillInfo* skill = m_actorSkillInfo ? m_actorSkillInfo->m_skillDic().get(one) : nullptr)
      rows.addRange(skill->m_combos);
  };
  addRowsOf(key);
  if (!rows.empty() || GetOwner()->GetSceneActorType() != ActorType::NPC) return rows;
  if (key == SkillKey::Peerless) addRowsOf("7");
  if (key == SkillKey::SkillKeyB) {
    for (const char* digit : {"1", "2", "3", "4", "5", "6"}) addRowsOf(digit);
  }
  return rows;
}

void ActorComboComponent::ChangeTacticCombo(const Ptr<ScriptTable>& comboIDs, const Ptr<ScriptTable>& exSkills,
                                            const Ptr<ScriptTable>& previousExSkills) {
  const Ptr<CreateCardParam> card = as<CreateCardParam>(GetOwner()->GetCreateActorParamData());
  if (!card) return;
  // Stored on the card first, because InitData reads the combos from there.
  card->m_tacticsCombos1 = listedIds(comboIDs);
  ReplaceSkillSet(nullptr);
  InitData(card);
  // Taken away before the new ones are added, so a skill found in both lists ends up active. This
  // happens even when there are no new ones.
  for (const int exSkill : listedIds(previousExSkills)) RemoveExSkill1(exSkill);
  if (!exSkills) return;
  for (const int exSkill : listedIds(exSkills)) AddExSkill1(exSkill);
  EventSys::AddEventNow(EEventType::UI_Msg_ChangeJinnangSkill);
}

// The owner is both source and target of the buffs. Without monster data the buffs are still
// added, and only the adjustments are left out.
void ActorComboComponent::AddExSkill1(int exSkillID) {
  const Ptr<ResExskill> row = TableLoader::Instance()->GetEntry<ResExskillList>(exSkillID);
  if (!row) return;
  SceneActor* owner = GetOwner();
  for (const int buff : row->buffid)
    owner->HandleAddTargetBuff({.m_targetActor = owner, .m_sourceActor = owner, .m_buffId = buff});
  if (!owner->GetMonsterData()) return;
  Ptr<SkillAdjustData>& adjustments = owner->GetMonsterData()->m_skillAdjustData;
  // Created on first use; RemoveExSkill1 therefore has to cope with there being none.
  if (!adjustments) adjustments = make<SkillAdjustData>();
  for (const int id : row->skilladjustid) adjustments->AddAdjust(SkillAdjustType::SkillDisplay, id, 1, 0);
  for (const int id : row->damageadjustid) adjustments->AddAdjust(SkillAdjustType::SkillDamage, id, 1, 0);
}

// Mirrors AddExSkill1: the same row gives the buffs and adjustments to take back, with the same
// count of 1. Calls should come in pairs.
void ActorComboComponent::RemoveExSkill1(int exSkillID) {
  const Ptr<ResExskill> row = TableLoader::Instance()->GetEntry<ResExskillList>(exSkillID);
  if (!row) return;
  for (const int buff : row->buffid) ActorBehaviorTools::RemoveBuff(GetOwner(), buff);
  const Ptr<MonsterData>& data = GetOwner()->GetMonsterData();
  if (!data || !data->m_skillAdjustData) return;
  for (const int id : row->skilladjustid) data->m_skillAdjustData->RemoveAdjust(SkillAdjustType::SkillDisplay, id, 1);
  for (const int id : row->damageadjustid) data->m_skillAdjustData->RemoveAdjust(SkillAdjustType::SkillDamage, id, 1);
}

}  // namespace brelm
