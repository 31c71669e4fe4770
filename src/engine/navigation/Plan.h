#pragma once
#include <cmath>

#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"

/// Geometry on the plan of the world, seen from above. Inner part of this folder.
namespace engine {

/// Points nearer than this are the same; polygons smaller than this are none.
inline constexpr double kNear = 1e-3, kTinyArea = 1e-6;

/// Positive to the right of the way from a to b, and as large as twice the triangle.
inline double crossOnPlan(const Vector3& a, const Vector3& b, const Vector3& point) {
  return (double{b.z} - a.z) * (double{point.x} - a.x) - (double{b.x} - a.x) * (double{point.z} - a.z);
}
inline double squareOnPlan(const Vector3& a, const Vector3& b) {
  const double x = double{b.x} - a.x, z = double{b.z} - a.z;
  return x * x + z * z;
}
inline double lengthOnPlan(const Vector3& a, const Vector3& b) { return std::sqrt(squareOnPlan(a, b)); }
/// How far the point lies to the right of the line through a and b.
inline double sideOf(const Vector3& a, const Vector3& b, const Vector3& point) {
  const double length = lengthOnPlan(a, b);
  return length > 0 ? crossOnPlan(a, b, point) / length : 0;
}
/// How far along the way from a to b the point lies.
inline double alongOf(const Vector3& a, const Vector3& b, const Vector3& point) {
  const double length = lengthOnPlan(a, b);
  return length > 0
             ? ((double{b.x} - a.x) * (double{point.x} - a.x) + (double{b.z} - a.z) * (double{point.z} - a.z)) / length
             : 0;
}
inline double areaSeenFromAbove(const List<Vector3>& polygon) {
  double area = 0;
  for (int i = 2; i < polygon.count(); ++i) area += crossOnPlan(polygon[0], polygon[i - 1], polygon[i]) / 2;
  return area;
}
/// The point between a and b at the part 0 to 1 of the way.
inline Vector3 between(const Vector3& a, const Vector3& b, double part) {
  return a + (b - a) * static_cast<float>(part);
}

}  // namespace engine
