#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/scene/Routine.h"

namespace engine {
class Light;
class Material;
class ParticleSystem;
class SceneObject;
}  // namespace engine

namespace brelm {

/// The main city is lit live, all other maps are baked.
enum class EWeatherQuality { EWQ_RealTime = 0, EWQ_Bake = 1 };
enum class WeatherConditions { Normal = 0, Rain = 1 };

/// The weather of the main city, and the light of every scene: which one is the main light, whether it is live, and
/// whether the hero's shadow is projected. Scene objects that are missing are passed over in silence.
class CWeatherSys : public TCoreSystem<CWeatherSys>, public IUpdateable {
 public:
  /// Of the main city's object below which the day runs.
  static constexpr char WeatherObjectName[] = "Weather";

  /// A stretch of time with one condition.
  struct CWeatherConditions {
    WeatherConditions m_condition = WeatherConditions::Normal;
    int m_conditionBegin = 0, m_conditionEnd = 0;
  };
  /// A kind of weather from its beginning on, for whoever drives `m_lastType` and `m_lastWeathCondition`.
  struct CWeatherData {
    int m_type = 0, m_beginTime = 0;
    List<CWeatherConditions> conditions;
  };

  // ---- Maps

  /// Sets up the weather of whatever map was entered.
  void HandleEnterMainCity();
  void HandleLeaveMainCity();

  // ---- Live light and shadows

  /// Forgets all that was pushed.
  void SetRealTimeLightState(bool open);
  /// Remembers whether real-time light is on, and switches it.
  void PushRealTimeLightState(bool open);
  void PopRealTimeLightState();
  void SetProjectorShadowQuality(bool enable);
  /// The sun of the live weather, else the scene's own; may be none.
  Ptr<Light> MainLight();
  void SetMainLightActive(bool active);
  const Ptr<SceneObject>& GetMainCityWeatherObject() const { return m_mainCityWeatherObject; }
  const Ptr<Material>& m_skyMat() const { return _m_skyMat; }
  void SetSkyLightStrength(float value);

  // ---- Tools for the live weather; they do nothing outside the main city

  static bool IsLegal();
  void AddTime();
  void MinTime();
  void StartRain();
  void StopRain();
  /// A single lightning.
  void Lighting();
  void RefreshWeatherLight();

  // ---- Rain

  /// Shows `m_lastWeathCondition`: rain or fire lights.
  void HandleChangeWeatherCondition();
  /// Lets the drops follow the strength of the rain.
  void UpdateRain();
  static bool GetWeatherCondition(int id) { return id == 1; }
  bool CheckIsDebugMode() const { return m_debugMode; }
  /// Destroys the objects of the weather.
  void _Release();

  void Init() override;
  void Update() override;
  void Release() override;

  /// The present kind of weather, from 1.
  int m_lastType = 0;
  WeatherConditions m_lastWeathCondition = WeatherConditions::Normal;
  bool m_debugMode = false;

 private:
  void OnEnterMap(const Ptr<Object>&, const Ptr<Object>&);
  void OnLeaveMainMap(const Ptr<Object>&, const Ptr<Object>&);
  void OnSceneCreated(const Ptr<Object>&, const Ptr<Object>&);
  void OnActorShown(const Ptr<Object>& actor, const Ptr<Object>&);
  void BeginBakedLight();
  void BeginLiveLight();
  static Routine HideWeatherLater(Ptr<CWeatherSys> self);
  static void ResetDirectorLightState(bool open);
  void UpdatePlayerLightDir();
  void ShiftTime(double seconds);

  EWeatherQuality m_currentWeatherQuality = EWeatherQuality::EWQ_RealTime;
  Ptr<Material> _m_skyMat;
  Ptr<SceneObject> m_mainCityWeatherObject, m_fireLightRoot, m_sceneFxGB, shadowCamera;
  Ptr<ParticleSystem> m_rainParticleSystem;
  /// The weather object, and the scene's effects, are still to be found.
  bool m_bNeedRefreshWeatherState = false, m_bNeedRefreshSceneEffect = false;
  bool m_UpdateWeatherSys = false;
  List<bool> _directorLightState;
  /// None when it is to be looked for again.
  Ptr<Light> m_mainLight;
};

}  // namespace brelm
