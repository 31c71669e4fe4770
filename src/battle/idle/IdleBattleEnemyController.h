#pragma once
#include "battle/idle/IdleBattleConfig.h"
#include "battle/idle/IdleBattleHardData.h"

namespace engine {
class Animator;
class BakedPlayer;
}  // namespace engine

namespace brelm {

class MonsterWeaponAttch;

enum class IdleBattleEnemyState { Wait, Move, Idle, HitBack, HitFloat, Dead };

/// A monster of the idle battle, on its model. It waits unseen, walks its path, and takes blows until it has had enough
/// or is thrown into the air; then it lies for a moment, and begins again.
class IdleBattleEnemyController : public Component {
 public:
  void Init(const Ptr<MonsterWeaponAttch>& weapon, const Ptr<IdleBattleEnemyConfig>& config);
  /// Leaves the model as its next user expects it.
  void Release();

  IdleBattleEnemyState m_curState() const { return m_state; }
  bool CanGetAttack() const { return m_state != IdleBattleEnemyState::Wait && m_state != IdleBattleEnemyState::Dead; }
  void OnGetAttack(const Vector3& attackerPos, const IdleBattleHardData& hard);
  const Vector3& GetPosition() const;

  void onFrame() override;
  /// It begins as it did at first when it is switched on again.
  void onDisable() override;

  /// Another number for each.
  int m_UID = 0;

 private:
  struct State {
    int ms_curUID = 0;
  };
  static State& Shared() { return processState<State>(); }

  void Enter(IdleBattleEnemyState state, float seconds, const char* animation, float speed = 1);
  void Wait(float seconds);
  void Move();
  void Die();
  void Walk();
  void Fly();
  void SetHide(bool hide) const;

  Ptr<IdleBattleEnemyConfig> m_config;
  Ptr<MonsterWeaponAttch> m_weaponAttach;
  Ptr<Animator> m_animator;
  Ptr<BakedPlayer> m_bakedAnimator;
  Ptr<Transform> m_rendererTrans, m_shadowTrans;

  IdleBattleEnemyState m_state = IdleBattleEnemyState::Wait;
  float m_leftStateTime = 0;
  int m_nextMovePosIdx = 1, m_leftHitCnt = 0;
  /// In the air.
  IdleBattleHardData m_flight;
  Vector3 m_floatMoveDir;
  bool m_isFloatLoop = false;
};

}  // namespace brelm
