/*
 * Indexes the combo table by weapon set and builds from it the skill sets that actors use. Init
 * stores only row ids, under text keys, and unloads the table; RowsOf fetches the rows when a set
 * is built. GenActorBaseSkill makes one base set for each kind of request and keeps it until
 * Clear. GenActorSkill wraps such a base in a pooled ActorSkill for one actor, which AttachSkill
 * can extend and RecycleActorSkill takes back.
 */
#include "combat/skills/combos/SkillSys.h"

#include "combat/skills/CSkillHelper.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/SkillTiming.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "lua/CacheLuaVariable.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

// Base sets are made from rows of level 0 alone.
constexpr int kSharedWeaponSet = 0, kBaseLevel = 0;

// Passes on the key and the length in milliseconds of each cooldown condition; one without a
// number is skipped.
template <class Take>
void forEachCooldown(const ResCombo& row, Take take) {
  for (const Ptr<ResComboCondition>& condition : row.condition) {
    if (condition->type == ComboConditionType::CoolDown && !condition->intParam.empty())
      take(condition->strParam.str(), Milliseconds(condition->intParam[0]));
  }
}

}  // namespace

// The separators keep different parts from running together: set 10 with key "1" and set 1 with
// key "01" would otherwise both begin with "101".
std::string SkillSys::GetComboKey(int weaponSet, const std::string& key, int level, bool isMonster) {
  return concat(weaponSet, "_", key, "_", level, "_", isMonster);
}

// Same form as a key's entry, with the skill ID in its place. The two need separate indexes, since
// a key can be a digit such as "7".
std::string SkillSys::GetSkillIDComboKey(int weaponSet, int skillID, int level, bool isMonster) {
  return GetComboKey(weaponSet, concat(skillID), level, isMonster);
}

void SkillSys::Init() {
  Release();
  for (const Ptr<ResCombo>& row : TableLoader::Instance()->GetTable<ResComBoList>()) {
    const RowID id(row->ID->ID, row->ID->ComboID);
    const bool isMonster = row->isMonsterCombo == 1;
    m_weaponSkillkeyAdvDic[GetComboKey(row->NeedWeapon, row->Key, row->SkillLevel, isMonster)].add(id);
    m_weaponSkillIDAdvDic[GetSkillIDComboKey(row->NeedWeapon, row->SkillID, row->SkillLevel, isMonster)].add(id);
    WeaponSet& set = m_weaponSets[row->NeedWeapon];
    set.keys.add(row->Key.str());
    set.skillIDs.add(row->SkillID);
    forEachCooldown(*row, [&](const std::string& key, VInt seconds) { set.cooldowns.add(key, seconds); });
  }
  // Only ids have been kept, so the whole table need not stay in memory.
  TableLoader::Instance()->UnloadTable<ResComBoList>();
}

void SkillSys::Release() {
  m_weaponSets.clear();
  m_weaponSkillkeyAdvDic.clear();
  m_weaponSkillIDAdvDic.clear();
  m_actorSkillPool.clear();
  Clear();
}

void SkillSys::Clear() {
  m_baseSkills.clear();
  if (const Ptr<CSkillHelper>& helper = CSkillHelper::InstanceIfExists()) helper->Clear();
}

// An unknown key gives an empty list, and ids whose row cannot be found are left out. The order of
// the table is kept.
List<Ptr<ResCombo>> SkillSys::RowsOf(const Index& index, const std::string& key) {
  List<Ptr<ResCombo>> rows;
  const List<RowID>* ids = index.get(key);
  if (!ids) return rows;
  for (const auto& [id, comboIndex] : *ids) {
    if (const Ptr<ResCombo> row = TableHelper::GetResCombo(id, comboIndex)) rows.add(row);
  }
  return rows;
}

List<Ptr<ResCombo>> SkillSys::GetComboBySet_Key_Adv(int weaponSet, const std::string& key, int level,
                                                    bool isMonster) const {
  return RowsOf(m_weaponSkillkeyAdvDic, GetComboKey(weaponSet, key, level, isMonster));
}

// The result is shared by all requests with the same three values, and an unknown set shares the
// one empty base, so what belongs to a single actor must go into its ActorSkill instead.
Ptr<ActorBaseSkill> SkillSys::GenActorBaseSkill(int weaponSet, bool isMonster, bool allSkillInCity) {
  if (!m_weaponSets.contains(weaponSet)) return m_emptyBaseSkill;
  const bool hasAll = allSkillInCity || !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY);
  // A reference into the map, so assigning to it below also stores the new base in the cache.
  Ptr<ActorBaseSkill>& base = m_baseSkills[{weaponSet, isMonster, hasAll}];
  if (base) return base;

  base = make<ActorBaseSkill>();
  base->m_weaponSet = weaponSet;
  if (hasAll) {
    FillFightSet(*base, isMonster);
  } else if (m_weaponSets.contains(kSharedWeaponSet)) {
    AddKey(*base, SkillKey::Ride, isMonster);
  }
  return base;
}

// Puts the weapon's own rows before those of set 0. A key that is already there is left alone, and
// one without rows gets no entry.
void SkillSys::AddKey(ActorBaseSkill& base, const std::string& key, bool isMonster) const {
  if (base.m_skillDic.contains(key)) return;
  List<Ptr<ResCombo>> rows = GetComboBySet_Key_Adv(base.m_weaponSet, key, kBaseLevel, isMonster);
  // For set 0 itself this would add the same rows twice.
  if (base.m_weaponSet != kSharedWeaponSet)
    rows.addRange(GetComboBySet_Key_Adv(kSharedWeaponSet, key, kBaseLevel, isMonster));
  if (!rows.empty()) base.m_skillDic.add(key, {key, std::move(rows)});
}

// The weapon's own set goes first. AddKey has by then joined the shared rows to its keys, so the
// second pass adds only keys that set 0 alone has.
void SkillSys::FillFightSet(ActorBaseSkill& base, bool isMonster) const {
  for (const int setID : {base.m_weaponSet, kSharedWeaponSet}) {
    const WeaponSet* set = m_weaponSets.get(setID);
    if (!set) continue;
    for (const auto& [key, seconds] : set->cooldowns) base.m_comboCDDic.add(key, seconds);
    for (const std::string& key : set->keys) AddKey(base, key, isMonster);
    for (const int skillID : set->skillIDs) {
      auto rows = RowsOf(m_weaponSkillIDAdvDic, GetSkillIDComboKey(setID, skillID, kBaseLevel, isMonster));
      if (!rows.empty()) base.m_skillIDDic.add(skillID, std::move(rows));
    }
  }
}

Ptr<ActorSkill> SkillSys::GenActorSkill(int weaponSet, bool isMonster, bool allSkillInCity) {
  const Ptr<ActorBaseSkill> base = GenActorBaseSkill(weaponSet, isMonster, allSkillInCity);
  // An empty pool is first given a new object, so both cases continue the same way.
  if (m_actorSkillPool.empty()) m_actorSkillPool.add(make<ActorSkill>());
  const Ptr<ActorSkill> skill = m_actorSkillPool.back();
  m_actorSkillPool.pop_back();
  skill->Init(base);
  return skill;
}

// After this the caller must drop its pointer, as a later GenActorSkill hands the same object to
// another actor.
void SkillSys::RecycleActorSkill(const Ptr<ActorSkill>& skill) {
  if (!skill) return;
  skill->Release();
  m_actorSkillPool.add(skill);
}

// Adds to this actor's set under both key and skill ID, so lookups of either kind find the row. A
// missing set or row changes nothing.
void SkillSys::AttachSkill(const Ptr<ActorSkill>& skill, int comboID, int) {
  const Ptr<ResCombo> row = skill ? TableHelper::GetResCombo(comboID, 1) : Ptr<ResCombo>();
  if (!row) return;
  skill->AddResComboToSkillDic(row->Key, row);
  skill->AddResComboToSkillIDDic(row->SkillID, row);
  forEachCooldown(*row, [&](const std::string& key, VInt seconds) { skill->AddComboCDToComboCDDic(key, seconds); });
}

}  // namespace brelm
