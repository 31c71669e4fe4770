/*
 * Sorts the adjustment rows of one target into groups, decides which of them get in, and applies
 * the groups in a fixed order of policy. AddSkillAdjust loads a row, finds or makes its group and
 * offers it there; one row that gets in is enough for CanAdjust. ApplySkillAdjust belongs after
 * the last row, since until then a Mutex group may still swap its member.
 */
#include "combat/skills/adjustments/SkillAdjustor.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "math/random/RandomMgr.h"
#include "schema/tables/damage.h"
#include "schema/tables/skills.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

/// In thousandths; 0 is certain too.
bool CheckCanAdjust(int effectRate) {
  // Only rates from 1 to 999 draw a number; the others leave the generator untouched.
  return effectRate <= 0 || effectRate >= 1000 || RandomMgr::Instance()->GetRandom(0, 1000, true) <= effectRate;
}

const char* conflictOf(SkillAdjustPolicy policy, SkillAdjustGroupPolicy group) {
  using Policy = SkillAdjustPolicy;
  using enum SkillAdjustGroupPolicy;
  if (policy == Policy::Add && group == Mulitply) return "技能调整策略冲突,叠加调整时组内关系不能是相乘 id:";
  if (policy == Policy::Replace && group != Mutex) return "技能调整策略冲突,替换调整时组内关系必须是互斥 id:";
  if (policy == Policy::Extend && group != Mutex && group != Extend)
    return "技能调整策略冲突,扩展调整时组内关系必须是扩展或者互斥 id:";
  return nullptr;
}

int AdjustPriority(SkillAdjustPolicy policy) {
  using enum SkillAdjustPolicy;
  // The index is the rank: Replace gives 0, Extend 3. A policy that is not listed gives 4 and
  // comes last.
  constexpr SkillAdjustPolicy kOrder[] = {Replace, Add, Mulitply, Extend};
  return static_cast<int>(std::ranges::find(kOrder, policy) - kOrder);
}

}  // namespace

template <class Row>
bool SkillAdjustGroup<Row>::Admits(const Row& row) const {
  if (static_cast<int>(Policy) != row.adjustType || static_cast<int>(GroupPolicy) != row.adjustGroupType) {
    Log::error(concat("技能调整配置错误:不同的组内关系, id0:", m_lastAdjustID, " id1:", row.ID));
    return false;
  }
  // Drawn before the checks below, so a row that they refuse still advances the generator. Another
  // order would change the draws that follow.
  if (!CheckCanAdjust(row.effectRate)) return false;
  if (const char* conflict = conflictOf(Policy, GroupPolicy)) {
    Log::error(concat(conflict, row.ID));
    return false;
  }
  // Only a higher priority gets in, so of equals the first one stays.
  return GroupPolicy != SkillAdjustGroupPolicy::Mutex || row.adjustGroupPri > m_currentPriority;
}

template <class Row>
bool SkillAdjustGroup<Row>::AddAdjust(const Ptr<Row>& row, int cnt, int formulaValue) {
  if (!Admits(*row)) return false;
  m_lastAdjustID = row->ID;
  if (GroupPolicy == SkillAdjustGroupPolicy::Mutex) {
    m_currentPriority = row->adjustGroupPri;
    // The new row ousts the former one and counts once, whatever `cnt` says: priorities 3, 5 and 5
    // leave the first 5.
    members = {{row, 1, formulaValue}};
  } else if (GroupPolicy > SkillAdjustGroupPolicy::Mutex && GroupPolicy <= SkillAdjustGroupPolicy::Extend) {
    members.add({row, cnt, formulaValue});
  }
  return true;
}

template <class Row, class Target>
auto SkillAdjustor<Row, Target>::GetGroupByID(const Row& row) -> Group& {
  for (Group& group : m_groupList) {
    if (row.adjustGroup != 0 && group.ID == row.adjustGroup) return group;
  }
  // The first row sets the policies of the group, even if luck then refuses it; later rows have to
  // match them.
  m_groupList.add({row.adjustGroup, static_cast<SkillAdjustPolicy>(row.adjustType),
                   static_cast<SkillAdjustGroupPolicy>(row.adjustGroupType), row.ID});
  return m_groupList.back();
}

template <class Row, class Target>
void SkillAdjustor<Row, Target>::AddSkillAdjust(int adjustID, int adjustCnt, int formulaValue) {
  using Table =
      std::conditional_t<std::is_same_v<Row, ResDamageAdjust>, ResDamageAdjustList, ResSkillDisplayAdjustList>;
  const Ptr<Row> row = TableLoader::Instance()->GetEntry<Table>(adjustID);
  if (row && GetGroupByID(*row).AddAdjust(row, adjustCnt, formulaValue)) m_bAdjusted = true;
}

template <class Row, class Target>
void SkillAdjustor<Row, Target>::ApplySkillAdjust(Target& target) {
  // Stable, so that groups of one policy keep the order in which they were made.
  std::ranges::stable_sort(m_groupList, {}, [](const Group& group) { return AdjustPriority(group.Policy); });
  for (const Group& group : m_groupList) ApplyAdjust(group, target);
}

template class SkillAdjustor<ResSkillDisplayAdjust, CSkill>;
template class SkillAdjustor<ResDamageAdjust, CDamageInfo>;

}  // namespace brelm
