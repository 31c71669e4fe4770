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
/// then sums, then factors, then what is appended.
template <class Row, class Target>
class SkillAdjustor {
 public:
  /// A row that is missing, has bad luck, or does not fit its group is left out. Luck draws from the battle's
  /// generator.
  void AddSkillAdjust(int adjustID, int adjustCnt, int formulaValue);
  bool CanAdjust() const { return m_bAdjusted; }
  void ApplySkillAdjust(Target& target);

 private:
  using Group = SkillAdjustGroup<Row>;
  Group& GroupOf(const Row& row);
  static bool Admits(const Group& group, const Row& row);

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
