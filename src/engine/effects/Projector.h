#pragma once
#include <array>
#include <optional>

#include "engine/scene/Component.h"

namespace engine {

class Material;
class Plane;
class Vector3;

/// Casts its material onto what lies before it, like a slide projector. It keeps its settings and knows where its light
/// falls.
class Projector : public Component {
 public:
  float near = 0.1f;
  float far = 100;
  /// Degrees from the lower to the upper edge.
  float fieldOfView = 60;
  /// Width by height.
  float aspect = 1;
  bool orthographic = false;
  /// Half the height of the light when it is orthographic.
  float orthographicSize = 10;
  Ptr<Material> material;
  /// One bit for each layer on which nothing is cast.
  uint32_t ignoredLayers = 0;

  /// Where the four edges of the light meet the plane, from the bottom left clockwise. Nothing when an edge does not
  /// meet it.
  std::optional<std::array<Vector3, 4>> cornersOn(const Plane& plane) const;
};

}  // namespace engine
