#pragma once
#include "combat/skills/adjustments/SkillAdjustGroup.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResDamageAdjust;
struct ResSkillDisplayAdjust;
}  // namespace brelm_resource

namespace brelm {

class CDamageInfo;
class CSkill;

/// Gathers the adjustments of one skill or one damage into their groups, and writes these into it: replacements first,
/// then sums, then factors, then what is appended. Each target gets a fresh one.
template <class Row, class Target>
class SkillAdjustor {
 public:
  using Group = SkillAdjustGroup<Row>;

  /// A row that is missing, or that its group refuses, is left out.
  void AddSkillAdjust(int adjustID, int adjustCnt, int formulaValue);
  bool CanAdjust() const { return m_bAdjusted; }
  void ApplySkillAdjust(Target& target);

 private:
  /// Made with the row's policies if there is none of the row's id. A row without a group is one by itself.
  Group& GetGroupByID(const Row& row);

  List<Group> m_groupList;
  bool m_bAdjusted = false;
};

using SkillDisplayAdjustor = SkillAdjustor<ResSkillDisplayAdjust, CSkill>;
using SkillDamageAdjustor = SkillAdjustor<ResDamageAdjust, CDamageInfo>;

/// Attacks and effects, buffs, moves, bullets and sounds.
void ApplyAdjust(const SkillAdjustGroup<ResSkillDisplayAdjust>& group, CSkill& skill);
/// Buffs, coefficient, scope, triggers, armour, anger, staggers and pull.
void ApplyAdjust(const SkillAdjustGroup<ResDamageAdjust>& group, CDamageInfo& damage);

}  // namespace brelm
