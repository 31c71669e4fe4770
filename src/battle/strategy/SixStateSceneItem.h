#pragma once
#include "battle/InstanceSlot.h"

namespace brelm {

/// What lies at one place of the strategy map: a tile of the ground, or the marker of a cell. Its model may still be on
/// its way.
struct SixStateSceneItem : Object {
  int x = 0, y = 0;
  InstanceSlot model;
};

}  // namespace brelm
