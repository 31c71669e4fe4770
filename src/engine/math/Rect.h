#pragma once
#include "engine/math/Vector2.h"

namespace engine {

/// A rectangle: a corner and a size.
class Rect {
 public:
  constexpr Rect() = default;
  constexpr Rect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}
  constexpr Rect(const Vector2& corner, const Vector2& size) : Rect(corner.x, corner.y, size.x, size.y) {}
  static constexpr Rect fromCorners(const Vector2& min, const Vector2& max) { return {min, max - min}; }

  constexpr Vector2 min() const { return {x, y}; }
  constexpr Vector2 max() const { return {x + width, y + height}; }
  constexpr Vector2 size() const { return {width, height}; }
  constexpr Vector2 center() const { return {x + width / 2, y + height / 2}; }

  /// The lower edges belong to the rectangle, the upper ones do not.
  constexpr bool contains(const Vector2& point) const {
    return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
  }
  /// Rectangles that only touch do not overlap.
  constexpr bool overlaps(const Rect& other) const {
    return other.x + other.width > x && other.x < x + width && other.y + other.height > y && other.y < y + height;
  }

  friend constexpr bool operator==(const Rect& a, const Rect& b) = default;

  float x = 0, y = 0, width = 0, height = 0;
};

template <>
struct Convert<Rect> : ConvertNumbers<Rect, 4> {};

}  // namespace engine
