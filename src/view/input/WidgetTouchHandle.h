#pragma once
#include "Ground.h"
#include "engine/math/Vector2.h"

namespace brelm {

/// Hears of a stick: whether it is held, and where it points from its centre.
using WidgetTouchHandle = Delegate<void(bool isPressed, const Vector2& offset)>;

}  // namespace brelm
