/*
 * Registers two component classes by name, one with its particle flag as a field, the other with a
 * Camera as requirement.
 */
#include "view/passes/Passes.h"

#include "engine/render/Camera.h"
#include "engine/scene/ComponentClass.h"
#include "view/passes/Decal.h"
#include "view/passes/DepthCameras.h"

namespace brelm {

void registerPasses() {
  registerComponent<Decal>("Decal").field("m_isParticleDecal", &Decal::m_isParticleDecal);
  registerComponent<EnableDepthInForwardCamera>("EnableDepthInForwardCamera").needs<Camera>();
}

}  // namespace brelm
