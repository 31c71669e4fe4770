#pragma once
#include "engine/base/ProcessState.h"

namespace engine {

/// Fog with a body, through which light scatters. Nothing draws it here; only its switch is kept.
class VolumetricFog {
 public:
  /// For all of it, for devices that are short of power. On unless set.
  static bool isAllowed() { return processState<Switch>().isOn; }
  static void setAllowed(bool allowed) { processState<Switch>().isOn = allowed; }

 private:
  struct Switch {
    bool isOn = true;
  };
};

}  // namespace engine
