#pragma once
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace engine {

/// What a widget is drawn as: corners in its own space, four for each quad, from bottom left clockwise. A triangle is a
/// quad whose second and third corner are the same.
struct UiGeometry {
  std::vector<Vector3> vertices;
  std::vector<Vector2> uvs;
  std::vector<Color> colors;

  int count() const noexcept { return static_cast<int>(vertices.size()); }
  void add(const Vector3& vertex, const Vector2& uv, const Color& color) {
    vertices.push_back(vertex);
    uvs.push_back(uv);
    colors.push_back(color);
  }
  void clear() {
    vertices.clear();
    uvs.clear();
    colors.clear();
  }
};

}  // namespace engine
