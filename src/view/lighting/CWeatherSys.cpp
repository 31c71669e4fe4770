#include "view/lighting/CWeatherSys.h"

#include "actors/kinds/NPCActor.h"
#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/device/Preferences.h"
#include "engine/effects/DayNightCycle.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/QualitySettings.h"
#include "engine/render/lights/Environment.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/AdditiveSceneMgr.h"
#include "map/MapDatas.h"
#include "map/MapTools.h"
#include "schema/tables/npcs.h"
#include "view/lighting/AtmosFogSunShaftCommon.h"
#include "view/lighting/SceneShaderController.h"
#include "view/quality/QualitySys.h"
#include "view/shadows/ShadowQualityController.h"
#include "view/shadows/Shadows.h"

namespace brelm {
namespace {

/// Half past twelve.
constexpr double m_WeatherTimeOfDay = 45000;
constexpr double kTimeStep = 100;
constexpr float kDropsOfFullRain = 20000;

void setNoon() {
  if (const auto cycle = DayNightCycle::current()) cycle->setTimeOfDay(m_WeatherTimeOfDay);
}

/// None outside the main city.
Ptr<DayNightCycle> liveCycle() { return CWeatherSys::IsLegal() ? DayNightCycle::current() : nullptr; }

}  // namespace

// ---- Life

void CWeatherSys::Init() {
  EventSys::AddHandler(EEventType::EnterMap, bind(this, &CWeatherSys::OnEnterMap));
  EventSys::AddHandler(EEventType::LeaveMainMap, bind(this, &CWeatherSys::OnLeaveMainMap));
  EventSys::AddHandler(EEventType::EndCreateScene, bind(this, &CWeatherSys::OnSceneCreated));
  EventSys::AddHandler(EEventType::ActorInst, bind(this, &CWeatherSys::OnActorShown));
}

void CWeatherSys::Release() {
  EventSys::RemoveHander(this);
  m_mainLight = nullptr;
  destroyNow(std::exchange(shadowCamera, nullptr));
}

void CWeatherSys::Update() {
  UpdatePlayerLightDir();
  if (!m_UpdateWeatherSys) return;
  if (m_bNeedRefreshWeatherState && SceneObject::find(WeatherObjectName)) HandleEnterMainCity();
  if (!m_bNeedRefreshSceneEffect) return;
  // It is kept, since once it is off it cannot be found.
  if (!m_sceneFxGB) m_sceneFxGB = SceneObject::find("Fx");
  if (!m_sceneFxGB) return;
  m_sceneFxGB->setActive(QualitySys::GetSceneQualityLevel() == QualityLevel::High);
  m_bNeedRefreshSceneEffect = false;
}

// ---- Maps

void CWeatherSys::OnEnterMap(const Ptr<Object>&, const Ptr<Object>&) {
  QualitySys::Instance()->CommitQuality();
  HandleEnterMainCity();
}

void CWeatherSys::OnLeaveMainMap(const Ptr<Object>&, const Ptr<Object>&) {
  QualitySys::Instance()->CommitQuality();
  HandleLeaveMainCity();
}

void CWeatherSys::OnSceneCreated(const Ptr<Object>&, const Ptr<Object>&) {
  const Ptr<SceneObject> sky = SceneObject::find("SKY_BOX");
  const Ptr<MeshRenderer> renderer = sky ? sky->component<MeshRenderer>() : nullptr;
  _m_skyMat = renderer ? renderer->material() : nullptr;
  QualitySys::UpdateLODGroupActive();
}

void CWeatherSys::HandleEnterMainCity() {
  const bool isInMainCity = MapTools::IsInMainCity();
  m_currentWeatherQuality = isInMainCity ? EWeatherQuality::EWQ_RealTime : EWeatherQuality::EWQ_Bake;
  m_mainLight = nullptr;
  if (!m_mainCityWeatherObject) m_mainCityWeatherObject = SceneObject::find(WeatherObjectName);
  m_bNeedRefreshWeatherState = !m_mainCityWeatherObject;

  const bool isRealTime = isInMainCity && QualitySys::Instance()->m_bEnableRealTimeShadow;
  SetRealTimeLightState(isRealTime);
  isInMainCity ? BeginLiveLight() : BeginBakedLight();
  SetProjectorShadowQuality(!isRealTime);
  m_bNeedRefreshSceneEffect = m_UpdateWeatherSys = isInMainCity;
}

void CWeatherSys::BeginBakedLight() {
  if (!m_mainCityWeatherObject) return;
  setNoon();
  GameRoot::StartMonoCoroutine(HideWeatherLater(this));
}

/// The cycle needs a moment to bring its lights to the new time.
Routine CWeatherSys::HideWeatherLater(Ptr<CWeatherSys> self) {
  co_yield seconds(1);
  if (self->m_currentWeatherQuality == EWeatherQuality::EWQ_Bake) self->SetMainLightActive(false);
}

void CWeatherSys::BeginLiveLight() {
  Environment::current().fog = true;
  if (m_mainCityWeatherObject) {
    m_mainCityWeatherObject->setActive(true);
    setNoon();
  }
  if (const auto cycle = DayNightCycle::current()) cycle->cameras = {Camera::main()};
}

void CWeatherSys::HandleLeaveMainCity() {
  if (m_currentWeatherQuality == EWeatherQuality::EWQ_RealTime) {
    SetRealTimeLightState(false);
    m_rainParticleSystem = nullptr;
  }
  m_mainCityWeatherObject = m_sceneFxGB = nullptr;
  m_bNeedRefreshSceneEffect = m_UpdateWeatherSys = false;
  AdditiveSceneMgr::Instance()->RefreshReallightState();
}

/// Some people of the city stay at home in some weather.
void CWeatherSys::OnActorShown(const Ptr<Object>& actor, const Ptr<Object>&) {
  auto* npc = dynamic_cast<NPCActor*>(actor.get());
  if (!m_UpdateWeatherSys || !npc || !npc->resNpc) return;
  if (!MapDatas::Instance()->NpcIsInSceneID(CacheLuaVariable::Shared().m_currentMapId, npc->resNpc->ID)) return;
  bool staysHome = false;
  if (m_lastType > 0 && m_lastType <= npc->resNpc->openTime.count()) {
    const auto& isOut = npc->resNpc->openTime[m_lastType - 1]->weather;
    const int condition = static_cast<int>(m_lastWeathCondition);
    staysHome = condition < isOut.count() && isOut[condition] == 0;
  }
  if (staysHome) EventSys::AddEvent(EEventType::ActorOutSight, npc);
  npc->SetAcotrForceHide(staysHome);
}

// ---- Live light and shadows

void CWeatherSys::ResetDirectorLightState(bool open) {
  QualitySettings::current().shadows = open ? QualitySettings::Shadows::HardOnly : QualitySettings::Shadows::Off;
  SceneShaderController::EnableRealtimeLight(open);
  Preferences::set(QualitySys::DisableShadowKey, open ? 0 : 1);
}

void CWeatherSys::SetRealTimeLightState(bool open) {
  _directorLightState = {open};
  ResetDirectorLightState(open);
}

void CWeatherSys::PushRealTimeLightState(bool open) {
  _directorLightState.add(SceneShaderController::IsEnableRealtimeLight());
  ResetDirectorLightState(open);
}

void CWeatherSys::PopRealTimeLightState() {
  if (_directorLightState.empty()) return;
  ResetDirectorLightState(_directorLightState.back());
  _directorLightState.pop_back();
}

void CWeatherSys::SetProjectorShadowQuality(bool enable) {
  if (!shadowCamera) shadowCamera = SceneObject::find(QualitySys::ShadowRigName);
  if (!shadowCamera) return;
  const bool isUsed = ShadowQualityController::CheckUseProjectorShadow();
  BrelmTools::GetOrAddComponent<ShadowQualityController>(shadowCamera)->ReloadShadow(isUsed);
  shadowCamera->setActive(enable && isUsed);
  EventSys::AddEvent(EEventType::SetProjectorShadow, box(enable));
}

Ptr<Light> CWeatherSys::MainLight() {
  if (m_mainLight) return m_mainLight;
  if (m_currentWeatherQuality == EWeatherQuality::EWQ_RealTime && m_mainCityWeatherObject) {
    if (const auto sun = m_mainCityWeatherObject->componentInChildren<Light>(); sun && sun->enabled())
      m_mainLight = sun;
  }
  if (const auto& scene = SceneShaderController::Instance(); scene && !m_mainLight) m_mainLight = scene->m_GlobalLight;
  return m_mainLight;
}

void CWeatherSys::UpdatePlayerLightDir() {
  const auto& scene = SceneShaderController::Instance();
  const Ptr<Light> light = scene ? MainLight() : nullptr;
  if (!light) return;
  const Vector3 forward = light->transform()->forward();
  AtmosFogSunShaftCommon::Shared().sunDirection = forward;
  Shadows::Shared().mainLight = light;

  // Actors are lit from the sun's side, but always from the same height.
  const float tilt = Vector3::angle(forward, Vector3::down) + scene->m_PlayerLightAngle - 90;
  const Vector3 flat = Rotation::angleAxis(tilt, light->transform()->right()) * forward;
  Shader::globals().setVector("_MainLightFlatDir", Vector4(flat.normalized()));
  const float brightness = light->intensity * (light->color.r + light->color.g + light->color.b) * 0.3333f;
  Shader::globals().setFloat("_DayNight", std::clamp(brightness, 0.2f, 1.0f));
}

void CWeatherSys::SetMainLightActive(bool active) {
  if (m_mainCityWeatherObject) m_mainCityWeatherObject->setActive(active);
}

void CWeatherSys::SetSkyLightStrength(float value) {
  if (_m_skyMat) _m_skyMat->setFloat("_PaintScale", value);
}

// ---- Tools

bool CWeatherSys::IsLegal() { return CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY); }

void CWeatherSys::AddTime() { ShiftTime(kTimeStep); }
void CWeatherSys::MinTime() { ShiftTime(-kTimeStep); }

void CWeatherSys::ShiftTime(double seconds) {
  if (const auto cycle = liveCycle(); cycle && m_currentWeatherQuality == EWeatherQuality::EWQ_RealTime)
    cycle->setTimeOfDay(cycle->timeOfDay() + seconds);
}

void CWeatherSys::StartRain() {
  if (const auto cycle = liveCycle()) cycle->rains = cycle->hasLightning = true;
}

void CWeatherSys::StopRain() {
  if (const auto cycle = liveCycle()) cycle->rains = cycle->hasLightning = false;
}

void CWeatherSys::Lighting() {
  if (const auto cycle = liveCycle()) cycle->strike();
}

void CWeatherSys::RefreshWeatherLight() {
  if (const auto cycle = liveCycle()) cycle->refreshLights();
}

// ---- Rain

void CWeatherSys::HandleChangeWeatherCondition() {
  if (!SceneObject::find("MainScene")) return;
  const bool rains = m_lastWeathCondition == WeatherConditions::Rain;
  if (!rains && m_fireLightRoot) m_fireLightRoot->setActive(true);
  EventSys::AddEventNow(EEventType::Weather_Rain, box(rains ? 0 : 1));
  if (!rains) return;

  if (const auto rain = m_rainParticleSystem ? nullptr : SceneObject::find("zhucheng_rain");
      rain && rain->transform()->childCount() > 0)
    m_rainParticleSystem = rain->transform()->child(0)->object()->component<ParticleSystem>();
  if (m_rainParticleSystem) {
    m_rainParticleSystem->object()->setActive(true);
    m_rainParticleSystem->emissionRate = 0;
  }
  // Those that are out already are not found again.
  if (const auto fires = SceneObject::find("fire_light")) (m_fireLightRoot = fires)->setActive(false);
}

void CWeatherSys::UpdateRain() {
  const auto cycle = DayNightCycle::current();
  if (!cycle || !m_rainParticleSystem) return;
  if (m_lastWeathCondition == WeatherConditions::Rain || cycle->rainIntensity() > 0) {
    m_rainParticleSystem->emissionRate = cycle->rainIntensity() * kDropsOfFullRain;
  } else {
    m_rainParticleSystem->object()->setActive(false);
  }
}

void CWeatherSys::_Release() {
  m_lastType = -1;
  m_lastWeathCondition = WeatherConditions::Normal;
  m_currentWeatherQuality = EWeatherQuality::EWQ_RealTime;
  destroyNow(std::exchange(m_mainCityWeatherObject, nullptr));
  if (const auto rain = std::exchange(m_rainParticleSystem, nullptr)) destroyNow(Ptr<SceneObject>(rain->object()));
  destroyNow(std::exchange(m_fireLightRoot, nullptr));
  m_sceneFxGB = nullptr;
  m_bNeedRefreshWeatherState = m_bNeedRefreshSceneEffect = m_UpdateWeatherSys = false;
}

}  // namespace brelm
