#pragma once
#include "actors/ActorType.h"
#include "actors/CampType.h"
#include "map/collision/ColliderExportInfo.h"
#include "math/geometry/VRect.h"

namespace brelm {

/// The outline of an actor on the ground. Heights are carried along and never looked at.
class ActorColliderBase : public Object {
 public:
  /// For ActorColliderCircular and ActorColliderCapsule. Whoever takes one sets all of it.
  template <class T>
  static Ptr<T> GetActorColliderFromPool();
  static void StoreActorCollider(const Ptr<ActorColliderBase>& collider);

  void InitActorInfo(ActorType actorType, CampType campType);
  virtual void UpdateData(const VInt3& pos, const VInt3& forward);
  virtual ActorColliderType GetColliderType() const = 0;
  virtual VRect GetBound() const = 0;

  /// Another for every use, so that nothing remembered about the last one fits it.
  uint32_t m_instanceID = 0;
  ActorType m_actorType = ActorType::None;
  CampType m_campType = CampType::GreenCamp;
  VInt3 m_pos, m_forward, m_right;
};

class ActorColliderCircular : public ActorColliderBase {
 public:
  void Init(VInt radius) { m_radius = radius; }
  ActorColliderType GetColliderType() const override { return ActorColliderType::Sphere; }
  VRect GetBound() const override;

  VInt m_radius;
};

/// Two half circles and what lies between them, along the actor's forward.
class ActorColliderCapsule : public ActorColliderBase {
 public:
  /// The length is that from tip to tip; the offsets go to the right and ahead.
  void Init(VInt radius, VInt length, VInt offsetX, VInt offsetZ);
  void UpdateData(const VInt3& pos, const VInt3& forward) override;
  ActorColliderType GetColliderType() const override { return ActorColliderType::Capsule; }
  VRect GetBound() const override;

  VInt m_radius, m_length, m_offsetX, m_offsetZ;
  /// Of the front and of the back circle.
  VInt3 m_center0, m_center1;
};

}  // namespace brelm
