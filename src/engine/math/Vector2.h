#pragma once
#include "engine/math/NumberList.h"
#include "engine/math/Vector.h"

namespace engine {

/// A point or size on a flat thing: the screen, a texture, a panel.
class Vector2 : public Vector<Vector2> {
 public:
  constexpr Vector2() = default;
  constexpr Vector2(float x, float y) : x(x), y(y) {}

  static constexpr float dot(const Vector2& a, const Vector2& b) { return a.x * b.x + a.y * b.y; }
  template <class F>
  static constexpr Vector2 each(const Vector2& a, const Vector2& b, F apply) {
    return {apply(a.x, b.x), apply(a.y, b.y)};
  }

  static const Vector2 zero, one, up, right;

  float x = 0, y = 0;
};
inline constexpr Vector2 Vector2::zero{0, 0}, Vector2::one{1, 1}, Vector2::up{0, 1}, Vector2::right{1, 0};

template <>
struct Convert<Vector2> : ConvertNumbers<Vector2, 2> {};

}  // namespace engine
