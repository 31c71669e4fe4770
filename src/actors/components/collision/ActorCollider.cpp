#include "actors/components/collision/ActorCollider.h"

#include "core/pools/ObjectPool.h"

namespace brelm {
namespace {

struct ShapePools {
  static constexpr int kLimit = 130;
  ObjectPool<ActorColliderBase> capsules{5, kLimit, [] { return make<ActorColliderCapsule>(); }};
  ObjectPool<ActorColliderBase> circles{130, kLimit, [] { return make<ActorColliderCircular>(); }};
  uint32_t nextID = 0;

  ObjectPool<ActorColliderBase>& Of(bool isCapsule) { return isCapsule ? capsules : circles; }
};

}  // namespace

template <class T>
Ptr<T> ActorColliderBase::GetActorColliderFromPool() {
  auto& pools = processState<ShapePools>();
  const Ptr<ActorColliderBase> shape = pools.Of(std::is_same_v<T, ActorColliderCapsule>).Fetch();
  shape->m_instanceID = pools.nextID++;
  return static_cast<T*>(shape.raw());
}
template Ptr<ActorColliderCircular> ActorColliderBase::GetActorColliderFromPool();
template Ptr<ActorColliderCapsule> ActorColliderBase::GetActorColliderFromPool();

void ActorColliderBase::StoreActorCollider(const Ptr<ActorColliderBase>& collider) {
  if (!collider) return;
  processState<ShapePools>().Of(collider->GetColliderType() == ActorColliderType::Capsule).Store(collider);
}

void ActorColliderBase::InitActorInfo(ActorType actorType, CampType campType) {
  m_actorType = actorType;
  m_campType = campType;
}

void ActorColliderBase::UpdateData(const VInt3& pos, const VInt3& forward) {
  m_pos = pos;
  m_forward = forward;
  m_right = {forward.z, VInt::zero, -forward.x};
}

VRect ActorColliderCircular::GetBound() const { return {m_pos.xz(), VInt2(m_radius, m_radius)}; }

void ActorColliderCapsule::Init(VInt radius, VInt length, VInt offsetX, VInt offsetZ) {
  m_radius = radius;
  m_length = length;
  m_offsetX = offsetX;
  m_offsetZ = offsetZ;
}

void ActorColliderCapsule::UpdateData(const VInt3& pos, const VInt3& forward) {
  ActorColliderBase::UpdateData(pos, forward);
  const VInt3 ahead(forward.x, VInt::zero, forward.z);
  const VInt3 centre = pos + m_right * m_offsetX + ahead * m_offsetZ;
  const VInt3 half = ahead * (m_length / 2 - m_radius);
  m_center0 = centre + half;
  m_center1 = centre - half;
}

VRect ActorColliderCapsule::GetBound() const {
  return {VInt::Min(m_center0.x, m_center1.x) - m_radius, VInt::Min(m_center0.z, m_center1.z) - m_radius,
          VInt::Max(m_center0.x, m_center1.x) + m_radius, VInt::Max(m_center0.z, m_center1.z) + m_radius};
}

}  // namespace brelm
