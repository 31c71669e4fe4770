#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// Puts the main camera back to its rig and to the usual field of view. False while the scene has none.
bool ResetMainCamera();
/// Lets the particle systems on the object and its parents make particles, or stops them.
void SetEmission(const Ptr<SceneObject>& gb, bool state);

}  // namespace brelm
