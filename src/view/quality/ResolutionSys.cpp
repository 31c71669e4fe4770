#include "view/quality/ResolutionSys.h"

#include <cmath>

#include "engine/device/DeviceFacts.h"
#include "engine/device/Preferences.h"
#include "engine/math/Scalars.h"
#include "view/quality/DeviceQualityMgr.h"

namespace brelm {
namespace {

constexpr float DesignResolutionWidth = 1280, DesignResolutionHeight = 720;
constexpr int MinResolutionWidth = 1024, MinResolutionHeight = 576, kFullHdWidth = 1920;

int wholePixels(float size) { return truncateTo<int>(std::floor(size)); }

void storeSize(int width, int height) {
  Preferences::set(ResolutionSys::WidthKey, width);
  Preferences::set(ResolutionSys::HeightKey, height);
}

/// Only screens beyond full HD are worth telling devices apart.
float scaleOfLargeScreen(const DeviceQualityMgr& rating) {
  const float gpuScore = rating.GetGpuCapacityScore();
  const int grade = gpuScore >= 480 ? 2 : gpuScore > 300 ? 1 : gpuScore > 0 ? 0 : rating.GetDeviceQuality();
  return grade == 2 ? 0.8f : grade == 1 ? 0.75f : 0.6f;
}

}  // namespace

void ResolutionSys::Init() {
  const DeviceFacts& device = DeviceFacts::current();
  if (m_bInited || device.screenWidth < device.screenHeight) return;
  if (Shared().m_orgRenderWidth == 0) Shared() = {device.screenWidth, device.screenHeight};
  InitResolutionScale();
  ScalingRenderResolution();
  m_bInited = true;
}

void ResolutionSys::InitResolutionScale() {
  const int width = Shared().m_orgRenderWidth;
  m_contentScale = width < kFullHdWidth    ? 0.8f
                   : width == kFullHdWidth ? 0.7f
                                           : scaleOfLargeScreen(*DeviceQualityMgr::Instance());
}

void ResolutionSys::DoScaleResolution(float scale) {
  const auto [fullWidth, fullHeight] = Shared();
  m_renderWidth = fullWidth;
  m_renderHeight = fullHeight;
  if (fullWidth > MinResolutionWidth && fullHeight > MinResolutionHeight) {
    const float width = static_cast<float>(fullWidth), height = static_cast<float>(fullHeight), aspect = width / height;
    if (DesignResolutionWidth / DesignResolutionHeight <= aspect) {
      m_renderWidth = std::clamp(wholePixels(height * scale * aspect), MinResolutionWidth, fullWidth);
      m_renderHeight = wholePixels(static_cast<float>(m_renderWidth) / aspect);
    } else {
      m_renderHeight = std::clamp(wholePixels(width * scale / aspect), MinResolutionHeight, fullHeight);
      m_renderWidth = wholePixels(aspect * static_cast<float>(m_renderHeight));
    }
  }
  storeSize(m_renderWidth, m_renderHeight);
  m_bApplied = true;
}

void ResolutionSys::ResetRenderResolution() {
  if (std::exchange(m_bApplied, false)) storeSize(Shared().m_orgRenderWidth, Shared().m_orgRenderHeight);
}

}  // namespace brelm
