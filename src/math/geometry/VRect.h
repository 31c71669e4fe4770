#pragma once
#include "math/VInt3.h"

namespace brelm {

/// A rectangle on the ground of a battle, along the axes. The left and lower edges belong to it, the right and upper
/// ones do not. Nothing keeps its corners in order; see `OrderMinMax`.
class VRect {
 public:
  constexpr VRect() = default;
  constexpr VRect(VInt left, VInt top, VInt right, VInt bottom)
      : xMinRaw(left.i), yMinRaw(top.i), xMaxRaw(right.i), yMaxRaw(bottom.i) {}
  constexpr VRect(const VInt2& center, const VInt2& extents)
      : xMinRaw(center.x.i - extents.x.i),
        yMinRaw(center.y.i - extents.y.i),
        xMaxRaw(center.x.i + extents.x.i),
        yMaxRaw(center.y.i + extents.y.i) {}
  constexpr void Set(VInt left, VInt top, VInt right, VInt bottom) { *this = VRect(left, top, right, bottom); }

  constexpr VInt xMin() const { return VInt::Raw(xMinRaw); }
  constexpr VInt xMax() const { return VInt::Raw(xMaxRaw); }
  constexpr VInt yMin() const { return VInt::Raw(yMinRaw); }
  constexpr VInt yMax() const { return VInt::Raw(yMaxRaw); }

  constexpr VInt width() const { return VInt::Raw(xMaxRaw - xMinRaw); }
  constexpr VInt height() const { return VInt::Raw(yMaxRaw - yMinRaw); }
  constexpr VInt2 size() const { return {width(), height()}; }
  constexpr VInt2 center() const { return {VInt::Raw((xMinRaw + xMaxRaw) >> 1), VInt::Raw((yMinRaw + yMaxRaw) >> 1)}; }
  /// The centre stays.
  constexpr void width(VInt value) { Resize(xMinRaw, xMaxRaw, value.i); }
  constexpr void height(VInt value) { Resize(yMinRaw, yMaxRaw, value.i); }
  constexpr void size(const VInt2& value) {
    width(value.x);
    height(value.y);
  }
  /// An odd width or height loses its last raw step.
  constexpr void center(const VInt2& value) {
    Move(xMinRaw, xMaxRaw, value.x.i);
    Move(yMinRaw, yMaxRaw, value.y.i);
  }

  constexpr bool Contains(const VInt2& p) const {
    return xMinRaw <= p.x.i && p.x.i < xMaxRaw && yMinRaw <= p.y.i && p.y.i < yMaxRaw;
  }
  /// Looks at x and y, not at z.
  constexpr bool Contains(const VInt3& p) const { return Contains(VInt2(p.x, p.y)); }
  constexpr bool Encapsulates(const VRect& other) const {
    return xMinRaw <= other.xMinRaw && yMinRaw <= other.yMinRaw && xMaxRaw >= other.xMaxRaw && yMaxRaw >= other.yMaxRaw;
  }
  /// Rectangles that only touch do not overlap.
  constexpr bool Overlaps(const VRect& other) const {
    return other.xMaxRaw > xMinRaw && other.xMinRaw < xMaxRaw && other.yMaxRaw > yMinRaw && other.yMinRaw < yMaxRaw;
  }
  /// The same rectangle with its smaller corner first.
  static constexpr VRect OrderMinMax(VRect rect) {
    if (rect.xMinRaw > rect.xMaxRaw) std::swap(rect.xMinRaw, rect.xMaxRaw);
    if (rect.yMinRaw > rect.yMaxRaw) std::swap(rect.yMinRaw, rect.yMaxRaw);
    return rect;
  }

  friend constexpr bool operator==(const VRect& a, const VRect& b) = default;
  /// False for anything but an equal rectangle.
  bool Equals(const Ptr<Object>& other) const { return holds<VRect>(other) && *this == unbox<VRect>(other); }
  int32_t GetHashCode() const;
  std::string ToString() const;

  int64_t xMinRaw = 0, yMinRaw = 0, xMaxRaw = 0, yMaxRaw = 0;

 private:
  static constexpr void Resize(int64_t& min, int64_t& max, int64_t size) {
    const int64_t sum = min + max;
    min = (sum - size) >> 1;
    max = (sum + size) >> 1;
  }
  static constexpr void Move(int64_t& min, int64_t& max, int64_t center) {
    const int64_t half = (max - min) >> 1;
    min = center - half;
    max = center + half;
  }
};

}  // namespace brelm
