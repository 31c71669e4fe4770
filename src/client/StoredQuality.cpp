/*
 * Presets the graphics quality: the level only where none is stored yet, the device's score on
 * every call.
 */
#include "client/StoredQuality.h"

#include "engine/device/Preferences.h"
#include "view/quality/DeviceQualityMgr.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void storeHighQuality() {
  if (!Preferences::has("SceneQuality")) QualitySys::SetAllQualityLevels(QualityLevel::High, true);
}

void storeDeviceRating() {
  constexpr int kMiddlingScore = 800;
  Preferences::set(DeviceQualityMgr::PREFS_KEY, kMiddlingScore);
}

}  // namespace brelm
