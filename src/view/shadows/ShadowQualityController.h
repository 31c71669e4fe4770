#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Sets the camera that draws shadows by the quality of the picture.
class ShadowQualityController : public Component {};

}  // namespace brelm
