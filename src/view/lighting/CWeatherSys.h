#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// The weather and the light that goes with it.
class CWeatherSys : public TCoreSystem<CWeatherSys> {
 public:
  /// Remembers whether real-time light is on, and switches it.
  void PushRealTimeLightState(bool open);
  void PopRealTimeLightState();
  void SetProjectorShadowQuality(int quality);

  void Init() override;

  /// The present kind of weather, from 1.
  int m_lastType = -1;
};

}  // namespace brelm
