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
bool IsLuckyAdjustment(int effectRate) {
  return effectRate <= 0 || effectRate >= 1000 || RandomMgr::Instance()->GetRandom(0, 1000, true) <= effectRate;
}

const char* ConflictOf(SkillAdjustPolicy policy, SkillAdjustGroupPolicy group) {
  using Policy = SkillAdjustPolicy;
  using enum SkillAdjustGroupPolicy;
  if (policy == Policy::Add && group == Mulitply) return "技能调整策略冲突,叠加调整时组内关系不能是相乘 id:";
  if (policy == Policy::Replace && group != Mutex) return "技能调整策略冲突,替换调整时组内关系必须是互斥 id:";
  if (policy == Policy::Extend && group != Mutex && group != Extend)
    return "技能调整策略冲突,扩展调整时组内关系必须是扩展或者互斥 id:";
  return nullptr;
}

int RankOf(SkillAdjustPolicy policy) {
  using enum SkillAdjustPolicy;
  constexpr SkillAdjustPolicy kOrder[] = {Replace, Add, Mulitply, Extend};
  return static_cast<int>(std::ranges::find(kOrder, policy) - kOrder);
}

}  // namespace

template <class Row, class Target>
auto SkillAdjustor<Row, Target>::GroupOf(const Row& row) -> Group& {
  // A row without a group is one by itself.
  for (Group& group : m_groupList) {
    if (row.adjustGroup != 0 && group.ID == row.adjustGroup) return group;
  }
  m_groupList.add({row.adjustGroup, static_cast<SkillAdjustPolicy>(row.adjustType),
                   static_cast<SkillAdjustGroupPolicy>(row.adjustGroupType), row.ID});
  return m_groupList.back();
}

template <class Row, class Target>
bool SkillAdjustor<Row, Target>::Admits(const Group& group, const Row& row) {
  if (static_cast<int>(group.Policy) != row.adjustType || static_cast<int>(group.GroupPolicy) != row.adjustGroupType) {
    Log::error(concat("技能调整配置错误:不同的组内关系, id0:", group.m_lastAdjustID, " id1:", row.ID));
    return false;
  }
  if (!IsLuckyAdjustment(row.effectRate)) return false;
  if (const char* conflict = ConflictOf(group.Policy, group.GroupPolicy)) {
    Log::error(concat(conflict, row.ID));
    return false;
  }
  return group.GroupPolicy != SkillAdjustGroupPolicy::Mutex || row.adjustGroupPri > group.m_currentPriority;
}

template <class Row, class Target>
void SkillAdjustor<Row, Target>::AddSkillAdjust(int adjustID, int adjustCnt, int formulaValue) {
  using Table =
      std::conditional_t<std::is_same_v<Row, ResDamageAdjust>, ResDamageAdjustList, ResSkillDisplayAdjustList>;
  const Ptr<Row> row = TableLoader::Instance()->GetEntry<Table>(adjustID);
  if (!row) return;
  Group& group = GroupOf(*row);
  if (!Admits(group, *row)) return;
  m_bAdjusted = true;
  group.m_lastAdjustID = adjustID;
  if (group.GroupPolicy == SkillAdjustGroupPolicy::Mutex) {
    group.m_currentPriority = row->adjustGroupPri;
    group.members = {{row, 1, formulaValue}};
  } else if (group.GroupPolicy > SkillAdjustGroupPolicy::Mutex && group.GroupPolicy <= SkillAdjustGroupPolicy::Extend) {
    group.members.add({row, adjustCnt, formulaValue});
  }
}

template <class Row, class Target>
void SkillAdjustor<Row, Target>::ApplySkillAdjust(Target& target) {
  std::stable_sort(m_groupList.begin(), m_groupList.end(),
                   [](const Group& a, const Group& b) { return RankOf(a.Policy) < RankOf(b.Policy); });
  for (const Group& group : m_groupList) ApplyAdjust(group, target);
}

template class SkillAdjustor<ResSkillDisplayAdjust, CSkill>;
template class SkillAdjustor<ResDamageAdjust, CDamageInfo>;

}  // namespace brelm
