#include "view/quality/QualitySys.h"

#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/display/ShowOptimizeSys.h"
#include "battle/sandtable/ScenarioManager.h"
#include "battle/strategy/SixStateSceneManager.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/states/GameStateMgr.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "core/tools/M2Util.h"
#include "engine/device/Preferences.h"
#include "engine/effects/VolumetricFog.h"
#include "engine/effects/WeaponTrail.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/QualitySettings.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "lua/CLuaSys.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapTools.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/hud/DamagePopupMgr.h"
#include "view/camera/effects/CameraEffect.h"
#include "view/effects/small/LODController.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/SceneShaderController.h"
#include "view/lighting/rigs/MultiLightsController.h"
#include "view/post/UICameraPostEffects.h"
#include "view/quality/DeviceQualityMgr.h"
#include "view/quality/ResolutionSys.h"
#include "view/shadows/CSM.h"
#include "view/shadows/Shadows.h"
#include "view/water/WaterRenderer.h"

namespace brelm {
namespace {

using Reflection = WaterRenderer::ReflectMethod;
using WaterDepth = WaterRenderer::RenderDepthMethod;

/// What a level of the scene's quality affords.
struct SceneLevel {
  int preset, shaderLevel;
  Reflection waterReflection;
  WaterDepth waterDepth;
  float shadowDistance;
  /// Without splits there are no cascades.
  int cascadeSplits;
  float cascadeDistance;
  float soundShare, lodDistanceScale, cullingDistanceScale, lodBias;
};
constexpr SceneLevel kSceneLevels[] = {
    {8, 120, Reflection::cubemap, WaterDepth::none, 0, 0, 0, 0.1f, 0, 0.7f, 0.4f},
    {7, 160, Reflection::cubemap, WaterDepth::targetDepthBuffer, 40, 2, 30, 0.5f, 0.7f, 0.8f, 0.5f},
    {6, 200, Reflection::realtimeMirror, WaterDepth::targetDepthBuffer, 60, 3, 45, 1, 0.8f, 1, 0.7f},
};
constexpr const SceneLevel& kHighest = kSceneLevels[2];

/// None for a level that scripts have made up.
const SceneLevel* sceneLevelOf(QualityLevel level) {
  const auto index = static_cast<size_t>(level);
  return index < std::size(kSceneLevels) ? &kSceneLevels[index] : nullptr;
}

/// The game's three come behind those of the renderer.
void defineRendererPresets() {
  using Resolution = QualitySettings::ShadowResolution;
  List<QualitySettings> presets(static_cast<size_t>(kHighest.preset));
  presets.add({.name = "High", .pixelLights = 2, .shadowResolution = Resolution::High, .shadowCascades = 2});
  presets.add({.name = "Medium", .pixelLights = 1, .shadowResolution = Resolution::Medium, .shadowCascades = 1});
  presets.add({.name = "Low", .pixelLights = 0, .shadowResolution = Resolution::Low, .shadowCascades = 1});
  QualitySettings::setPresets(presets);
}

void applyToRenderer(const SceneLevel& row) {
  QualitySettings::choose(row.preset);
  QualitySettings& renderer = QualitySettings::current();
  renderer.textureLimit = 0;
  renderer.shaderLevel = row.shaderLevel;
  renderer.shadowDistance = row.shadowDistance;
  renderer.lodBias = row.lodBias;
}

void applyToComponents(const SceneLevel& row, QualityLevel level, bool isInMainCity) {
  const bool isLow = level == QualityLevel::Low, isHigh = level == QualityLevel::High;
  WaterRenderer::SetReflectMethod(row.waterReflection);
  WaterRenderer::SetRenderDepthMethod(row.waterDepth);
  WeaponTrail::setAllowed(!isLow && !isInMainCity);
  VolumetricFog::setAllowed(false);
  MultiLightsController::Shared().EnableShaodws = isHigh;
  Shadows::Shared().enableSelfShadow = isHigh;
  UICameraPostEffects::Shared().EnableSkin = UICameraPostEffects::Shared().EnableBloom = !isLow;
  Shader::globals().setFloat("_DisableSkinAndHair", isLow ? 1 : 0);
  LODControllerMgr::Instance()->LodDistanceScale = row.lodDistanceScale;
  LODControllerMgr::Instance()->CullingDistanceScale = row.cullingDistanceScale;

  CSM::State& cascades = CSM::Shared();
  cascades.disableShadow = row.cascadeSplits == 0;
  if (cascades.disableShadow) return;
  cascades.numSplits = row.cascadeSplits;
  cascades.shadowDistance = row.cascadeDistance;
  cascades.softShadow = isHigh && DeviceQualityMgr::Instance()->IsVeryHighQualityDevice();
}

void enableCharacterShading(bool enable) {
  SceneShaderController::State& shading = SceneShaderController::Shared();
  shading.EnableCharacterSkin = shading.EnableCharacterHair = shading.EnableCharacterAO = enable;
}

void setRealTimeLight(bool open) {
  if (const auto& weather = CWeatherSys::InstanceIfExists()) weather->SetRealTimeLightState(open);
}

EGameStateType presentState() {
  const auto& states = GameStateMgr::InstanceIfExists();
  return states ? states->GetCurStateType() : EGameStateType::StateNone;
}

bool isOnSideMap() {
  const auto& sandTable = ScenarioManager::InstanceIfExists();
  const auto& strategy = SixStateSceneManager::InstanceIfExists();
  return (sandTable && sandTable->IsInScenario()) || (strategy && strategy->IsInSixStateScene());
}

}  // namespace

// ---- Life

void QualitySys::Init() {
  defineRendererPresets();
  InitQualitySet();
  InitEventHandles();
  CommitQuality();
  Shared().m_bInited = true;
}

void QualitySys::InitEventHandles() {
  const auto on = [this](EEventType event, auto action) {
    EventSys::AddHandler(event, weakly(this, [action](const Ptr<Object>&, const Ptr<Object>&) { action(); }));
  };
  const auto lockShadow = [](bool isLow) {
    Shared().m_forceShadowLow = isLow;
    EventSys::AddEvent(EEventType::ChangeShadow);
  };
  on(EEventType::UnlockShadowLow, [=] { lockShadow(false); });
  on(EEventType::LockShadowLow, [=] { lockShadow(true); });
  on(EEventType::ChangeShadow, [this] { ReloadShadowRenderer(); });
  on(EEventType::LowFPSWarning, [this] { HandleLowFPSWarning(); });
  on(EEventType::RefreshCameraEffects, &CameraEffect::RefreshQualitySet);
}

void QualitySys::Update() {
  if (m_updateSetFlags & PostEffects && CameraEffect::RefreshQualitySet()) m_updateSetFlags &= ~PostEffects;
  if (m_updateSetFlags & CameraSetting && UpdateMainCameraSetting()) m_updateSetFlags &= ~CameraSetting;
  ResolutionSys::Instance()->Init();
}

void QualitySys::Release() {
  EventSys::RemoveHander(this);
  Shared().m_bInited = Shared().m_forceShadowLow = false;
  m_bEnableRealTimeShadow = true;
  m_updateSetFlags = All;
  m_isRefuseLowFpsIntroduce = false;
  m_noQualityTipsTime = 0;
  destroyNow(std::exchange(m_shadowRenderer, nullptr));
}

// ---- The renderer

void QualitySys::UpdateQualityLevel(QualityType type) {
  const bool isAncient = GraphicsDevice::current().type == GraphicsDevice::Type::OpenGlEs2;
  const QualityLevel level = isAncient ? QualityLevel::Low : GetQualityLevelByType(type);
  // The scripts know the map, and are not there yet at the start.
  const bool isInMainCity = Shared().m_bInited && MapTools::IsInMainCity();
  if (const SceneLevel* row = sceneLevelOf(level)) {
    applyToRenderer(*row);
    applyToComponents(*row, level, isInMainCity);
    Shared().SoundMaxCntPercent = row->soundShare;
  }
  setRealTimeLight(m_bEnableRealTimeShadow = isInMainCity);
  EventSys::AddEvent(EEventType::ChangeShadow);
  enableCharacterShading(true);

  if (const auto& players = ShowOptimizeSys::Instance()) players->UpdateQualitySet(level);
  if (const auto& effects = SceneActorShowCtrlSys::Instance()) effects->UpdateQualitySet(level);
  DamagePopupMgr::Instance()->UpdateQualitySet(level);
  CameraEffect::RefreshQualitySet();
  // Windows must not lose their masks on a low level.
  if (const Ptr<Shader> masked = MaterialLoadManager::Instance()->FindShader("Veyra/Transparent Masked"))
    masked->tags["MaximumLevel"] = concat(kHighest.shaderLevel);
}

void QualitySys::UpdateLoginQualityLevel(QualityType type) {
  QualitySettings::choose(kHighest.preset);
  QualitySettings& renderer = QualitySettings::current();
  renderer.shaderLevel = kHighest.shaderLevel;
  setRealTimeLight(true);

  const QualityLevel level = GetQualityLevelByType(type);
  if (!sceneLevelOf(level)) return;
  const bool isHigh = level == QualityLevel::High;
  renderer.textureLimit = level == QualityLevel::Low ? 1 : 0;
  renderer.shadows = isHigh ? QualitySettings::Shadows::HardOnly : QualitySettings::Shadows::Off;
  CSM::Shared().disableShadow = !isHigh;
  Shadows::Shared().enableSelfShadow = isHigh;
  if (level == QualityLevel::Low) enableCharacterShading(false);
  if (!isHigh) return;
  renderer.shadowDistance = 180;
  renderer.shadowResolution = QualitySettings::ShadowResolution::Low;
}

bool QualitySys::UpdateMainCameraSetting() {
  const Ptr<Camera> camera = Camera::main();
  if (!camera) return false;
  const uint32_t detail = 1u << (LayerConstants::Detail() & 31);
  camera->cullingMask = isLowQuality() ? camera->cullingMask & ~detail : camera->cullingMask | detail;
  camera->hdr = GetSceneQualityLevel() == QualityLevel::High;
  return true;
}

void QualitySys::UpdateLODGroupActive() {
  constexpr char SceneRootName[] = "MainScene";
  constexpr int MaxSubSceneNum = 3;
  if (const auto root = SceneObject::find(SceneRootName)) return HandleLODGroupActive(GetSceneQualityLevel(), root);
  for (int part = 1; part <= MaxSubSceneNum; ++part)
    HandleLODGroupActive(GetSceneQualityLevel(), SceneObject::find(concat(SceneRootName, part)));
}

void QualitySys::HandleLODGroupActive(QualityLevel level, const Ptr<SceneObject>& sceneRoot) {
  if (!sceneRoot || !sceneLevelOf(level)) return;
  const auto showFrom = [&](QualityLevel least, const char* name) {
    if (const Ptr<Transform> group = sceneRoot->transform()->find(name)) group->object()->setActive(level >= least);
  };
  constexpr char LOD1GroupName[] = "LOD_01", LOD2GroupName[] = "LOD_02";
  showFrom(QualityLevel::High, LOD1GroupName);
  showFrom(QualityLevel::Medium, LOD2GroupName);
}

bool QualitySys::CheckEnableCameraEffect(CameraEffectType type) {
  if (!Shared().m_bInited) return false;
  const bool isHigh = GetSceneQualityLevel() == QualityLevel::High;
  const auto isMainCity = [] { return CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY); };
  switch (type) {
    case CameraEffectType::Bloom:
      return (isHigh || isMediumQuality()) && !isOnSideMap();
    case CameraEffectType::LightFlare:
    case CameraEffectType::SunShaft:
      return isHigh && isMainCity() && DeviceQualityMgr::Instance()->IsVeryHighQualityDevice();
    case CameraEffectType::Skin: {
      const auto& scene = SceneShaderController::Instance();
      return (isHigh && ((scene && scene->m_LightStrength < 1) || isMainCity())) || M2Util::IsInLoginState();
    }
    case CameraEffectType::AO:
      return false;
    default:
      return true;
  }
}

void QualitySys::HandleLowFPSWarning() {
  constexpr int kTitleText = 10001807, kAdviceText = 10001809;
  static constexpr char kWindow[] = "Popupswindow";
  const int now = TimerSys::Instance()->GetCurrentDateTime();
  if (m_isRefuseLowFpsIntroduce || now < m_noQualityTipsTime) return;
  m_noQualityTipsTime = now + 60 * ConstantsData::GetIntValue(EnumConstants::Quality_OpenTipsWindowInterval);
  const int level = static_cast<int>(GetSceneQualityLevel());
  if (presentState() == EGameStateType::LoadingState || level <= 0) return;

  const auto dialog = as<ScriptTable>(CLuaSys::Instance()->DoString("return { rightCB = fun}").object());
  dialog->set("leftCB", Delegate<void()>([] { BrelmWindowMgr::Instance()->SetWindowStatus(kWindow, false); }));
  dialog->set("rightCB", Delegate<void()>(weakly(this, [this, level] {
                SetAllQualityLevels(static_cast<QualityLevel>(level - 1), false);
                CommitQuality();
                EventSys::AddEventNow(EEventType::ManualChangeQuality);
              })));
  dialog->set("title", TextData::GetText(kTitleText));
  dialog->set("tips", TextData::GetText(kAdviceText));
  BrelmWindowMgr::Instance()->SetWindowStatus(kWindow, true, 0, dialog);
}

// ---- Shadows and water

void QualitySys::InitShadowRenderer() {
  m_shadowRenderer = SceneObject::find(ShadowRigName);
  EventSys::AddEvent(m_shadowRenderer ? EEventType::UnlockShadowLow : EEventType::LockShadowLow);
}

void QualitySys::ReloadShadowRenderer() {
  if (m_shadowRenderer) m_shadowRenderer->setActive(GetShadowCondition() == ShadowCondition::ProjectorShadow);
}

void QualitySys::HideEffects(int mask) {
  if (presentState() == EGameStateType::StateNone || presentState() == EGameStateType::LoginState) return;
  Ptr<SceneObject>& water = Shared().s_water;
  Shared().s_effectMask = mask;
  if (mask & WATER) {
    if (!water) water = SceneObject::findByTag(WaterRenderer::PlaneTag);
    if (water) water->setActive(false);
  }
  if (mask & SHADOW) {
    QualitySettings::current().shadows = QualitySettings::Shadows::Off;
    Preferences::set(DisableShadowKey, 1);
  }
}

void QualitySys::ShowEffects() {
  const int mask = std::exchange(Shared().s_effectMask, 0);
  if (mask & WATER && Shared().s_water) Shared().s_water->setActive(true);
  if (mask & SHADOW) {
    Preferences::set(DisableShadowKey, 0);
    QualitySettings::current().shadows = QualitySettings::Shadows::HardOnly;
  }
}

}  // namespace brelm
