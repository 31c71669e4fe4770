#pragma once
#include "Ground.h"

namespace brelm {

/// One of the two parameters of an event.
using EventArg = const Ptr<Object>&;

}  // namespace brelm
