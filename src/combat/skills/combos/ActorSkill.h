#pragma once
#include "Ground.h"
#include "math/VInt.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResCombo;
}  // namespace brelm_resource

namespace brelm {

/// The rows that answer one key, in the order of the table.
struct NewSkillInfo {
  std::string m_skillKey;
  List<Ptr<ResCombo>> m_combos;
};

/// What all actors of one kind can cast with one set of weapons.
class ActorBaseSkill : public Object {
 public:
  int m_weaponSet = 0;
  OrderedMap<std::string, NewSkillInfo> m_skillDic;
  OrderedMap<int, List<Ptr<ResCombo>>> m_skillIDDic;
  /// Seconds, by the key that cools down.
  OrderedMap<std::string, VInt> m_comboCDDic;
};

/// What one actor can cast. It reads the shared set until the actor gets a combo of its own, and a copy from then on.
class ActorSkill : public Object {
 public:
  void Init(const Ptr<ActorBaseSkill>& baseSkill);
  void Release() { Init(nullptr); }

  int m_weaponSet() const { return m_skills->m_weaponSet; }
  const OrderedMap<std::string, NewSkillInfo>& m_skillDic() const { return m_skills->m_skillDic; }
  const OrderedMap<int, List<Ptr<ResCombo>>>& m_skillIDDic() const { return m_skills->m_skillIDDic; }
  const OrderedMap<std::string, VInt>& m_comboCDDic() const { return m_skills->m_comboCDDic; }

  // What the set has already stays as it is.
  void AddResComboToSkillDic(const std::string& key, const Ptr<ResCombo>& combo);
  void AddResComboToSkillIDDic(int skillID, const Ptr<ResCombo>& combo);
  void AddComboCDToComboCDDic(const std::string& key, VInt seconds);

 private:
  ActorBaseSkill& Own();

  Ptr<ActorBaseSkill> m_skills;
  bool m_skillChanged = false;
};

}  // namespace brelm
