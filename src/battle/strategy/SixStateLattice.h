#pragma once
#include <cmath>

#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// A cell of the strategy map, or a tile of its ground.
struct SLGGridItem {
  bool operator==(const SLGGridItem&) const = default;

  int32_t x = 0, y = 0;
  int64_t idx = 0;
};

/// Rhombi on the ground of the strategy map: x runs along +x, y forward and to the left.
struct SixStateLattice {
  static constexpr float m_Angle = 53.06657f, m_CosAngle = 0.6008867f, m_SinAngle = 0.7993342f, m_TanAngle = 1.3302578f;
  /// The sides of a cell and of a tile, which is a hair less than 30 cells wide.
  static constexpr float m_GridSide = 2.7391932f, m_MapSide = 82.1738f;

  /// Whole numbers are the corners.
  template <class Number>
  constexpr Vector3 ToScene(Number x, Number y) const {
    const float along = side * static_cast<float>(x), across = side * static_cast<float>(y);
    return {along - across * m_CosAngle, 0, across * m_SinAngle};
  }
  constexpr Vector2 FromScene(const Vector3& position) const {
    return {(position.x + position.z / m_TanAngle) / side, position.z / (side * m_SinAngle)};
  }
  SLGGridItem CellAt(const Vector3& position) const {
    const Vector2 place = FromScene(position);
    return {truncateTo<int>(std::floor(place.x)), truncateTo<int>(std::floor(place.y))};
  }

  float side;
};

inline constexpr SixStateLattice kSixStateCells{SixStateLattice::m_GridSide},
    kSixStateTiles{SixStateLattice::m_MapSide};

}  // namespace brelm
