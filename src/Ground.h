#pragma once
#include "engine/base/Box.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/base/MaybeText.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Ptr.h"
#include "engine/base/Text.h"

/// The game stands on the engine layer and speaks its language. A name that the game defines itself wins over one of
/// the layer.
namespace brelm {
using namespace engine;
}
