#include "engine/device/Preferences.h"
#include "view/quality/DeviceQualityMgr.h"
#include "view/quality/QualitySys.h"

/// Where the levels come from, and how they are kept.
namespace brelm {
namespace {

/// Its presence tells that levels are stored.
constexpr char QualitySwitchStr[] = "TRVNQualitySetting", RealtimeShadowStr[] = "realtimeShadow";
/// By type.
constexpr const char* kLevelKeys[] = {"PlayerQuality", "ParticleQuality", "SceneQuality"};
constexpr QualityType kQualityTypes[] = {QualityType::PlayerQuality, QualityType::ParticleQuality,
                                         QualityType::SceneQuality};

}  // namespace

void QualitySys::InitQualitySet() {
  if (!Preferences::has(QualitySwitchStr)) {
    const auto level = static_cast<QualityLevel>(DeviceQualityMgr::Instance()->GetDeviceQuality());
    SetAllQualityLevels(level, true);
    Preferences::set("antiAliasingVal", 0);
    Preferences::set("skinRenderVal", level == QualityLevel::High ? 1 : 0);
    return;
  }
  for (const QualityType type : kQualityTypes) {
    const int level = Preferences::integer(kLevelKeys[static_cast<int>(type)], static_cast<int>(QualityLevel::High));
    SetQuality(type, static_cast<QualityLevel>(level));
  }
  if (Preferences::has(RealtimeShadowStr)) m_bEnableRealTimeShadow = Preferences::integer(RealtimeShadowStr) == 1;
}

void QualitySys::SetQuality(QualityType type, QualityLevel level, bool needStore) {
  const auto index = static_cast<size_t>(type);
  Shared().m_qualityDic.at(index) = level;
  if (!needStore) return;
  Preferences::set(QualitySwitchStr, "");
  Preferences::set(kLevelKeys[index], static_cast<int>(level));
}

void QualitySys::SetQualityLevel(QualityType type, QualityLevel level, bool needStore) {
  if (static_cast<size_t>(type) < Shared().m_qualityDic.size()) SetQuality(type, level, needStore);
}

void QualitySys::SetAllQualityLevels(QualityLevel level, bool needStore) {
  for (const QualityType type : kQualityTypes) SetQualityLevel(type, level, needStore);
}

}  // namespace brelm
