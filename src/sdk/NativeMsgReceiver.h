#pragma once
#include "engine/scene/Component.h"

namespace brelm {

/// Hears from the device how it reaches the network.
class NativeMsgReceiver : public engine::Component {};

}  // namespace brelm
