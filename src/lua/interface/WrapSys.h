#pragma once
#include "lua/interface/WrapBasics.h"
#include "lua/interface/WrapQuality.h"

namespace brelm {

/// The programming interface of the scripts: `classes.WrapSys.ObjectIsNull(door)`. The system's own code calls the same
/// functions.
///
/// Each family of functions is a base of its own, which registers them with their defaults; a new one is named here and
/// in `Register`. A function that gets a destroyed or missing object does nothing and answers none, false or 0. There
/// are no instances.
class WrapSys : public WrapBasics, public WrapQuality {
 public:
  WrapSys() = delete;
  static void Register();

  /// Mounts or dismounts as the button does; nothing on a lockstep map.
  static void RideOnMount();
  /// Turns the NPC back to the way it faced when it was born.
  static void RotateBackNpc(int npcID);

  /// Callbacks that scripts pass.
  using OnValueChangeCb = void(float value);
  using TypewriteCB = void();
};

}  // namespace brelm
