/*
 * Rates the device and turns the rating into a level. CheckQuality tries the quick sources in
 * RateAtOnce and starts a test run when they give nothing. The chip's score and the test run's
 * score are kept apart, and preferences carry them to the next start. GetDeviceQuality and
 * IsVeryHighQualityDevice read both, so they should be asked after CheckQuality has called back.
 */
#include "view/quality/DeviceQualityMgr.h"

#include "core/tools/M2Util.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Preferences.h"
#include "engine/math/Scalars.h"
#include "engine/scene/SceneObject.h"
#include "sdk/SDKManager.h"
#include "tables/TableHelper.h"
#include "view/quality/RunScoreCheckQua.h"

namespace brelm {
namespace {

/// The longer form of a family comes first.
constexpr const char* GpuDeviceNamePrefixs[] = {"Adreno(TM)", "Adreno", "Mali", "PowerVR"};
constexpr float VeryHighGpuCapacityScore = 500, HighGpuCapacityScore = 400, MediumGpuCapacitySocre = 150;
/// In MHz. A slower processor cannot keep a good chip busy.
constexpr int MediumCpuCapacityHz = 1800;
constexpr int kHighScore = 1000, kMediumScore = 651;
/// In megabytes.
constexpr int kHighMemory = 7200, kMediumMemory = 5200, kLeastOnAndroid = 3500, kLeastOnIPhone = 1500;
constexpr int kNotForced = -1;

template <class T>
int gradeOf(T value, T medium, T high) {
  // Both limits belong to the higher grade: with 5200 and 7200, a memory of 5200 gives 1 and 5199
  // gives 0.
  return value >= high ? 2 : value >= medium ? 1 : 0;
}

}  // namespace

const Ptr<DeviceQualityMgr>& DeviceQualityMgr::Instance() {
  auto& instance = processState<Ptr<DeviceQualityMgr>>();
  if (!instance) instance = make<DeviceQualityMgr>();
  return instance;
}

void DeviceQualityMgr::CheckQuality(const Delegate<void()>& done) {
  // The callback holds a pointer to the manager, which keeps it alive until the test run reports.
  const auto takeScore = [self = Ptr<DeviceQualityMgr>(this), done](float score) {
    self->m_score = truncateTo<int>(score);
    // A run that could not measure anything is tried again at the next start.
    if (score > 0) Preferences::set(PREFS_KEY, self->m_score);
    if (done) done();
  };
  bool isRunning = false;
  guard([&] {
    if (RateAtOnce()) return;
    SceneObject::create("RunScoreCheckQua")->addComponent<RunScoreCheckQua>()->Running(takeScore);
    // Set last, so that an error in the rating or in starting the run still leads to the callback
    // below.
    isRunning = true;
  });
  if (!isRunning && done) done();
}

bool DeviceQualityMgr::RateAtOnce() {
  if (Preferences::has(GPU_SCORE_KEY)) {
    m_gpuCapacityScore = Preferences::number(GPU_SCORE_KEY);
    return true;
  }
  if (IsLowDevice()) {
    m_score = 0;
    // A score of 1 counts as a known chip but lies below the medium limit. It is not stored, so
    // memory is checked again at the next start.
    m_gpuCapacityScore = 1;
    return true;
  }
  float gpuScore = 0;
  int forceQuality = kNotForced;
  GetDeviceCapacity(gpuScore, forceQuality);
  if (gpuScore > 0) {
    m_gpuCapacityScore = gpuScore;
    Preferences::set(GPU_SCORE_KEY, gpuScore);
    // A missing key means that no level is forced, so -1 is not stored.
    if (forceQuality != kNotForced) Preferences::set(FORCE_DEVICEQUALITY_KEY, forceQuality);
    return true;
  }
  if (!Preferences::has(PREFS_KEY)) return false;
  m_score = Preferences::integer(PREFS_KEY);
  return true;
}

bool DeviceQualityMgr::IsLowDevice() {
  const Platform platform = DeviceFacts::current().platform;
  const int memory = M2Util::SystemMemorySize();
  return (platform == Platform::Android && memory < kLeastOnAndroid) ||
         (platform == Platform::IPhone && memory < kLeastOnIPhone);
}

void DeviceQualityMgr::GetDeviceCapacity(float& gpuScore, int& forceQuality) {
  const DeviceFacts& device = DeviceFacts::current();
  // "Adreno (TM) 650" becomes "Adreno(TM)650", and taking the family away leaves "650" for the
  // table. Had "Adreno" been tried first, "(TM)650" would be left.
  const std::string name = replaceText(replaceText(device.graphicsName, " ", ""), "-", "");
  gpuScore = 0;
  forceQuality = kNotForced;
  for (const char* family : GpuDeviceNamePrefixs) {
    if (name.find(family) == std::string::npos) continue;
    return TableHelper::GetDeviceCapacity(family, replaceText(name, family, ""), upperText(device.model),
                                          device.processorFrequency, gpuScore, forceQuality);
  }
}

int DeviceQualityMgr::GetDeviceQuality() const {
  const DeviceFacts& device = DeviceFacts::current();
  if (device.isEditor()) return 2;
  if (device.platform != Platform::Android) return 0;
  if (SDKManager::CheckEmulator()) return 2;

  const int byMemory = gradeOf(M2Util::SystemMemorySize(), kMediumMemory, kHighMemory);
  // For an unknown chip the memory decides, and the test run counts when memory gives 0: 4000 MB
  // with a score of 700 makes 1.
  if (m_gpuCapacityScore <= 0) return byMemory > 0 ? byMemory : gradeOf(m_score, kMediumScore, kHighScore);
  if (Preferences::has(FORCE_DEVICEQUALITY_KEY)) return Preferences::integer(FORCE_DEVICEQUALITY_KEY);
  const int byChip = gradeOf(m_gpuCapacityScore, MediumGpuCapacitySocre, HighGpuCapacityScore);
  // A chip of 420 gives 2 at 2000 MHz, but at 1500 MHz the memory decides. It also decides for a
  // chip below 150, so much memory can lift a weak one.
  return device.processorFrequency >= MediumCpuCapacityHz && byChip > 0 ? byChip : byMemory;
}

bool DeviceQualityMgr::IsVeryHighQualityDevice() const {
  // A missing forced level counts as 2, so a device without one is judged by its scores, of which
  // one is enough.
  return Preferences::integer(FORCE_DEVICEQUALITY_KEY, 2) == 2 &&
         (m_gpuCapacityScore >= VeryHighGpuCapacityScore || m_score >= kHighScore);
}

}  // namespace brelm
