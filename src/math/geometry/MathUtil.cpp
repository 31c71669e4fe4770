/*
 * Measures distances, steps angles and intersects lines, for battle logic in fixed-point `VInt`
 * and for the view in floats. Flat distances take the difference of two points, drop one component
 * and measure the rest. The angle functions let `lerpAngle` or `moveTowardsAngle` propose a new
 * angle and then bound the step with `stepWithin`; their vector forms do this for each component
 * by itself. The line functions on the ground read x and z and return height 0 or leave heights
 * alone. Nothing is stored here between calls.
 */
#include "math/geometry/MathUtil.h"

#include "engine/base/Random.h"
#include "engine/math/Bounds.h"

namespace brelm {
namespace {

/// The vector without its part along the axis.
template <class V>
V flattened(V vector, MathUtil::AxleType ignored) {
  (ignored == MathUtil::AxleType::x ? vector.x : ignored == MathUtil::AxleType::y ? vector.y : vector.z) = 0;
  return vector;
}

/// Holds the step from `from` to `next` between two sizes, whatever its direction.
float stepWithin(float from, float next, float minDelta, float maxDelta) {
  // The size is the plain difference, so `next` must not be wrapped into one turn: 360 after 350
  // is a step of 10, but 0 would be one of -350. With a minimum of 5, 353 after 350 becomes 355.
  // When `next` equals `from` the sign is 0 and nothing moves.
  const float size = std::abs(next - from);
  const float sign = next > from ? 1.0f : next < from ? -1.0f : 0.0f;
  if (size < minDelta) return from + sign * minDelta;
  return size > maxDelta ? from + sign * maxDelta : next;
}

/// One axis of a line against a box: how far along the line the near face lies, 0 when the start is between the faces.
/// False when both ends lie beyond the same face.
bool reachFace(float start, float end, float min, float max, float oneOverWay, float& share, bool& isOutside) {
  share = 0;
  // The faces themselves count as between, and `isOutside` keeps what an earlier axis has set.
  if (start >= min && start <= max) return true;
  const bool isBelow = start < min;
  if (isBelow ? end < min : end > max) return false;
  isOutside = true;
  // From 0 to 8 with the near face at 2, this is 2 * 1/8 = 0.25. A line parallel to the faces does
  // not get here, since both its ends then lie beyond the same one.
  share = ((isBelow ? min : max) - start) * oneOverWay;
  return true;
}

}  // namespace

VInt MathUtil::CalculateByFormulaID(int32_t id, VInt values0, VInt values1, VInt values2) {
  return id == 1 ? values1 * values0 + values2 : VInt::zero;
}

VInt MathUtil::Get2DDistance(const VInt3& pos1, const VInt3& pos2, AxleType type) {
  return flattened(pos1 - pos2, type).magnitude();
}

bool MathUtil::IsPositionInSector(const VInt3& position, const VInt3& sectorCenter, const VInt3& sectorForward,
                                  VInt cosAngle, VInt radius) {
  const VInt3 way = position - sectorCenter;
  const VInt squared = way.sqrMagnitude2D();
  // Squares are compared, so that far positions drop out before a root is taken. A position
  // exactly at the radius stays in.
  if (radius > VInt::zero && squared > radius * radius) return false;
  // The left side is the distance times the cosine of the angle to `sectorForward`, so neither a
  // division nor an arc cosine is needed. A way of (3, 0, 4) with forward (0, 0, 1) and cosine 0.5
  // compares 4 with 5 * 0.5 and is inside.
  return way.x * sectorForward.x + way.z * sectorForward.z > IntMath::Sqrt(squared) * cosAngle;
}

VInt3 MathUtil::RotateRound(const VInt3& position, const VInt3& center, VInt angle) {
  const Rotation turn = Rotation::angleAxis(static_cast<float>(angle.scalari()), Vector3::up);
  // A rotation acts about the origin, so the offset from the centre is turned and the centre added
  // back.
  return center + VInt3(turn * (position - center).vec3());
}

float MathUtil::Get2DDistance(const Vector3& pos1, const Vector3& pos2, AxleType type) {
  return flattened(pos1 - pos2, type).length();
}

float MathUtil::Get2DDistanceSqrt(const Vector3& pos1, const Vector3& pos2, AxleType type) {
  return flattened(pos1 - pos2, type).lengthSquared();
}

float MathUtil::LerpAngleClamp(float from, float to, float delta, float minDelta, float maxDelta) {
  // From here on at least `minDelta` is left to go, so a step raised to that minimum cannot pass
  // the target. The return is `to` as given, which may be a whole turn away from `from`: 359
  // towards 1 gives 1.
  if (std::abs(deltaAngle(to, from)) < minDelta) return to;
  return stepWithin(from, lerpAngle(from, to, delta), minDelta, maxDelta);
}

Vector3 MathUtil::LerpAngle(const Vector3& from, const Vector3& to, float delta, float minDelta, float maxDelta) {
  return Vector3::each(from, to, [=](float a, float b) { return LerpAngleClamp(a, b, delta, minDelta, maxDelta); });
}

float MathUtil::SmoothAngleClamp(float from, float to, float delta, float minDelta, float maxDelta) {
  if (std::abs(deltaAngle(to, from)) < minDelta) return to;
  // The limits overrule `delta`: 2 degrees with a minimum of 3 move by 3.
  return stepWithin(from, moveTowardsAngle(from, to, delta), minDelta, maxDelta);
}

Vector3 MathUtil::SmoothAngle(const Vector3& from, const Vector3& to, float delta, float minDelta, float maxDelta) {
  return Vector3::each(from, to, [=](float a, float b) { return SmoothAngleClamp(a, b, delta, minDelta, maxDelta); });
}

int32_t MathUtil::CompressMoveDir(const Vector3& moveDir) {
  // The half rounds to the nearest code: a yaw of 90 gives 16383.75, with the half 16384.25, and
  // so 16384.
  return truncateTo<int32_t>(Rotation::look(moveDir).eulerAngles().y * 65535 / 360 + 0.5f);
}

// The factor is 360 / 65535, so 16384 comes back as about 90.001 degrees.
Vector3 MathUtil::UncompressMovEulerAngel(int32_t code) { return {0, static_cast<float>(code) * 0.005493248f, 0}; }

Rotation MathUtil::UncompressMoveDir(int32_t code) { return Rotation::euler(UncompressMovEulerAngel(code)); }

Vector3 MathUtil::GetPosInRange(const Vector3& center, float radius, AxleType ignoreAxle) {
  // The distance is spread evenly over the radius, not over the area, so points lie denser near
  // the centre. Both draws leave the seeded sequence of `RandomMgr` untouched.
  const float range = Random::range(0.0f, radius);
  // A whole number of radians: it spreads over the circle as well as degrees would.
  const auto angle = static_cast<float>(Random::range(0, 360));
  const float across = range * std::cos(angle), along = range * std::sin(angle);
  switch (ignoreAxle) {
    case AxleType::x:
      return center + Vector3(0, across, along);
    case AxleType::y:
      return center + Vector3(across, 0, along);
    case AxleType::z:
      return center + Vector3(across, along, 0);
  }
  // Reached only by a value outside the enumeration.
  return center;
}

bool MathUtil::LineBoxIntersection(const Bounds& box, const Vector3& start, const Vector3& end,
                                   const Vector3& startToEnd, const Vector3& oneOverStartToEnd) {
  constexpr float kSlack = 0.001f;
  const Vector3 min = box.min(), max = box.max();
  Vector3 share;
  bool isOutside = false;
  if (!reachFace(start.x, end.x, min.x, max.x, oneOverStartToEnd.x, share.x, isOutside) ||
      !reachFace(start.y, end.y, min.y, max.y, oneOverStartToEnd.y, share.y, isOutside) ||
      !reachFace(start.z, end.z, min.z, max.z, oneOverStartToEnd.z, share.z, isOutside))
    return false;
  // The start lies between the faces on all three axes, so it is in the box.
  if (!isOutside) return true;
  // The last face to be reached is the one through which the line can enter.
  const float entry = std::max({share.x, share.y, share.z});
  // Written as a negation so that NaN counts as a miss too.
  if (!(entry >= 0 && entry <= 1)) return false;
  // For a box from 0 to 2 on each axis and a line from (-2, 1, 1) to (2, 1, 1), the entry is 0.5
  // and the point (0, 1, 1).
  const Vector3 p = start + startToEnd * entry;
  // The point lies on a face, where rounding can put it just outside; the slack keeps such hits.
  return p.x > min.x - kSlack && p.x < max.x + kSlack && p.y > min.y - kSlack && p.y < max.y + kSlack &&
         p.z > min.z - kSlack && p.z < max.z + kSlack;
}

float MathUtil::Relation(const Vector3& sp, const Vector3& ep, const Vector3& op) {
  // `DotMultiply` takes the shared corner last, here sp. With sp (0, 0, 0), ep (4, 0, 0) and op
  // (1, 0, 3) this is 4 / 16 = 0.25. The result goes below 0 or above 1 when op stands beyond an
  // end, and sp and ep must differ on the ground.
  return DotMultiply(op, ep, sp) / Vector3Dot(sp - ep, sp - ep);
}

Vector3 MathUtil::Perpendicular(const Vector3& sp, const Vector3& ep, const Vector3& op) {
  const float share = Relation(sp, ep, op);
  return {sp.x + (ep.x - sp.x) * share, 0, sp.z + (ep.z - sp.z) * share};
}

Vector3 MathUtil::GetPoint_LineIntersectsPoint(const Vector3& pt1, const Vector3& pt2, const Vector3& pt3) {
  const float slope = (pt1.z - pt2.z) / (pt1.x - pt2.x), height = pt1.z - slope * pt1.x;
  // The foot of the perpendicular from pt3 on z = slope x + height. For a line through (0, 0, 0)
  // and (2, 0, 2) and pt3 at (2, 0, 0), x is 2 / 2 = 1 and the foot (1, 0, 1).
  const float x = (pt3.x + slope * pt3.z - slope * height) / (slope * slope + 1);
  return {x, 0, height + slope * x};
}

void MathUtil::GetPoint_LineIntersectsCircle(const Vector3& center, float r, const Vector3& sp1, const Vector3& sp2,
                                             Vector3& p1, Vector3& p2) {
  // The line z = slope x + height, put into the equation of the circle, leaves a x^2 - b x + c = 0.
  const float slope = (sp2.z - sp1.z) / (sp2.x - sp1.x), height = sp2.z - sp2.x * slope;
  const float a = slope * slope + 1, b = center.x + center.x - slope * 2 * (height - center.z);
  const float c = center.x * center.x + (height - center.z) * (height - center.z) - r * r;
  // The line has to meet the circle, or the root is NaN and so are both points. For radius 5 about
  // the origin and the line z = 3, a is 1, b 0 and c -16, so the root is 8 and x is 4 and -4. p1
  // gets the larger x.
  const float root = std::sqrt(b * b + -4 * a * c);
  p1.x = (b + root) / (a + a);
  p2.x = (b - root) / (a + a);
  p1.z = height + slope * p1.x;
  p2.z = height + slope * p2.x;
}

Vector3 MathUtil::GetVerticalVector(const Vector3& destVec, const Vector3& dirVec) {
  const Vector3 normal = Vector3::cross(dirVec, destVec);
  // Parallel vectors, or a zero one, leave no part that is square to `dirVec`.
  if (normal == Vector3::zero) return Vector3::zero;
  const Vector3 aside = Vector3::cross(normal, dirVec);
  if (aside == Vector3::zero) return Vector3::zero;
  // Only the direction is kept, so the length of `dirVec` does not matter. For `destVec` (3, 4, 0)
  // and `dirVec` (1, 0, 0) the unit is (0, 1, 0) and the result (0, 4, 0).
  const Vector3 unit = aside.normalized();
  return unit * Vector3::dot(destVec, unit);
}

}  // namespace brelm
