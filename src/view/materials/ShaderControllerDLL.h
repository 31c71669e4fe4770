#pragma once

#include <string>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/ProcessState.h"
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"

namespace engine {
class BakedPlayer;
class Material;
class PropertyBlock;
class PropertyId;
class Renderer;
}  // namespace engine

namespace brelm {

/// The lights and lasting looks of one renderer: hit light, rim light, frozen, ghost, gray, and the transparent and
/// window variants of its shaders.
///
/// They go into the renderer's own materials. With a skinning player they go into that player's values instead, and the
/// player draws them: a crowd then keeps its shared materials.
///
/// Of all that is on, the one of the highest priority holds the model; when that ends, the next is seen again. So a
/// glow outlasts the light of a blow, and frost outlasts both. Disabling the component takes all effects off and
/// forgets the renderer, unless it is paused.
class ShaderControllerDLL : public Component {
 public:
  struct State {
    Color ghostLightColor{0.4196f, 0.4275f, 0.6157f, 1};
    float ghostLightIntensity = 50, ghostLightContrast = 1.3f, ghostAlphaValue = 0.7f;
    /// No ghost can be switched on.
    bool EnableGhostDebug = false;
  };
  static State& Shared() { return processState<State>(); }
  /// As the time of a hit light.
  static constexpr float kUntilSwitchedOff = -1;

  // ---- Effects

  /// With `useLight` a light at that place, else a glowing rim. It keeps its strength for the first `fadeTimeScale` of
  /// its time and fades over the rest. False while something of a higher priority is on; a rim that meets a light of
  /// its own priority only makes that last.
  bool HitLightOn(int priority, bool useLight, bool useHit, const Color& color, float scale, float power, float time,
                  float glowScale, const Vector3& hitLightPos, float fadeTimeScale, float hitLightRange,
                  float attenLimit);
  void HitLightOff();
  void EnableFrozon(bool bEnable);
  /// Switched off, it ends with the next frame or, with `bFading`, over a second; on a skinned model at once.
  void EnableGhostLight(bool bEnable, bool bToggleTransparent, bool bFading);
  /// Players keep their colours, and so do skinned models.
  void EnableGray(bool bEnable);
  void EnableRimlight(bool bEnable);
  void SetRimlightParam(float rimScale, float rimPower);
  void ClearEffects();
  /// Effects stand still meanwhile.
  void SetPause(bool isPause) { m_isPause = isPause; }

  // ---- The materials themselves, of skinned models too

  void ToggleTransparentShader(bool bTransparent);
  /// False when it is so already, or there are no materials.
  bool ToggleCharactorUIShader(bool isUI);
  void SetRenderQueue(int queue);
  void SetCombineSkillLightStrength(float ls);
  void EnableKeyword(const std::string& keyword, bool bEnable);
  /// One value in the renderer's own block.
  static void SetProperty(const Ptr<Renderer>& renderer, PropertyId id, float value);

  // ---- What it works on, found at the first use

  /// The first one here or below.
  const Ptr<Renderer>& CacheRenderer();
  const List<Ptr<Material>>& CacheMaterials();
  const Ptr<PropertyBlock>& MPB();
  void SetSkinningPlayer(const Ptr<BakedPlayer>& player);

  void onFrame() override;
  void onDisable() override;

  bool isHighLightOn = false, isFrozonOn = false, isGrayOn = false, IsToggledUIShader = false;
  /// Seconds that the hit light has left.
  float m_effectTime = 0;
  /// The owner's notes.
  float m_highLightTime = 0.2f;
  bool m_boneBaked = false;

 private:
  struct Glow {
    int priority = 0;
    float time = 0;
  };

  template <class Use>
  void ForMaterials(Use use);
  /// Of all that is on, and of the lasting looks alone.
  int Priority() const;
  int LookPriority() const;
  void ShowOnSkinnedModel();
  /// Unless a skinning player draws them.
  void EnableOnMaterials(std::initializer_list<const char*> keywords, bool isOn);
  /// Into the skinning player's block, or else into every material.
  void Write(PropertyId id, const Vector4& value);
  void WriteHitColor();
  void WriteRimColor();
  void UpdateHitFade();
  void ReturnToGlow();
  void UpdateGhostFading();
  void FollowSceneSwitches();
  void ApplyBlock();

  Ptr<BakedPlayer> m_skinningPlayer;
  Ptr<PropertyBlock> m_mpb;
  Ptr<Renderer> m_renderer;
  List<Ptr<Material>> m_materials;
  bool m_matPropChanged = false, m_isPause = false;

  int m_lightPriority = 0;
  /// The light has no place.
  bool m_isGlow = false;
  /// It is back when the light of the blow has gone.
  Glow m_outshoneGlow;
  /// The fade begins when so much time is left.
  float m_startHitFadeTime = 0, m_hitFadeSpeed = 0, m_curHitLightStrenth = 3.2f;
  Color m_curHitColor = Color::white, m_curRimlightColor = Color::white;
  /// 1 / range, the limit of the attenuation, the glow.
  Vector4 m_curHitlightParam = Vector4::one;
  float m_curRimlightScale = 1, m_curRimlightPower = 1;

  bool m_bEnableGhost = false, m_bGhostFading = false;
  float m_leftGhostFadingTime = 1;
  /// Intensity, contrast, alpha.
  Vector4 m_curGhostLightParam = Vector4::one;

  bool m_bEnableSkin = true, m_bEnableHair = true, m_bEnableAO = true;
};

}  // namespace brelm
