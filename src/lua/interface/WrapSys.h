#pragma once
#include "lua/interface/WrapBasics.h"
#include "lua/interface/WrapQuality.h"

namespace brelm {

/// The programming interface of the scripts: `classes.WrapSys.ObjectIsNull(door)`. There are no instances.
///
/// Its functions come in families, which `Register` names. Most are only known to scripts (Families.h); a family that
/// the system's own code calls too is a base of this class. A function that gets a destroyed or missing object does
/// nothing and answers none, false or 0; where it cannot do without one, the calling script gets an error.
class WrapSys : public WrapBasics, public WrapQuality {
 public:
  WrapSys() = delete;
  static void Register();

  /// Mounts or dismounts as the button does; nothing on a lockstep map.
  static void RideOnMount();
  /// With all its health, idle.
  static void RebirthActor(int64_t serialID);
  /// Turns the NPC back to the way it faced when it was born.
  static void RotateBackNpc(int npcID);

  /// Switches the sun and moon of the main city off, or on again.
  static void CloseWeatherLight(bool close);

  /// Callbacks that scripts pass.
  using OnValueChangeCb = void(float value);
  using TypewriteCB = void();
};

}  // namespace brelm
