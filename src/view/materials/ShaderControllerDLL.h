#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Shows what happens to a model, such as fading, freezing or a hit, on the materials of its renderer.
class ShaderControllerDLL : public Component {};

}  // namespace brelm
