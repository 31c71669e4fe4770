#pragma once
#include "combat/skills/CSkill.h"

namespace brelm_resource {
struct ResAttackInfo;
struct ResEffect;
}  // namespace brelm_resource

namespace brelm {

class HitSet;

/// Adds the entries that depend on who casts a skill at which level: from the skill's own row, or from adjustments.
class SkillBuilder {
 public:
  explicit SkillBuilder(CSkill& skill) : m_skill(skill) {}

  /// Attacks of one mutex group that are added by one builder hit each victim only once between them.
  void AddAttack(const ResAttackInfo& row, int index, int repeatTime, int formulaValue);
  /// A hit effect goes to the effect before it, and is dropped when there is none.
  void AddEffect(const ResEffect& row, int index);
  /// A volley or a single one, by its id. None when the table lacks it. Times are milliseconds.
  Ptr<Bullet> MakeBullet(int id, int index, int shotTime, int interval, int repeatTimes) const;

 private:
  CSkill& m_skill;
  OrderedMap<int, Ptr<HitSet>> m_attackedCheckList;
};

}  // namespace brelm
