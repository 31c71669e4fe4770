#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// Lets the particle systems on the object and its parents make particles, or stops them.
void SetEmission(const Ptr<SceneObject>& gb, bool state);

}  // namespace brelm
