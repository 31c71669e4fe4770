#pragma once
#include <string_view>

#include "math/geometry/MathUtil.h"

namespace engine {
class Transform;
}

/// What lies around a point: ground, colliders, directions.
namespace brelm::BrelmTools {

using AxleType = MathUtil::AxleType;

/// A little above the ground at that x and z; (0, 0, 0) where there is none.
Vector3 GetRayCastGroundPosition(const Vector3& rayxz);
/// The height of the ground. Without ray cast it comes from the map, and ground more than 2 above the position is
/// passed over: the position's own height is the answer then.
VInt HeroToGroundDis(const VInt3& heroPos, bool useRaycast);

/// A wall or a closed door meets the line. One in which it begins does not count.
bool IsWallBetween(const Vector3& from, const Vector3& to);

/// Whether a box collider with one of the tags lies within the radius. Those with "_a" in their names do not count. The
/// second tag may be empty.
bool CheckHasCollider(const Ptr<Transform>& trans, float radius, int layer, std::string_view targetTag,
                      std::string_view targetTag_sec);
bool CheckHasCollider(const Vector3& pos, float radius, int layer);

/// Whether the target is near, or lies away from the direction by at least the angle of the level: 5 degrees for level
/// 0, 90 for level 1, any for others.
bool IsGetPosition(const Vector3& pos, const Vector3& targetPos, const Vector3& dir, int needCheckAngelLv);

inline Vector3 GetPosInRange(const Vector3& centre, float radius, AxleType ignoreAxle) {
  return MathUtil::GetPosInRange(centre, radius, ignoreAxle);
}
inline Vector3 UncompressMovEulerAngel(int moveDir) { return MathUtil::UncompressMovEulerAngel(moveDir); }
inline Rotation UncompressMoveDir(int moveDir) { return MathUtil::UncompressMoveDir(moveDir); }

}  // namespace brelm::BrelmTools
