/*
 * Takes a snapshot of directional lights and ambient colours, then answers from it what light
 * falls on a surface. `now` copies everything by value from the active environment and the enabled
 * lights, so `on` needs no scene afterwards. The order in which the suns are stored decides which
 * of them lights a layer.
 */
#include "engine/render/lights/Daylight.h"

#include <algorithm>
#include <cmath>

#include "engine/render/lights/Environment.h"
#include "engine/render/lights/Light.h"
#include "engine/scene/Transform.h"

namespace engine {

Daylight Daylight::now() {
  const Environment& environment = Environment::current();
  Daylight daylight;
  const auto add = [&](const Ptr<Light>& light) {
    if (light && light->type == Light::Type::Directional)
      daylight.suns_.push_back({light->cullingMask, light->color * light->intensity, light->transform()->forward()});
  };
  // The environment's own sun goes in first and so wins over other lights on its layers. Meeting
  // it again in the loop does no harm, as `on` stops at the first match.
  add(environment.sun);
  for (const Ptr<Light>& light : Light::all()) add(light);
  const bool isGradient = environment.ambientMode == Environment::AmbientMode::Gradient;
  daylight.sky_ = environment.ambientSky * environment.ambientIntensity;
  daylight.equator_ = isGradient ? environment.ambientEquator * environment.ambientIntensity : daylight.sky_;
  daylight.ground_ = isGradient ? environment.ambientGround * environment.ambientIntensity : daylight.sky_;
  return daylight;
}

Color Daylight::on(int layer, const Vector3& normal) const {
  const auto sun = std::ranges::find_if(suns_, [&](const Sun& one) { return one.cullingMask >> layer & 1; });
  if (sun == suns_.end()) return Color::white;
  // A normal with y = -0.25 gets a quarter of the ground colour and three quarters of the
  // equator's.
  const Color ambient = Color::lerp(equator_, normal.y > 0 ? sky_ : ground_, std::abs(normal.y));
  // `way` leads away from the sun, hence the minus; a surface turned away gets ambient light only.
  Color light = ambient + sun->color * std::max(-Vector3::dot(normal, sun->way), 0.0f);
  light.a = 1;
  return light;
}

}  // namespace engine
