/*
 * Picks one directional light for a layer when built, and then mixes its light with the ambient
 * colours for each normal asked for.
 */
#include "engine/picture/Lighting.h"

#include <algorithm>

#include "engine/render/lights/Environment.h"
#include "engine/render/lights/Light.h"
#include "engine/scene/Transform.h"

namespace engine {

Lighting::Lighting(int layer) {
  const Environment& environment = Environment::current();
  List<Ptr<Light>> lights = Light::all();
  // In front, so that it wins over other directional lights; it still has to be directional and
  // have the layer's bit in its mask.
  if (environment.sun) lights.insert(lights.begin(), environment.sun);
  const auto sun = std::find_if(lights.begin(), lights.end(), [&](const Ptr<Light>& light) {
    return light->type == Light::Type::Directional && light->cullingMask >> layer & 1;
  });
  if (sun == lights.end()) return;
  hasSun_ = true;
  sun_ = (*sun)->color * (*sun)->intensity;
  toSun_ = -(*sun)->transform()->forward();
  const bool isGradient = environment.ambientMode == Environment::AmbientMode::Gradient;
  sky_ = environment.ambientSky * environment.ambientIntensity;
  equator_ = isGradient ? environment.ambientEquator * environment.ambientIntensity : sky_;
  ground_ = isGradient ? environment.ambientGround * environment.ambientIntensity : sky_;
}

Color Lighting::on(const Vector3& normal) const {
  if (!hasSun_) return Color::white;
  // The normal should have length 1: y = 0.5 gives half equator and half sky, y = -1 only ground.
  const Color ambient = Color::lerp(equator_, normal.y > 0 ? sky_ : ground_, std::abs(normal.y));
  Color light = ambient + sun_ * std::max(Vector3::dot(normal, toSun_), 0.0f);
  light.a = 1;
  return light;
}

}  // namespace engine
