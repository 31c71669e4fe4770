#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// The ear of the player: sounds are heard as they are where its object stands.
class AudioListener : public Component {};

}  // namespace engine
