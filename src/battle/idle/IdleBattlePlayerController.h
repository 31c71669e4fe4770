#pragma once
#include "battle/idle/IdleBattleConfig.h"
#include "battle/idle/IdleBattleSkillEffectDataBase.h"
#include "engine/math/Rotation.h"

namespace engine {
class Animator;
class WeaponTrail;
}  // namespace engine

namespace brelm {

class ActorSkill;
class MonsterWeaponAttch;

enum class IdleBattlePlayerState { Prepare, CastSkill, Idle };

/// One skill of a combo.
struct IdleBattleSkillData {
  std::string m_animaName;
  /// Seconds until the next one begins.
  float m_endTime = 0;
  /// From the skill before, as a part of that one's length.
  float m_crossFade = 0;
  IdleBattleSkillEffectDataBase::Items m_effectDataList;
};

/// The skills of a combo, and which of them is being played.
struct IdleBattleComboData {
  void Reset() { m_curSkillIdx = 0; }
  void NextCombo() { ++m_curSkillIdx; }
  bool IsComboEnd() const { return m_curSkillIdx >= m_skillList.count(); }
  const IdleBattleSkillData& GetCurSkillData() const { return m_skillList[m_curSkillIdx]; }

  List<IdleBattleSkillData> m_skillList;
  int m_curSkillIdx = 0;
};

/// A hero card of the idle battle, on its model. He plays his weapon's chain of plain attacks, stands for a while, and
/// begins again. He never leaves his place; without skills he only stands.
class IdleBattlePlayerController : public Component {
 public:
  void Init(const Ptr<MonsterWeaponAttch>& weapon, int cardID, const Ptr<IdleBattlePlayerConfig>& config);
  /// To another place.
  void ResetConfig(const Ptr<IdleBattlePlayerConfig>& config);
  void Release();

  // ---- For his skills; in the space of the battle
  Vector3 GetPosition() const;
  Rotation GetRotation() const;
  Vector3 GetForward() const { return GetRotation() * Vector3::forward; }
  Vector3 GetRight() const { return GetRotation() * Vector3::right; }
  void PlayWeaponAnimation(const std::string& state) const;

  void onFrame() override;
  /// What his skills show ends; he begins with the first when he is switched on again.
  void onDisable() override { Prepare(); }
  void onAnimatorMove() override {}

  int m_cardID = 0;
  /// Whom his present blows have hit.
  OrderedSet<int> m_hitEnemySet;

 private:
  void GetComboData(const ActorSkill& skills, std::string_view keys);
  void AddSkill(int skillID);
  void Prepare();
  void OnNextComboSkill();
  void Idle();
  void UpdateSkillEffect();

  Ptr<MonsterWeaponAttch> m_weaponAttach;
  Ptr<IdleBattlePlayerConfig> m_config;
  Ptr<Animator> m_animator;

  IdleBattleComboData m_castingCombo;
  /// By skill: one that the combo has twice has its items once.
  OrderedMap<int, IdleBattleSkillEffectDataBase::Items> m_createdSkillData;
  IdleBattleSkillEffectDataBase::Items m_usingSkillEffectList;

  IdleBattlePlayerState m_curState = IdleBattlePlayerState::Prepare;
  /// Of the skill, or of the standing.
  float m_leftStateTime = 0;
};

}  // namespace brelm
