#pragma once
#include "battle/BaseSceneComponent.h"

namespace brelm {

/// The part of a battle map that runs its triggers.
class SceneTriggerComponent : public BaseSceneComponent {};

}  // namespace brelm
