#pragma once
#include "battle/BaseSceneComponent.h"

namespace brelm {

/// The part of a battle map that places its props.
class ScenePropComponent : public BaseSceneComponent {};

}  // namespace brelm
