#include "engine/render/lights/ReflectionProbe.h"

#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Transform.h"

namespace engine {

// The box moves with the object, but the object's rotation and scale leave it unchanged.
Bounds ReflectionProbe::bounds() const { return {transform()->position() + center, size}; }

}  // namespace engine
