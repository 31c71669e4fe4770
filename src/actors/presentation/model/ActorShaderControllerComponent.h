#pragma once
#include <optional>

#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"

namespace engine {
class Renderer;
}

namespace brelm {

class ShaderControllerDLL;
struct CustomMaterialEvent;
struct HighLightEvent;

/// The lights on an actor's body, weapons and mount: of hits and blocks, of buffs, frost and ghosts. Which of two
/// lights wins is decided by their priorities, in each ShaderControllerDLL.
class ActorShaderControllerComponent : public SceneActorComponent,
                                       public IActorInstComponent,
                                       public IActorLodChangeComponent {
 public:
  /// The bits of a mask of parts.
  static constexpr int kBody = 1, kWeapon = 2;

  /// The look of a hit or block.
  struct HitLight {
    int priority;
    Color color;
    float strength, fadeScale;
  };

  void UnInitialize() override;
  void OnActorInst() override;
  void OnLodChangeInst(bool) override { OnActorInst(); }
  void OnActorUnInst() override;

  void SetMountShaderController(const Ptr<ShaderControllerDLL>& controller);

  // ---- Glows

  void DefendEffectControlHandle(const HighLightEvent& evt, bool body, bool weapon);
  void ViolentEffectControlHandle(const HighLightEvent& evt, bool body);
  void CombineSkillEffectControlHandle(const HighLightEvent& evt, bool body, bool weapon);
  void OnCustomMaterialEvent(const CustomMaterialEvent& evt);
  /// The buff is the one that has lit these parts last.
  bool NeedRemoveHighLight(int mask, int buffId) const;
  void RemoveHighLight(int mask);
  /// -1 unless the first weapon is lit.
  float GetWeaponRimLightEffectTime() const;

  // ---- Lights at the place of a blow, on the one who takes it and on the one who deals it

  /// Tells whether the attacker is near enough for a light of his own.
  bool CalcHitLightPos(SceneActor* attacker, Vector3& hitPoint, Vector3& attackerPoint);
  void HitEffectControlHandle(const HighLightEvent& evt, bool attackerIsHero, bool body, bool weapon,
                              const Vector3& hitPoint, HitLight light);
  void AttackHitEffectControlHandle(const HighLightEvent& evt, bool valid, const Vector3& attackerPoint,
                                    HitLight light);
  void BlockEffectControlHandle(const HighLightEvent& evt, bool body, bool weapon, const Vector3& hitPoint);
  void AttackBlockEffectControlHandle(const HighLightEvent& evt, bool valid, const Vector3& attackerPoint);
  /// Monsters do not flash at every one of many quick hits, and some never do.
  bool canShowAttackedHighLight();
  /// The hero has hit the actor a moment ago.
  bool HitingByHero();

  // ---- Lasting looks

  /// On for phantoms.
  void SetGhostShader();
  void SetGhostLightEffect(bool enable);
  void SetFrozenEffect(bool enable);
  void EnableRimlight(bool enable);
  void SetRimlightParam(float rimScale, float rimPower);
  void SetCombineSkillLightStrength(float strength);
  void SetShaderCtrlPause(bool pause);
  void ResetCharactorNormalShader();

  /// Since they were asked for last.
  bool SelfShadowRendersChanged() const;
  List<Ptr<Renderer>> GetSelfShadowRenders();

  Ptr<ShaderControllerDLL> m_mainShaderController;

 private:
  struct Glow;

  void LightParts(const HighLightEvent& evt, const Glow* body, const Glow* weapon);
  List<Ptr<ShaderControllerDLL>> WeaponControllers() const;
  template <class Use>
  void ForWeapons(Use use) const;
  template <class Use>
  void ForBodyAndWeapons(Use use) const;
  void UpdateCanShowAttackedHighLight(int) { m_canShowAttackedHighLight = true; }

  Ptr<ShaderControllerDLL> m_mountShaderController;
  /// When the renderers were asked for last.
  List<Ptr<ShaderControllerDLL>> m_shadowedWeapons;
  /// When the hero has hit last, in game time.
  std::optional<double> m_startHitTick;
  int m_bodyHighLightBuffId = 0, m_weaponHighLightBuffId = 0;
  bool m_canShowAttackedHighLight = true, m_bSelfShadowRendersChanged = false;
};

}  // namespace brelm
