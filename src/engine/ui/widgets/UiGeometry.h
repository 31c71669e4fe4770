#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace engine {

class Material;
class Shader;
class Texture;

/// What a widget is drawn with. Neighbours that look alike in this way are drawn together.
struct UiLook {
  Ptr<Material> material;
  Ptr<Texture> texture;
  Ptr<Shader> shader;
  int layer = 0;
  friend bool operator==(const UiLook&, const UiLook&) = default;
};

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
