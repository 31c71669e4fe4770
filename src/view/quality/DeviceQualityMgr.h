#pragma once
#include "Ground.h"

namespace brelm {

/// Finds out how much the device can draw: from what an earlier start has stored, from its memory, from the table of
/// known graphics chips, or last by a test run of about a second.
class DeviceQualityMgr : public Object {
 public:
  static constexpr char GPU_SCORE_KEY[] = "TRVNGpuCapacityScore", FORCE_DEVICEQUALITY_KEY[] = "TRVNForceDeviceQuality",
                        PREFS_KEY[] = "TRVNQualityScore";

  /// The rating outlives a restart.
  static const Ptr<DeviceQualityMgr>& Instance();

  /// Calls back exactly once when the score is known, at once or after the test run; also after an error.
  void CheckQuality(const Delegate<void()>& done);

  /// The level that a first start begins with: 0 to 2.
  int GetDeviceQuality() const;
  bool IsVeryHighQualityDevice() const;
  static bool IsLowDevice();
  /// Of the test run.
  int GetScore() const { return m_score; }
  /// Above 0 when the chip is known.
  float GetGpuCapacityScore() const { return m_gpuCapacityScore; }
  /// What the table says about this device: 0 and -1 when it says nothing.
  static void GetDeviceCapacity(float& gpuScore, int& forceQuality);

 private:
  /// False when only a test run can tell.
  bool RateAtOnce();

  int m_score = 0;
  float m_gpuCapacityScore = 0;
};

}  // namespace brelm
