#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Slows the game down while nobody plays.
class PowerSavingSys : public TSingleton<PowerSavingSys> {
 public:
  static bool& EnableAutoSavePower() { return processState<Switch>().isOn; }

  bool IsPowerSaving() const { return m_isPowerSaving; }
  /// The player is there.
  void StopPowerSaving();
  void OnLateUpdate();

 private:
  struct Switch {
    bool isOn = true;
  };
  bool m_isPowerSaving = false;
};

}  // namespace brelm
