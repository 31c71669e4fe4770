#pragma once
#include "Ground.h"
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class BakedPlayer;
class Material;
class Renderer;
}  // namespace engine

namespace brelm {

/// The lights and lasting looks of one renderer's materials.
class ShaderControllerDLL : public Component {
 public:
  struct State {
    Color ghostLightColor;
    float ghostLightIntensity = 0, ghostLightContrast = 0, ghostAlphaValue = 0;
  };
  static State& Shared() { return processState<State>(); }

  /// With `useLight` a light at that place, else a glowing rim. False when one of a higher priority is on.
  bool HitLightOn(const Color& color, float scale, float power, float time, float glowScale, int priority,
                  bool useLight, bool useHit, const Vector3& hitLightPos, float fadeTimeScale, float hitLightRange,
                  float attenLimit);
  void HitLightOff();
  void EnableFrozon(bool enable);
  void EnableGhostLight(bool enable, bool toggleTransparent, bool fading);
  void ClearEffects();
  void SetPause(bool pause);
  void ToggleCharactorUIShader(bool isUI);
  void EnableRimlight(bool enable);
  void SetRimlightParam(float rimScale, float rimPower);
  void SetCombineSkillLightStrength(float strength);
  Ptr<Renderer> CacheRenderer();
  const List<Ptr<Material>>& CacheMaterials();
  /// The effects go into that player's values.
  void SetSkinningPlayer(const Ptr<BakedPlayer>& player);

  bool isHighLightOn = false, m_boneBaked = false;
  /// Seconds that the light has left.
  float m_effectTime = 0;
  float m_highLightTime = 0.2f;
};

}  // namespace brelm
