#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// Cloth that would hang and flutter. It can be switched on and off.
class Cloth : public Component {};

}  // namespace engine
