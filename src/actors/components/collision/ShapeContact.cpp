#include "actors/components/collision/ShapeContact.h"

#include "actors/components/collision/ActorCollider.h"

namespace brelm {
namespace {

constexpr VInt ms_playerToPlayerRadiusScale = VInt::PointFive;

struct Contact {
  VInt3 normal;
  VInt gap;
};

VInt3 wayOnGround(const VInt3& to, const VInt3& from) { return {to.x - from.x, VInt::zero, to.z - from.z}; }

/// The two ways lead to different sides along the axis. Zero counts as positive.
bool straddle(const VInt3& a, const VInt3& b, const VInt3& axis) {
  return (VInt3::DotXZLong(a, axis) < 0) != (VInt3::DotXZLong(b, axis) < 0);
}

/// Of two circles whose centres lie that way apart. On the same spot any direction will do, if it is the same for all.
Contact roundContact(const VInt3& way, VInt radii) {
  const VInt distance = way.magnitude2D();
  return {distance == VInt::zero ? VInt3::forward : way / distance, distance - radii};
}

/// With the straight side of a capsule, from whose axis that way leads.
Contact sideContact(const VInt3& way, const VInt3& right, VInt radii) {
  const VInt lateral = VInt3::Dot2D(way, right);
  return {lateral > VInt::zero ? right : -right, VInt::Abs(lateral) - radii};
}

Contact circleCircle(const ActorColliderCircular& a, const ActorColliderCircular& b, bool isPlayerToPlayer) {
  const VInt radii = a.m_radius + b.m_radius;
  const bool isCloser = isPlayerToPlayer && !a.m_pos.IsEqualXZ(b.m_pos);
  return roundContact(wayOnGround(a.m_pos, b.m_pos), isCloser ? radii * ms_playerToPlayerRadiusScale : radii);
}

/// The normal points at the circle.
Contact circleCapsule(const ActorColliderCircular& circle, const ActorColliderCapsule& capsule) {
  const VInt radii = circle.m_radius + capsule.m_radius;
  const VInt3 d0 = wayOnGround(circle.m_pos, capsule.m_center0), d1 = wayOnGround(circle.m_pos, capsule.m_center1);
  if (straddle(d0, d1, capsule.m_forward)) {
    const Contact side = sideContact(d1, capsule.m_right, radii);
    return {side.normal.normalized(), side.gap};
  }
  const auto along = [&](const VInt3& way) { return std::abs(VInt3::DotXZLong(way, capsule.m_forward)); };
  return roundContact(along(d0) < along(d1) ? d0 : d1, radii);
}

Contact capsuleCapsule(const ActorColliderCapsule& own, const ActorColliderCapsule& other) {
  const auto between = [&](int i, int j) {
    return wayOnGround(i == 0 ? own.m_center0 : own.m_center1, j == 0 ? other.m_center0 : other.m_center1);
  };
  int i = 0, j = 0;
  for (const auto& [k, l] : {std::pair(0, 1), std::pair(1, 0), std::pair(1, 1)}) {
    if (between(k, l).sqrMagnitudeL() < between(i, j).sqrMagnitudeL()) std::tie(i, j) = std::pair(k, l);
  }
  const VInt3 nearest = between(i, j), toFarEnd = between(i, 1 - j), fromFarEnd = between(1 - i, j);
  const VInt radii = own.m_radius + other.m_radius;

  // The own side is an alternative wherever the other's nearest end lies beside it.
  Contact contact;
  std::optional<Contact> ownSide;
  const bool isBeside = straddle(nearest, fromFarEnd, own.m_forward);
  if (straddle(nearest, toFarEnd, other.m_forward)) {
    contact = sideContact(nearest, other.m_right, radii);
    if (isBeside && straddle(fromFarEnd, nearest, other.m_forward))
      ownSide = sideContact(fromFarEnd, own.m_right, radii);
  } else {
    contact = roundContact(nearest, radii);
    if (isBeside) ownSide = sideContact(nearest, own.m_right, radii);
  }
  return ownSide && ownSide->gap < contact.gap ? *ownSide : contact;
}

Contact contactByTypes(const ActorColliderBase& mover, const ActorColliderBase& other, bool isPlayerToPlayer) {
  const auto isCircle = [](const auto& shape) { return shape.GetColliderType() == ActorColliderType::Sphere; };
  const auto circle = [](const auto& shape) -> auto& { return static_cast<const ActorColliderCircular&>(shape); };
  const auto capsule = [](const auto& shape) -> auto& { return static_cast<const ActorColliderCapsule&>(shape); };
  if (isCircle(mover)) {
    return isCircle(other) ? circleCircle(circle(mover), circle(other), isPlayerToPlayer)
                           : circleCapsule(circle(mover), capsule(other));
  }
  if (!isCircle(other)) return capsuleCapsule(capsule(mover), capsule(other));
  const Contact reverse = circleCapsule(circle(other), capsule(mover));
  return {-reverse.normal, reverse.gap};
}

}  // namespace

ActorCollisionPair contactOf(const ActorColliderBase& mover, const ActorColliderBase& other, bool isPlayerToPlayer) {
  const Contact contact = contactByTypes(mover, other, isPlayerToPlayer);
  return {isPlayerToPlayer, contact.normal, contact.gap};
}

}  // namespace brelm
