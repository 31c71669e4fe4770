#pragma once
#include "Ground.h"

namespace brelm {

/// What the components of one actor tell each other, on its bus or by a direct call. The bus knows a payload by its
/// exact class. A receiver copies what it needs: the payload is good only during the call.
struct IActorComponentEvent {};

}  // namespace brelm
