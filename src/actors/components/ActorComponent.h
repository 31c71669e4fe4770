#pragma once
#include "math/VInt.h"

namespace brelm {

class BaseSceneActor;
struct CreateActorParam;

/// One aspect of an actor. The actor, or the composite that holds it, calls these operations, in this order over a
/// life:
///
///   SetBaseOwner, Initialize, InitData, OnStartLogic,  (sight, updates, changes)*,
///   OnActorDestory, UnInitialize, OnlyWhenActorDestory, PreStore
///
/// Components are used again and again: each restores its whole state in `Initialize` and `InitData`.
class ActorComponent : public Object {
 public:
  static constexpr int DEFAULT_PRIORITY = 100;

  virtual void SetBaseOwner(BaseSceneActor* actor) { m_OwnerActor = actor; }
  /// Lower ones run first; equal ones in the order in which they were added.
  virtual int UpdatePriority() const { return DEFAULT_PRIORITY; }
  virtual void Initialize() {}
  virtual void UnInitialize() {}
  virtual void InitData(const Ptr<CreateActorParam>& /*data*/) {}
  virtual void OnStartLogic() {}
  /// A rendered frame: for what is seen.
  virtual void Update(float /*deltaTime*/) {}
  /// A tick of logic. On maps without lockstep it comes with the rendered frame, before `Update`.
  virtual void UpdateLogic(VInt /*deltaTime*/) {}
  virtual void OnActorInSight() {}
  virtual void OnActorOutSight() {}
  /// The actor ends, or only its display side.
  virtual void OnActorDestory() {}
  /// The actor itself ends.
  virtual void OnlyWhenActorDestory() {}
  virtual void OnAfterChangePrefab() {}
  /// On the way back into the pool.
  virtual void PreStore() { m_OwnerActor = nullptr; }
  virtual void OnChangeCamp(int /*oldCamp*/) {}

  /// Null while the component lies in a pool.
  BaseSceneActor* GetBaseOwner() const { return m_OwnerActor; }
  /// Raises the payload on the owner's bus; nothing without an owner.
  template <class Payload, class Actor = BaseSceneActor>
  void SendActorComponentEvent(const Payload& payload) const {
    if (Actor* owner = m_OwnerActor) owner->SendActorComponentEvent(payload);
  }

 protected:
  BaseSceneActor* m_OwnerActor = nullptr;
};

}  // namespace brelm
