#pragma once
#include "engine/math/Rotation.h"
#include "math/VInt3.h"

namespace engine {
class Bounds;
class SceneObject;
}  // namespace engine

namespace brelm {

/// Small geometry for battles and scenes. What works on `VInt` is battle logic; what works on floats is for the view.
class MathUtil {
 public:
  /// The axis that a flat measure leaves out.
  enum class AxleType { x, y, z };

  // ---- Battle logic

  /// The end does not belong to the time.
  static constexpr bool IsInTime(VInt t, VInt start, VInt end) { return start <= t && t < end; }
  /// Formula 1 is values1 x values0 + values2; there is no other, any other id gives zero.
  static VInt CalculateByFormulaID(int32_t id, VInt values0, VInt values1, VInt values2);
  static VInt Get2DDistance(const VInt3& pos1, const VInt3& pos2, AxleType type);
  /// On the ground. `sectorForward` has length 1, `cosAngle` is the cosine of half the opening; a radius of 0 or less
  /// sets no limit. The centre itself lies outside.
  static bool IsPositionInSector(const VInt3& position, const VInt3& sectorCenter, const VInt3& sectorForward,
                                 VInt cosAngle, VInt radius);
  /// Turns the position about the height axis through the centre, by whole degrees.
  static VInt3 RotateRound(const VInt3& position, const VInt3& center, VInt angle);

  // ---- Distances and angles for the view

  static constexpr bool IsInTime(float t, float start, float end) { return start <= t && t < end; }
  static float Get2DDistance(const Vector3& pos1, const Vector3& pos2, AxleType type);
  /// The square of the distance.
  static float Get2DDistanceSqrt(const Vector3& pos1, const Vector3& pos2, AxleType type);
  /// On the ground, from the attacker's centre to the edge of the defender's character collider; 0 when either is none.
  static float Get2MonsterDis(const Ptr<SceneObject>& attacker, const Ptr<SceneObject>& defender);

  /// A step from one angle towards another along the shorter way: the part `delta` of it, but no less than `minDelta`
  /// and no more than `maxDelta`. What is nearer than `minDelta` is reached.
  static float LerpAngleClamp(float from, float to, float delta, float minDelta, float maxDelta);
  static Vector3 LerpAngle(const Vector3& from, const Vector3& to, float delta, float minDelta, float maxDelta);
  /// The same with a step of `delta` degrees.
  static float SmoothAngleClamp(float from, float to, float delta, float minDelta, float maxDelta);
  static Vector3 SmoothAngle(const Vector3& from, const Vector3& to, float delta, float minDelta, float maxDelta);

  /// The yaw of a direction as 0 to 65535, and back.
  static int32_t CompressMoveDir(const Vector3& moveDir);
  static Vector3 UncompressMovEulerAngel(int32_t code);
  static Rotation UncompressMoveDir(int32_t code);

  /// A random point around the centre, in the plane that leaves the axis out.
  static Vector3 GetPosInRange(const Vector3& center, float radius, AxleType ignoreAxle);

  // ---- Lines. Those on the ground must not run along the z axis.

  /// `startToEnd` and the inverse of its components are the caller's, who tests one line against many boxes.
  static bool LineBoxIntersection(const Bounds& box, const Vector3& start, const Vector3& end,
                                  const Vector3& startToEnd, const Vector3& oneOverStartToEnd);
  /// On the ground: heights are left out.
  static constexpr float Vector3Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.z * b.z; }
  static constexpr float DotMultiply(const Vector3& sp, const Vector3& ep, const Vector3& op) {
    return Vector3Dot(op - sp, op - ep);
  }
  /// Where op stands beside the way from sp to ep: 0 at sp, 1 at ep.
  static float Relation(const Vector3& sp, const Vector3& ep, const Vector3& op);
  /// The point of the line that is nearest to op, at height 0.
  static Vector3 Perpendicular(const Vector3& sp, const Vector3& ep, const Vector3& op);
  static Vector3 GetPoint_LineIntersectsPoint(const Vector3& pt1, const Vector3& pt2, const Vector3& pt3);
  /// The heights of the two points stay as they are.
  static void GetPoint_LineIntersectsCircle(const Vector3& center, float r, const Vector3& sp1, const Vector3& sp2,
                                            Vector3& p1, Vector3& p2);
  /// The part of `destVec` that is square to `dirVec`.
  static Vector3 GetVerticalVector(const Vector3& destVec, const Vector3& dirVec);
};

}  // namespace brelm
