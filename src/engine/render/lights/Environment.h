#pragma once
#include "engine/base/Containers.h"
#include "engine/math/Color.h"
#include "engine/math/Vector4.h"

namespace engine {

class Light;
class Material;
class Scene;
class Texture;

/// One baked light map of a scene.
struct LightMap {
  Ptr<Texture> color, direction, shadowMask;
  friend bool operator==(const LightMap&, const LightMap&) = default;
};

/// Fog, ambient light, sky and light maps. Every scene has its own, which its file sets in the member "environment";
/// those of the active one are in force.
class Environment : public Object {
 public:
  enum class FogMode { Linear = 1, Exponential, ExponentialSquared };
  enum class AmbientMode { Sky = 0, Gradient = 1, Flat = 3, Custom = 4 };

  /// That of the active scene.
  static Environment& current();
  static Environment& of(Scene& scene);

  bool fog = false;
  Color fogColor{0.5f, 0.5f, 0.5f, 1};
  FogMode fogMode = FogMode::ExponentialSquared;
  float fogDensity = 0.01f;
  float fogStart = 0, fogEnd = 300;

  AmbientMode ambientMode = AmbientMode::Sky;
  /// The sky colour is also that of flat ambient light.
  Color ambientSky{0.212f, 0.227f, 0.259f, 1};
  Color ambientEquator{0.114f, 0.125f, 0.133f, 1};
  Color ambientGround{0.047f, 0.043f, 0.035f, 1};
  float ambientIntensity = 1;

  Ptr<Material> sky;
  Ptr<Light> sun;
  /// A cube, or none for that of the sky.
  Ptr<Texture> reflection;
  float reflectionIntensity = 1;

  /// A copy: changing it changes nothing until it is set.
  List<LightMap> lightMaps() const { return lightMaps_; }
  void setLightMaps(const List<LightMap>& maps) { lightMaps_ = maps; }

 private:
  List<LightMap> lightMaps_;
};

}  // namespace engine
