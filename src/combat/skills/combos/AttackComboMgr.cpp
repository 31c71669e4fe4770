/*
 * Keeps built combos in free lists, one list for each mix of skill, row, level and card. GetComobo
 * lends one out, building it if the list is empty, and Store resets it and puts it back, while
 * PrepareCCombo fills a list ahead of use. ReloadSkillTables empties all of this and has the
 * actors set up their skills again.
 */
#include "combat/skills/combos/AttackComboMgr.h"

#include "actors/GameActorMgr.h"
#include "actors/kinds/CardActor.h"
#include "combat/buffs/BuffDataMgr.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/CSkillHelper.h"
#include "combat/skills/adjustments/SkillAdjustorMgr.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/combos/SkillSys.h"
#include "combat/skills/plays/SkillState.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "core/time/LockStep.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

/// The actor's own combo in place of this one, or none. A combo that is the first of its kind becomes that one itself.
Ptr<CCombo> adjustedFor(SceneActor* actor, const Ptr<CCombo>& combo, bool mayAdjust) {
  const Ptr<SkillAdjustorMgr>& adjustor = SkillAdjustorMgr::InstanceIfExists();
  return adjustor ? adjustor->GetAdjustedCombo(dynamic_cast<CardActor*>(actor), combo, mayAdjust) : Ptr<CCombo>();
}

}  // namespace

Ptr<CCombo> AttackComboMgr::GetComobo(SceneActor* actor, int skillID, int id, int comboIndex, int level, int cardID,
                                      bool fromAI, bool mayAdjust) {
  List<Ptr<CCombo>>& free = m_comboDic[{skillID, id, comboIndex, level, cardID}];
  if (free.empty()) free.add(make<CCombo>(skillID, id, comboIndex, level, cardID));
  Ptr<CCombo> combo = adjustedFor(actor, free.back(), mayAdjust);
  // Without an adjusted combo the plain one is lent, and it leaves the list so that no second
  // actor can take it before it is stored.
  if (!combo) {
    combo = free.back();
    free.pop_back();
  }

  combo->m_actor = actor;
  // Who asks outside of the common logic may have got the very combo that plays, and must leave its window alone.
  if (const Ptr<CSkill>& skill = combo->m_skill; skill && mayAdjust) {
    // Written at each taking, because the same combo may serve a player now and the AI later. With
    // y = 0.5 and z = 0.8 the AI gets 0.8 and a player 0.5; with z = 0 both get 0.5.
    const VInt3& table = skill->m_tableInputTime;
    skill->m_inputTime.y = fromAI && table.z > VInt::zero ? table.z : table.y;
  }
  return combo;
}

void AttackComboMgr::Store(const Ptr<CCombo>& combo) {
  if (!combo || !combo->m_skill || (combo->m_isAdjusted && SkillState::ComboOf(combo->m_actor.get()) == combo)) return;
  combo->m_initFrame = -1;
  // A rider's cast has gone by another number.
  combo->m_skillID = combo->m_skill->m_id;
  combo->Clear();
  if (combo->m_isAdjusted) return;
  // The list is found by the number restored above; with the rider's number the combo would land
  // among those of another skill.
  auto& free =
      m_comboDic[{combo->m_skillID, combo->m_id, combo->m_comboIndex, combo->m_level, combo->m_skill->m_cardID}];
  // Storing the same combo twice must not list it twice, or two actors could be lent one instance.
  if (!free.contains(combo)) free.add(combo);
}

void AttackComboMgr::PrepareCCombo(SceneActor* actor, const Ptr<ResCombo>& row, int skillID, int level, int cardID,
                                   bool forceAdd) {
  const auto build = [&] { return make<CCombo>(skillID, row->ID->ID, row->ID->ComboID, level, cardID); };
  List<Ptr<CCombo>>& free = m_comboDic[{skillID, row->ID->ID, row->ID->ComboID, level, cardID}];
  if (!free.empty() && !forceAdd) return;
  const Ptr<CCombo> combo = build();
  // Each player prepares other rows.
  if (cardID != 0 && !forceAdd && !LockStep::IsOn()) adjustedFor(actor, combo, true);
  // If the adjustor has made the new combo the card's own, it must not wait in the shared list, so
  // a plain one is built to take its place.
  free.add(combo->m_isAdjusted ? build() : combo);
}

int AttackComboMgr::FreeCount() const {
  int count = 0;
  for (const auto& [id, free] : m_comboDic) count += free.count();
  return count;
}

void AttackComboMgr::Clear() {
  m_comboDic.clear();
  if (const Ptr<SkillAdjustorMgr>& adjustor = SkillAdjustorMgr::InstanceIfExists()) adjustor->Clear();
}

void AttackComboMgr::ReloadSkillTables() {
  constexpr const char* kTables[] = {
      "ResComBoList",       "ResSkillList",        "ResSkillDisplayList",       "ResDamageList",
      "ResBeHitDirList",    "ResCombineSkillList", "ResSkillDisplayAdjustList", "ResDamageAdjustList",
      "ResBulletEffectList"};
  for (const char* table : kTables) TableLoader::Instance()->UnloadTable(table);
  // What was derived from the old rows is dropped between unloading and loading, so that nothing
  // built from them is handed out afterwards.
  TableHelper::ClearCache();
  CSkillHelper::Instance()->Clear();
  Clear();
  BuffDataMgr::Instance()->Clear();
  for (const char* table : kTables) TableLoader::Instance()->LoadFullConfig(table);

  CombineSkillMgr::Instance()->Init();
  SkillSys::Instance()->Init();
  for (SceneActor* actor : GameActorMgr::Instance()->GetAllActors()) {
    // The actors come last, since they choose their combos from the tables and systems set up
    // above. Those without creation data or a combo component are passed over.
    if (actor->GetCreateActorParamData() && actor->comboComponent)
      actor->comboComponent->InitData(actor->GetCreateActorParamData());
  }
}

}  // namespace brelm
