#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Marks the node of a model that turns with the actor, while the rest stands still.
class LookRotateScript : public Component {};

}  // namespace brelm
