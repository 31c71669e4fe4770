#pragma once
#include "engine/math/Matrix4.h"
#include "engine/math/Ray.h"

namespace engine {

/// A box along the axes.
class Bounds {
 public:
  Bounds() = default;
  Bounds(const Vector3& center, const Vector3& size) : center(center), extents(size / 2) {}
  static Bounds fromCorners(const Vector3& min, const Vector3& max) { return {(min + max) / 2, max - min}; }

  Vector3 min() const { return center - extents; }
  Vector3 max() const { return center + extents; }
  Vector3 size() const { return extents * 2; }

  /// Grows just enough to hold the point or box.
  void encapsulate(const Vector3& point) {
    *this = fromCorners(Vector3::min(min(), point), Vector3::max(max(), point));
  }
  void encapsulate(const Bounds& other) {
    encapsulate(other.min());
    encapsulate(other.max());
  }
  /// Makes the whole size larger by this, half of it on each side.
  void expand(const Vector3& amount) { extents += amount / 2; }

  /// The box around this one after the matrix has placed it.
  Bounds placedBy(const Matrix4& matrix) const;

  /// The faces belong to the box.
  bool contains(const Vector3& point) const {
    const Vector3 way = point - center;
    return std::abs(way.x) <= extents.x && std::abs(way.y) <= extents.y && std::abs(way.z) <= extents.z;
  }
  /// Boxes that touch intersect.
  bool intersects(const Bounds& other) const {
    return Bounds(center, (extents + other.extents) * 2).contains(other.center);
  }
  /// The point of the box that is nearest; the point itself when it lies inside.
  Vector3 closestPoint(const Vector3& point) const { return Vector3::max(min(), Vector3::min(max(), point)); }

  /// Whether the ray meets the box, and how far from its origin; 0 or less when it starts inside.
  bool raycast(const Ray& ray, float& enter) const;

  friend bool operator==(const Bounds& a, const Bounds& b) { return a.center == b.center && a.extents == b.extents; }

  Vector3 center, extents;
};

}  // namespace engine
