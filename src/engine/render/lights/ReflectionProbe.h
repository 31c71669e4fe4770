#pragma once
#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {

class Texture;

/// What shiny things near its object reflect.
class ReflectionProbe : public Component {
 public:
  enum class Mode { Baked, Realtime, Custom };

  Mode mode = Mode::Baked;
  /// The cube that shaders read, baked or given.
  Ptr<Texture> texture;
  float intensity = 1;
  int importance = 1;
  Vector3 center, size{10, 10, 10};
  bool boxProjection = false;
  float blendDistance = 1;
  int resolution = 128;
  uint32_t cullingMask = 0xffffffff;

  Bounds bounds() const;
};

}  // namespace engine
