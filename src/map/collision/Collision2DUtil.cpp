/*
 * Decides whether shapes on the ground meet, and finds the rectangles around them. The tests of a
 * circle against a box or a sector are templates, so that fixed-point and floating-point callers
 * follow the same steps. They measure the way from the shape's centre or apex along its direction
 * and across it, and compare squares to get by without a root. Nothing is kept between calls.
 */
#include "map/collision/Collision2DUtil.h"

#include "engine/math/Rotation.h"

namespace brelm {

namespace {

// A quarter turn with the clock, seen from above: (0, 1) becomes (1, 0). The length stays.
VInt3 rightOf(const VInt3& direction) { return {direction.z, 0, -direction.x}; }
Vector3 rightOf(const Vector3& direction) { return {direction.z, 0, -direction.x}; }

VInt alongOf(const VInt3& way, const VInt3& direction) { return VInt3::Dot2D(way, direction); }
float alongOf(const Vector3& way, const Vector3& direction) { return way.x * direction.x + way.z * direction.z; }

template <class Number>
Number amountOf(Number value) {
  return value < Number() ? -value : value;
}

// Measures how far the centre lies beyond the box on either axis, 0 if it does not. With a radius
// of 5 and halves of 2 across and 4 along, a centre at 5 across and 8 along is 3 and 4 beyond: 9 +
// 16 = 25, which just touches.
template <class Vec, class Number>
bool circleMeetsBox(const Vec& way, Number radius, const Vec& up, Number halfWidth, Number halfHeight) {
  const Number beyondEnd = std::max(amountOf(alongOf(way, up)) - halfHeight, Number());
  const Number beyondSide = std::max(amountOf(alongOf(way, rightOf(up))) - halfWidth, Number());
  return beyondEnd * beyondEnd + beyondSide * beyondSide <= radius * radius;
}

/// `edgeTo` gives the sector's edge on the left (true) or right of its axis.
template <class Vec, class Number, class EdgeTo>
bool circleMeetsSector(const Vec& way, Number squared, Number rA, Number rB, const Vec& forward, EdgeTo edgeTo) {
  if (squared > (rA + rB) * (rA + rB)) return false;
  // Positive when the centre lies to the left of the line, seen from the apex.
  const auto sideOf = [&](const Vec& line) { return way.z * line.x - way.x * line.z; };
  const bool isLeft = sideOf(forward) > Number();
  const Vec edge = edgeTo(isLeft);
  // Between axis and edge the distance checked above is enough.
  if (isLeft ? sideOf(edge) <= Number() : sideOf(edge) >= Number()) return true;

  // The centre lies outside the opening: what counts is its distance from the edge.
  const Number along = alongOf(way, edge);
  if (along < Number()) return squared <= rA * rA;
  const Number across = amountOf(alongOf(way, rightOf(edge)));
  // Beside the edge its line counts, past its end the corner. With rB = 10 and rA = 5, a centre 13
  // along and 4 across gives 16 + 9 = 25 and touches.
  return rB > along ? across <= rA : across * across + (along - rB) * (along - rB) <= rA * rA;
}

void encapsulate(VRect& rect, const VInt2& point) {
  rect.Set(VInt::Min(rect.xMin(), point.x), VInt::Min(rect.yMin(), point.y), VInt::Max(rect.xMax(), point.x),
           VInt::Max(rect.yMax(), point.y));
}

}  // namespace

bool Collision2DUtil::CheckCircleCircle(const VInt3& posA, VInt rA, const VInt3& posB, VInt rB) {
  const VInt dx = posA.x - posB.x, dz = posA.z - posB.z;
  return dx * dx + dz * dz <= (rA + rB) * (rA + rB);
}

bool Collision2DUtil::CheckCircleObb(const VInt3& posA, VInt rA, const VInt3& posB, const VInt3& up, VInt halfWidth,
                                     VInt halfHeight) {
  return circleMeetsBox(posA - posB, rA, up, halfWidth, halfHeight);
}

bool Collision2DUtil::CheckCircleObb(const Vector3& posA, float rA, const Vector3& posB, const Vector3& up,
                                     float halfWidth, float halfHeight) {
  return circleMeetsBox(posA - posB, rA, up, halfWidth, halfHeight);
}

bool Collision2DUtil::CheckPointObb(const VInt3& posA, const VInt3& posB, const VInt3& up, VInt halfWidth,
                                    VInt halfHeight) {
  const VInt3 way = posA - posB;
  return amountOf(alongOf(way, up)) <= halfHeight && amountOf(alongOf(way, rightOf(up))) <= halfWidth;
}

bool Collision2DUtil::CheckCircleSector(const VInt3& posA, VInt rA, const VInt3& posB, VInt rB, const VInt3& forward,
                                        VInt angle) {
  const VInt3 way = posA - posB;
  // The edges turn by whole degrees here; the floating-point version keeps fractions.
  const int half = (angle * 0.5f).scalari();
  return circleMeetsSector(way, way.sqrMagnitude2D(), rA, rB, forward,
                           [&](bool left) { return forward.RotateY(left ? -half : half); });
}

bool Collision2DUtil::CheckCircleSector(const Vector3& posA, float rA, const Vector3& posB, float rB,
                                        const Vector3& forward, float angle) {
  const Vector3 way = posA - posB;
  return circleMeetsSector(way, alongOf(way, way), rA, rB, forward,
                           [&](bool left) { return Rotation::euler(0, angle * (left ? -0.5f : 0.5f), 0) * forward; });
}

bool Collision2DUtil::CheckPointSector(const VInt3& posA, const VInt3& posB, VInt rB, const VInt3& forward,
                                       VInt angle) {
  const VInt3 way = posA - posB;
  const VInt squared = way.sqrMagnitude();
  if (squared > rB * rB) return false;
  // For a point 3 across and 4 ahead and an angle of 60, 4 > 5 * 0.5 holds.
  return angle >= VInt::Num360 ||
         way.x * forward.x + way.z * forward.z > IntMath::Sqrt(squared) * VInt::CosByDegree(angle);
}

VRect Collision2DUtil::GetObbRect(const VInt3& pos, const VInt3& up, VInt halfWidth, VInt halfHeight) {
  // The two reaches add up on each world axis. For the direction (0.6, 0.8) and halves of 10 along
  // and 5 across, (6, 8) + (4, 3) gives (10, 11) to either side.
  const VInt3 along = (up * halfHeight).abs(), across = (rightOf(up) * halfWidth).abs();
  return {pos.xz(), (along + across).xz()};
}

VRect Collision2DUtil::GetSectorRect(const VInt3& pos, VInt radius, const VInt3& forward, VInt angle) {
  // Below this, an end lies at most two quadrants from the axis, on which `axesTo` relies.
  if (angle >= 270) return GetCircleRect(pos, radius);
  VFactor sin, cos;
  IntMath::sincos(sin, cos, ((angle >> 1) * VInt::Deg2Rad).i, VIntConst::Precision);
  const auto turned = [&](int64_t sine) {
    return VInt2(VInt::Raw((forward.x.i * cos.nom + forward.z.i * sine) / sin.den),
                 VInt::Raw((forward.z.i * cos.nom - forward.x.i * sine) / sin.den));
  };
  const VInt2 right = turned(sin.nom), left = turned(-sin.nom);
  const auto onArc = [&](const VInt2& direction) {
    return pos.xz() + VInt2(direction.x * radius, direction.y * radius);
  };

  const int quadrant = GetCoordArea(forward.x, forward.z);
  const auto axesTo = [&](const VInt2& end) {
    const int apart = std::abs(quadrant - GetCoordArea(end.x, end.y));
    // Quadrants 1 and 4 are neighbours, though their numbers differ by 3.
    return apart == 3 ? 1 : apart;
  };
  VRect rect(onArc(right), VInt2::zero);
  encapsulate(rect, onArc(left));
  // The arc bulges farthest where it crosses an axis. Quadrant q lies between the axes q - 1 and q.
  constexpr VInt2 kAxes[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
  // For `forward` (0, 1) and 90 degrees the quadrant is 1, the left end lies in 4 and the right
  // one in 1, so only axis 0 is added. The mask wraps -1 to 3 and 4 to 0.
  for (int axis = quadrant - axesTo(left); axis < quadrant + axesTo(right); ++axis)
    encapsulate(rect, onArc(kAxes[axis & 3]));
  // Three axis points already enclose the apex.
  if (axesTo(left) + axesTo(right) < 3) encapsulate(rect, pos.xz());
  return rect;
}

}  // namespace brelm
