#pragma once
#include "actors/components/movement/MoveTypes.h"
#include "math/VInt3.h"

namespace engine {
class Transform;
}

namespace brelm {

class SceneActor;

/// The reins of one actor, for the player's input, the AI, triggers and the server's frames alike. A command becomes an
/// event for the actor's state machine or, for the player's hero on a lockstep map, an action for the server, which
/// takes effect when it comes back. Refusals are silent.
class ActorController : public Object {
 public:
  template <class T>
  static Ptr<T> GetActorControllerFromPool() {
    Ptr<ActorController> controller = Fetch(typeid(T));
    if (!controller) controller = make<T>();
    controller->ResetOnFetch();
    controller->RestoreIdleOnFetch();
    return static_cast<T*>(controller.raw());
  }
  static void StoreActorController(const Ptr<ActorController>& controller);

  virtual void ResetOnFetch();
  virtual void RestoreIdleOnFetch();
  virtual void ActorUpdate() {}
  virtual void AttachActor(SceneActor* actor);
  virtual void DetachActor();
  virtual void HandleClick();
  SceneActor* actor() const { return m_SceneActor; }

  // ---- Commands

  /// The zero direction stops.
  void Move(const VInt3& direction, bool isFightInput = false);
  void FightInputCastSkill(const std::string& skillKey, bool isRelease, bool isForce);
  /// The data goes to the combo; a box with a `List<int64_t>` of targets also reaches the other clients.
  void CastSkill(const std::string& skillKey, bool isRelease = false, bool isForce = false,
                 const Ptr<Object>& data = nullptr, bool ignoreGameState = false, bool isFromAI = false);
  void CastSkillByID(int skillID, bool isRelease = false, const Ptr<Object>& data = nullptr,
                     bool skipSkillState = false);
  static bool IsNeedLockStepSkillKey(const std::string& skillKey);
  /// Asks the server for a switch of cards, unless one is on its way.
  void LockStepCastSkill(int cardIndex, const std::string& skillKey);
  void CastBlock(const VInt3& direction, bool isCast, bool isFightInput = false);
  /// At once, whatever the map and the lock.
  void SendBlockEvent(const VInt3& direction, bool isCast);
  /// Only out of a hit.
  void CastRollUp(const VInt3& direction);
  /// At once, whatever the state and the lock.
  void Transfer(const VInt3& position);

  // ---- Probes; without a collider component they say no

  bool CheckCanMoveByDir(EMoveDirection moveDir, VInt distance, int layerMask) const;
  /// The sides that are free.
  EMoveDirection CheckCanMoveLeftRight(VInt distance, int layerMask) const;
  bool CheckRaycastHitActor(EMoveDirection moveDir, VInt distance, int layerMask, int64_t serialID) const;
  /// A hero who hangs on something cannot.
  bool CanMove(const VInt3& direction) const;
  bool canShake() const;

  // ---- The model's height over the actor's feet

  VInt height() const { return m_height; }
  void SetHeight(VInt height);
  void ResetHeight();
  Ptr<Transform> RootNodeTrans() const;
  void SetRootNodePosition(float x, float y, float z);

  // ---- After the view has moved

  void RegisterLateUpdate(const Delegate<void()>& callback);
  void UnRegisterLateUpdate(const Delegate<void()>& callback) { m_LateUpdateList.remove(callback); }
  void ApplyLateUpdate();

  /// The direction last asked for.
  VInt3 m_MoveDir;
  /// While it is set, commands do nothing.
  bool m_disableInput = false;
  /// The height as battle logic has it.
  VInt m_HeightLogic;
  /// The AI's.
  EMoveDirection m_enumMoveDir = EMoveDirection::None;
  static constexpr VInt m_maxCollideDis = VInt::One, m_maxCollideDisForAI = VInt::Two;

 protected:
  SceneActor* m_SceneActor = nullptr;

 private:
  /// None for a class without a pool.
  static Ptr<ActorController> Fetch(const std::type_info& type);
  bool TakesCommands() const { return !m_disableInput && m_SceneActor; }
  bool IsSteeredThroughServer() const;

  List<Delegate<void()>> m_LateUpdateList;
  VInt m_height;
  bool m_needUpdateHeight = false;
};

class CardActorController : public ActorController {};

class NPCActorController : public ActorController {
 public:
  void Appear();
  static bool IsNPCHasRootMotion(int type) { return type == 1 || type == 2 || type == 10 || type == 10001; }
};

}  // namespace brelm
