/*
 * Lets one actor add rows and cooldowns without touching the set it shares with others. Each Add
 * method looks for the entry first and calls Own only for something new, so repeated additions
 * cost no copy. Init with a real set has to come before any read or addition.
 */
#include "combat/skills/combos/ActorSkill.h"

#include "schema/tables/skills.h"

namespace brelm {

namespace {

bool holdsRow(const List<Ptr<ResCombo>>& rows, const ResCombo& row) {
  // By their ids: the table may have been loaded anew in between.
  return std::any_of(rows.begin(), rows.end(), [&](const Ptr<ResCombo>& one) { return one->ID->Equals(row.ID.get()); });
}

}  // namespace

void ActorSkill::Init(const Ptr<ActorBaseSkill>& baseSkill) {
  m_skills = baseSkill;
  m_skillChanged = false;
}

ActorBaseSkill& ActorSkill::Own() {
  // The exchange answers the old flag, so the copy is made on the first call after Init, and later
  // calls write into that same copy.
  if (!std::exchange(m_skillChanged, true)) m_skills = make<ActorBaseSkill>(*m_skills);
  return *m_skills;
}

void ActorSkill::AddResComboToSkillDic(const std::string& key, const Ptr<ResCombo>& combo) {
  if (const NewSkillInfo* known = m_skillDic().get(key); known && holdsRow(known->m_combos, *combo)) return;
  NewSkillInfo& skill = Own().m_skillDic[key];
  skill.m_skillKey = key;
  skill.m_combos.add(combo);
}

void ActorSkill::AddResComboToSkillIDDic(int skillID, const Ptr<ResCombo>& combo) {
  if (const auto* known = m_skillIDDic().get(skillID); !known || !holdsRow(*known, *combo))
    Own().m_skillIDDic[skillID].add(combo);
}

void ActorSkill::AddComboCDToComboCDDic(const std::string& key, VInt seconds) {
  if (!m_comboCDDic().contains(key)) Own().m_comboCDDic.add(key, seconds);
}

}  // namespace brelm
