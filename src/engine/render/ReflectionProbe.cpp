/*
 * Places the probe's box in the world by adding the transform's position to its center; rotation
 * and scale are left out.
 */
#include "engine/render/ReflectionProbe.h"

#include "engine/render/Texture.h"
#include "engine/scene/Transform.h"

namespace engine {

Bounds ReflectionProbe::bounds() const { return {transform()->position() + center, size}; }

}  // namespace engine
