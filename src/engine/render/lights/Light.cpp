/*
 * Switching a light on or off enters it in or takes it from the list behind `all`.
 */
#include "engine/render/lights/Light.h"

#include "engine/render/Active.h"
#include "engine/render/surfaces/Texture.h"

namespace engine {

void Light::onEnable() { Active<Light>::add(this); }
void Light::onDisable() { Active<Light>::remove(this); }
List<Ptr<Light>> Light::all() { return Active<Light>::list(); }

}  // namespace engine
