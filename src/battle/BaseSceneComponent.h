#pragma once
#include "Ground.h"

namespace brelm {

/// One part of a map's battle: its monsters, its props, its triggers, its rules. Scripts create those that a map needs.
class BaseSceneComponent : public Object {};

}  // namespace brelm
