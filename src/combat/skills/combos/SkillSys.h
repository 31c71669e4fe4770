#pragma once
#include <map>
#include <tuple>

#include "combat/skills/combos/ActorSkill.h"
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// The index of the combo table, and the skill sets made from it.
///
/// Each row belongs to a set of weapons; set 0 is for all of them, and comes second wherever both have an answer.
class SkillSys : public TCoreSystem<SkillSys>, public IResetable {
 public:
  /// A set without rows gives the empty one. In the main city only riding is offered, unless all is asked for.
  Ptr<ActorBaseSkill> GenActorBaseSkill(int weaponSet, bool isMonster, bool allSkillInCity);
  Ptr<ActorSkill> GenActorSkill(int weaponSet, bool isMonster, bool allSkillInCity);
  void RecycleActorSkill(const Ptr<ActorSkill>& skill);
  /// Gives the actor the first row of that combo, with its cooldowns.
  void AttachSkill(const Ptr<ActorSkill>& skill, int comboID, int level = 1);

  List<Ptr<ResCombo>> GetComboBySet_Key_Adv(int weaponSet, const std::string& key, int level, bool isMonster) const;
  /// "101_A_0_False"
  static std::string GetComboKey(int weaponSet, const std::string& key, int level, bool isMonster);
  static std::string GetSkillIDComboKey(int weaponSet, int skillID, int level, bool isMonster);

  /// Forgets the skill sets, and what was read about skills: each map builds its own.
  void Clear();

  /// Builds the index anew.
  void Init() override;
  void Release() override;
  void Reset() override {}

 private:
  /// Rows are fetched when they are needed: most of the table belongs to heroes who are not on the map.
  using RowID = std::pair<int, int>;
  using Index = OrderedMap<std::string, List<RowID>>;
  struct WeaponSet {
    OrderedSet<std::string> keys;
    OrderedSet<int> skillIDs;
    OrderedMap<std::string, VInt> cooldowns;
  };

  static List<Ptr<ResCombo>> RowsOf(const Index& index, const std::string& key);
  void AddKey(ActorBaseSkill& base, const std::string& key, bool isMonster) const;
  void FillFightSet(ActorBaseSkill& base, bool isMonster) const;

  OrderedMap<int, WeaponSet> m_weaponSets;
  Index m_weaponSkillkeyAdvDic, m_weaponSkillIDAdvDic;
  /// By the weapon set, whether it is for monsters, and whether it has all: none serves in another's place.
  std::map<std::tuple<int, bool, bool>, Ptr<ActorBaseSkill>> m_baseSkills;
  Ptr<ActorBaseSkill> m_emptyBaseSkill = make<ActorBaseSkill>();
  List<Ptr<ActorSkill>> m_actorSkillPool;
};

}  // namespace brelm
