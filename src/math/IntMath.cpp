#include "math/IntMath.h"

#include "math/VInt3.h"

namespace brelm {
namespace {

VFactor overFactor(int64_t entry) { return {entry, SinCosLookupTable::FACTOR}; }

/// The entry of a table over -1 to 1.
size_t indexOfRatio(int64_t nom, int64_t den) {
  constexpr int32_t kHalf = AcosLookupTable::HALF_COUNT;
  const auto index = static_cast<int32_t>(kHalf + Quotient(kHalf * nom, den));
  return static_cast<size_t>(std::clamp(index, 0, AcosLookupTable::COUNT));
}

/// A ground vector in whole units.
struct Whole {
  explicit Whole(const VInt2& vector) : x(static_cast<int64_t>(vector.x)), y(static_cast<int64_t>(vector.y)) {}
  Whole(int64_t x, int64_t y) : x(x), y(y) {}
  int64_t dot(const Whole& other) const { return x * other.x + y * other.y; }
  VInt2 vector() const { return {static_cast<int32_t>(x), static_cast<int32_t>(y)}; }
  int64_t x, y;
};

}  // namespace

VInt2 IntMath::Divide(const VInt2& a, int64_t b) { return Divide(a, 1, b); }
VInt3 IntMath::Divide(const VInt3& a, int64_t b) { return Divide(a, 1, b); }
VInt2 IntMath::Divide(const VInt2& a, int64_t m, int64_t b) { return {Divide(a.x * m, b), Divide(a.y * m, b)}; }
VInt3 IntMath::Divide(const VInt3& a, int64_t m, int64_t b) {
  return {Divide(a.x * m, b), Divide(a.y * m, b), Divide(a.z * m, b)};
}
VInt2 IntMath::Divide(const VInt2& a, const VFactor& b) { return a / b; }
VInt3 IntMath::Divide(const VInt3& a, const VFactor& b) { return a / b; }

VFactor IntMath::sin(int64_t nom, int64_t den) {
  return overFactor(SinCosLookupTable::sin_table[static_cast<size_t>(SinCosLookupTable::getIndex(nom, den))]);
}
VFactor IntMath::cos(int64_t nom, int64_t den) {
  return overFactor(SinCosLookupTable::cos_table[static_cast<size_t>(SinCosLookupTable::getIndex(nom, den))]);
}
void IntMath::sincos(VFactor& s, VFactor& c, int64_t nom, int64_t den) {
  const auto index = static_cast<size_t>(SinCosLookupTable::getIndex(nom, den));
  s = overFactor(SinCosLookupTable::sin_table[index]);
  c = overFactor(SinCosLookupTable::cos_table[index]);
}
VFactor IntMath::sinByDegree(VInt degrees) {
  const VFactor radians = degToRad(degrees);
  return sin(radians.nom, radians.den);
}
VFactor IntMath::cosByDegree(VInt degrees) {
  const VFactor radians = degToRad(degrees);
  return cos(radians.nom, radians.den);
}
int32_t IntMath::sinByDegreeFast(int32_t degrees) {
  return SinCosLookupTable::degree_sin_table[static_cast<size_t>(SinCosLookupTable::GetDegreeIndex(degrees))];
}
int32_t IntMath::cosByDegreeFast(int32_t degrees) {
  return SinCosLookupTable::degree_cos_table[static_cast<size_t>(SinCosLookupTable::GetDegreeIndex(degrees))];
}

VFactor IntMath::atan2(int64_t y, int64_t x) {
  constexpr int64_t kLast = Atan2LookupTable::DIM - 1;
  const bool isBehind = x < 0;
  const int64_t sign = (y < 0) == isBehind ? 1 : -1, offset = isBehind ? -VIntConst::Pi : 0;
  x = isBehind ? -x : x;
  y = y < 0 ? -y : y;
  const int64_t larger = Max(x, y);
  const int64_t index = Quotient(y * kLast, larger) * Atan2LookupTable::DIM + Quotient(x * kLast, larger);
  // Coordinates beyond 7 x 10^16 wrap; the mask keeps even those inside the table.
  return overFactor((offset + Atan2LookupTable::table[static_cast<size_t>(index & Atan2LookupTable::MASK)]) * sign);
}

VFactor IntMath::acos(int64_t nom, int64_t den) { return overFactor(AcosLookupTable::table[indexOfRatio(nom, den)]); }
VFactor IntMath::asin(int64_t nom, int64_t den) { return overFactor(AsinLookupTable::table[indexOfRatio(nom, den)]); }

VInt IntMath::GetEulerYByDir(const VInt3& dir) {
  const VFactor radians = atan2(dir.x.i, dir.z.i);
  return VInt::Raw(radians.nom * radians.den * 180 / VIntConst::Pi);
}

int32_t IntMath::CeilPowerOfTwo(int32_t x) {
  int32_t filled = x - 1;
  for (const int bits : {1, 2, 4, 8, 16}) filled |= filled >> bits;
  return filled + 1;
}

void IntMath::SegvecToLinegen(const VInt2& src, const VInt2& vec, int64_t& a, int64_t& b, int64_t& c) {
  const Whole start(src), way(vec);
  a = way.y;
  b = -way.x;
  c = way.x * start.y - start.x * way.y;
}

bool IntMath::IsPointOnSegment(const VInt2& src, const VInt2& vec, int64_t x, int64_t y) {
  const Whole start(src), way(vec), reached(x - start.x, y - start.y);
  return reached.dot(way) >= 0 && reached.dot(reached) <= way.dot(way);
}

bool IntMath::IntersectSegment(const VInt2& src1, const VInt2& vec1, const VInt2& src2, const VInt2& vec2,
                               VInt2& point) {
  int64_t a1, b1, c1, a2, b2, c2;
  SegvecToLinegen(src1, vec1, a1, b1, c1);
  SegvecToLinegen(src2, vec2, a2, b2, c2);
  const int64_t det = a1 * b2 - b1 * a2;
  point = VInt2::zero;
  if (det == 0) return false;
  const Whole crossing(Quotient(b1 * c2 - b2 * c1, det), Quotient(a2 * c1 - a1 * c2, det));
  point = crossing.vector();
  return IsPointOnSegment(src1, vec1, crossing.x, crossing.y) && IsPointOnSegment(src2, vec2, crossing.x, crossing.y);
}

bool IntMath::SegIntersectPlg(const VInt2& src, const VInt2& vec, std::span<const VInt2> polygon, VInt2& nearPoint,
                              VInt2& projectVec) {
  nearPoint = projectVec = VInt2::zero;
  if (polygon.size() < 2) return false;
  const auto edgeFrom = [&](size_t corner) { return polygon[(corner + 1) % polygon.size()] - polygon[corner]; };
  bool isHit = false;
  int64_t nearest = 0;
  VInt2 hitEdge;
  for (size_t corner = 0; corner < polygon.size(); ++corner) {
    VInt2 point;
    if (!IntersectSegment(src, vec, polygon[corner], edgeFrom(corner), point)) continue;
    const int64_t distance = (point - src).sqrMagnitudeLong();
    if (isHit && distance >= nearest) continue;
    isHit = true;
    nearest = distance;
    nearPoint = point;
    hitEdge = edgeFrom(corner);
  }
  if (!isHit) return false;
  const Whole edge(hitEdge), rest(src + vec - nearPoint);
  const int64_t along = rest.dot(edge), length = edge.dot(edge);
  projectVec = Whole(Quotient(edge.x * along, length), Quotient(edge.y * along, length)).vector();
  return true;
}

VInt3 IntMath::Transform(const VInt3& point, const VInt3& axis_x, const VInt3& axis_y, const VInt3& axis_z,
                         const VInt3& trans) {
  return (axis_x * point.x + axis_y * point.y + axis_z * point.z) / 1000 + trans;
}

VInt3 IntMath::Transform(const VInt3& point, const VInt3& axis_x, const VInt3& axis_y, const VInt3& axis_z,
                         const VInt3& trans, const VInt3& scale) {
  const auto whole = [](VInt a) { return static_cast<int64_t>(a); };
  const int64_t x = whole(point.x) * whole(scale.x), y = whole(point.y) * whole(scale.y),
                z = whole(point.z) * whole(scale.z);
  const auto along = [&](VInt ofX, VInt ofY, VInt ofZ) {
    return VInt(static_cast<int32_t>((whole(ofX) * x + whole(ofY) * y + whole(ofZ) * z) / 1000000));
  };
  return VInt3(along(axis_x.x, axis_y.x, axis_z.x), along(axis_x.y, axis_y.y, axis_z.y),
               along(axis_x.z, axis_y.z, axis_z.z)) +
         trans;
}

VInt3 IntMath::Transform(const VInt3& point, const VInt3& forward, const VInt3& trans) {
  return Transform(point, VInt3::Cross(VInt3::up, forward), VInt3::up, forward, trans);
}

VInt3 IntMath::Transform(const VInt3& point, const VInt3& forward, const VInt3& trans, const VInt3& scale) {
  return Transform(point, VInt3::Cross(VInt3::up, forward), VInt3::up, forward, trans, scale);
}

}  // namespace brelm
