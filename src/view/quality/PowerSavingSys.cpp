/*
 * Lowers frame rates, effects and resolution after a time without input, and restores them when
 * input returns or a scene loads. OnLateUpdate decides, and SetPowerSaving swaps a whole set of
 * global switches through Exchange. The set that was replaced is kept in m_powerSavingContext
 * until saving ends.
 */
#include "view/quality/PowerSavingSys.h"

#include "core/start/GameRoot.h"
#include "core/time/GameTime.h"
#include "engine/device/Input.h"
#include "engine/scene/Clock.h"
#include "lua/CSCallLua.h"
#include "resources/LoadingSys.h"
#include "sdk/device/NativeUtils.h"
#include "tools/PerfDebugTool.h"
#include "view/camera/effects/CameraEffect.h"
#include "view/passes/FXAA.h"
#include "view/quality/ResolutionSys.h"
#include "view/shadows/CSM.h"

namespace brelm {

// The idle time counts from here; from 0, a late creation could start saving at once.
PowerSavingSys::PowerSavingSys() : m_lastInputTime(Clock::time()) {
  Shared().EnableAutoSavePower = !NativeUtils::CheckEmulator();
}

PowerSavingSys::PowerSavingContext PowerSavingSys::Exchange(const PowerSavingContext& wanted) {
  // The values are matched to the fields by position, so this order must follow the struct's. A
  // new switch has to be added here and to the set in SetPowerSaving.
  const PowerSavingContext before{
      std::exchange(GameRoot::ms_gameFPS(), wanted.gamefps),
      std::exchange(GameRoot::ms_uiFPS(), wanted.uifps),
      std::exchange(WaterRenderer::Shared().CurReflectMethod, wanted.waterReflectMethod),
      std::exchange(WaterRenderer::Shared().CurRenderDepthMethod, wanted.waterRenderDepthMethod),
      std::exchange(FXAA::Shared().FxaaEnabled, wanted.enableFxaa),
      std::exchange(PerfDebugTool::Shared().SEnableSkin, wanted.enableSkin),
      std::exchange(PerfDebugTool::Shared().SEnableBloom, wanted.enableBloom),
      std::exchange(CSM::Shared().softShadow, wanted.enableSoftShadow),
      std::exchange(CSM::Shared().shadowDistance, wanted.shadowDistance)};
  // Comes after the swap, so that the refresh finds the new values.
  CameraEffect::RefreshQualitySet();
  return before;
}

void PowerSavingSys::SetPowerSaving(bool isSaving) {
  // Entering twice would overwrite the kept settings with the reduced ones, and leaving twice
  // would read an empty context.
  if (isSaving == IsPowerSaving()) return;
  if (!isSaving) {
    Exchange(*std::exchange(m_powerSavingContext, std::nullopt));
    return ResolutionSys::UpdateRenderResolution();
  }
  m_powerSavingContext = Exchange({.gamefps = PowerSavingFPS,
                                   .uifps = PowerSavingFPS,
                                   .waterReflectMethod = WaterRenderer::ReflectMethod::cubemap,
                                   .waterRenderDepthMethod = WaterRenderer::RenderDepthMethod::none,
                                   .enableFxaa = false,
                                   .enableSkin = false,
                                   .enableBloom = false,
                                   .enableSoftShadow = false,
                                   .shadowDistance = 30});
  // Under a full screen window the resolution is left as it is.
  if (!CSCallLua::UIManager_CheckFullScreenUIOpen()) ResolutionSys::Instance()->DoScaleResolution(0.5f);
}

void PowerSavingSys::StopPowerSaving() {
  SetPowerSaving(false);
  // The idle time starts anew even if saving was not on.
  m_lastInputTime = Clock::time();
}

bool PowerSavingSys::IsCanUpdateLogicFrame() const {
  // While saving, logic runs in frames whose number is a multiple of the interval; otherwise in
  // all of them.
  return !IsPowerSaving() || GameTime::Shared().m_frameCount % PowerSavingUpdateFrameInterval == 0;
}

void PowerSavingSys::OnLateUpdate() {
  if (!Shared().EnableAutoSavePower) return;
  // Only the beginning of a touch is reported, but who holds the stick or a key is there as well.
  if (!LoadingSys::m_loadSceneComplete() || Input::isAnyHeld()) return StopPowerSaving();
  if (Clock::time() - m_lastInputTime > MaxInputInterval) SetPowerSaving(true);
}

void PowerSavingSys::Dispose() {
  // The switches outlive a restart.
  if (m_powerSavingContext) Exchange(*std::exchange(m_powerSavingContext, std::nullopt));
  TSingleton::Dispose();
}

}  // namespace brelm
