#pragma once
#include "engine/scene/Component.h"
#include "view/lighting/EnviorenmentSettings.h"
#include "view/lighting/Interpolator.h"

namespace brelm {

/// A trigger in which the scene has another fog and another tint of the sky while the hero is there. See HeroZones.
class SceneFogController : public Component {
 public:
  using Handler = Delegate<void(const Ptr<SceneFogController>& zone, const Ptr<SceneObject>& visitor)>;
  struct State {
    /// Whether the object may change the fog.
    Delegate<bool(const Ptr<SceneObject>&)> checkFogAreaActive;
    /// In place of what a zone does by itself.
    Handler enterFogArea, leaveFogArea;
    /// Outside of all zones.
    struct {
      Ptr<Environment> environment;
      FogSettings settings;
    } outside;
  };
  static State& Shared() { return processState<State>(); }
  static bool IsForHero(const Ptr<SceneObject>& visitor);

  void SelfEnterFogArea(const Ptr<SceneObject>& visitor);
  /// Without a visitor the fog from before is back at once.
  void SelfLeaveFogArea(const Ptr<SceneObject>& visitor);
  /// Blends from the fog that is there. With another mode only the colour can blend.
  void OnFogChanged(const Color& color, float density, float startDistance, float endDistance,
                    Environment::FogMode mode, float colorSpeed, float densitySpeed);
  void OnSkyboxParamChanged(const Ptr<Transform>& sky, const Color& tint, float intensityScale);

  void onTriggerEnter(const Ptr<Collider>& other) override;
  void onTriggerExit(const Ptr<Collider>& other) override;
  void onFrame() override;
  void onDisable() override;
  void onDestroy() override;

  Environment::FogMode targetMode{};
  float targetStartDistance = 0, targetEndDistance = 0, targetDensity = 0;
  Color targetColor;
  /// Shares of the way in a second.
  float densityChangeSpeed = 0, colorChangeSpeed = 0;
  Ptr<Transform> TargetSkyBox;
  Color skyboxMulColor = Color::white;
  float skyboxItensityScale = 1;

 private:
  static float Blend(const float& from, const float& to, float share) { return lerp(from, to, share); }
  static Environment& Fogged() {
    const auto& found = Shared().outside.environment;
    return found ? *found : Environment::current();
  }
  void ShowFog();
  /// At once.
  static void ClearFog();

  Ptr<Material> m_skyboxMat;
  bool m_keepsMode = false;
  Interpolator<Color> m_color{&Color::lerp};
  Interpolator<float> m_density{&Blend}, m_start{&Blend}, m_end{&Blend};
};

}  // namespace brelm
