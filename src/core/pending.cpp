#include "core/BrelmTools/Rendering.h"
#include "core/MissingSystem.h"
#include "core/PendingRender.h"

namespace brelm {

void missingSystem(const std::string& name) { pending((name + "::" + name).c_str()); }

void SetEmission(const Ptr<SceneObject>&, bool) { pending("ParticleSystem::setEmission"); }
void BrelmTools::HidePlayerPartilce(const Ptr<SceneObject>&) { pending("ParticleSystem::object"); }

}  // namespace brelm
