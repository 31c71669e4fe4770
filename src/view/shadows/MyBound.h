#pragma once
#include "Ground.h"
#include "engine/math/Bounds.h"

namespace brelm {

/// A box by its corners, in the space of a light. Unlike `Bounds` it can hold nothing, and so it begins: its corners
/// are then the wrong way round.
struct MyBound {
  void SetNull() { *this = {}; }
  void SetMinMax(const Vector3& least, const Vector3& most) { min = least, max = most; }
  Vector3 GetCenter() const { return (max + min) / 2; }
  Vector3 GetExtent() const { return (max - min) / 2; }

  void Encapsulate(const Vector3& point) { Encapsulate(MyBound{point, point}); }
  void Encapsulate(const MyBound& other) { SetMinMax(Vector3::min(min, other.min), Vector3::max(max, other.max)); }

  /// Its extent is negative along an axis on which the two lie apart.
  MyBound Overlap(const MyBound& other) const { return {Vector3::max(min, other.min), Vector3::min(max, other.max)}; }
  bool Contains(const MyBound& other) const {
    return Intersects({other.min, other.min}) && Intersects({other.max, other.max});
  }
  /// Boxes that touch intersect.
  bool Intersects(const MyBound& other) const {
    const Vector3 shared = Overlap(other).GetExtent();
    return shared.x >= 0 && shared.y >= 0 && shared.z >= 0;
  }
  /// As the light sees it.
  float AreaXY() const { return std::max(max.x - min.x, 0.0f) * std::max(max.y - min.y, 0.0f); }
  float IntersectAreaXY(const MyBound& other) const { return Overlap(other).AreaXY(); }

  Vector3 min{1e6f, 1e6f, 1e6f}, max{-1e6f, -1e6f, -1e6f};
};

}  // namespace brelm
