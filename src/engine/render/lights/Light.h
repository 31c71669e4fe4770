#pragma once
#include "engine/base/Containers.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {

class Texture;

/// Lights the scene from where its object stands, along its forward. Kept for shaders and for the game; nothing is lit
/// here.
class Light : public Component {
 public:
  enum class Type { Spot, Directional, Point, Area };
  enum class Shadows { None, Hard, Soft };
  enum class Mode { Automatic, Important, Unimportant };

  Type type = Type::Point;
  Color color = Color::white;
  float intensity = 1;
  float bounceIntensity = 1;
  float range = 10;
  /// Degrees, of a spot.
  float spotAngle = 30;
  Mode mode = Mode::Automatic;
  /// One bit for each layer that it lights.
  uint32_t cullingMask = 0xffffffff;
  Ptr<Texture> cookie;

  Shadows shadows = Shadows::None;
  float shadowStrength = 1;
  float shadowBias = 0.05f;
  float shadowNormalBias = 0.4f;
  float shadowNearPlane = 0.2f;

  /// Enabled ones on active objects, in the order in which they were switched on.
  static List<Ptr<Light>> all();

  // A class that overrides one of these calls it as well.
  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
