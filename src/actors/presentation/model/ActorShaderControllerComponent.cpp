#include "actors/presentation/model/ActorShaderControllerComponent.h"

#include "actors/LockStepRoles.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/time/GameTime.h"
#include "core/time/TimerSys.h"
#include "engine/render/shapes/Renderer.h"
#include "schema/tables/monsters.h"
#include "view/materials/ShaderControllerDLL.h"

namespace brelm {

namespace {

constexpr int kHitLightTimeID = 2000001, kAttackedHighLightPauseID = 2000047, kFirstGhostLightID = 2001554;
constexpr int kBlockLightPriority = 200;
constexpr float kStrongGlow = 1.5f;
/// Where the lights of a blow are: from the middle of who takes it, and above his feet.
constexpr float kLightReach = 0.4f, kVictimLightHeight = 1.4f, kAttackerLightHeight = 1.6f, kRiderLightAhead = 0.5f;

float attackedHighLightPause() { return ConstantsData::GetThousandths(kAttackedHighLightPauseID); }

void tuneGhostLight() {
  const auto value = [](int index) { return ConstantsData::GetValue(kFirstGhostLightID + index); };
  ShaderControllerDLL::Shared() = {Color(value(0) / 255, value(1) / 255, value(2) / 255, 1), value(3), value(4),
                                   value(5), ShaderControllerDLL::Shared().EnableGhostDebug};
}

ActorShaderControllerComponent::HitLight blockLight() {
  const Constants& tuning = Constants::Shared();
  return {kBlockLightPriority, tuning.m_blockHitLightColor, tuning.m_blockHitLightStrenth,
          tuning.m_blockLightFadeTimeScale};
}

void shineOn(ShaderControllerDLL& part, const ActorShaderControllerComponent::HitLight& light, float time,
             const Vector3& point, float glow, bool useHit) {
  const Constants& tuning = Constants::Shared();
  part.HitLightOn(light.priority, /*useLight=*/true, useHit, light.color, tuning.m_hitScale, light.strength, time, glow,
                  point, light.fadeScale, tuning.m_hitLightRadius, tuning.m_hitLightAttenLimit);
}

}  // namespace

/// A light that has no place.
struct ActorShaderControllerComponent::Glow {
  Color color;
  float scale, power, glowScale = 1;

  bool LightUp(ShaderControllerDLL& part, float time, int priority) const {
    constexpr float kRange = 3.2f;
    return part.HitLightOn(priority, /*useLight=*/false, /*useHit=*/true, color, scale, power, time, glowScale,
                           Vector3::zero, 1, kRange, 0);
  }
};

/// The weapon says which they are: a super weapon brings others.
List<Ptr<ShaderControllerDLL>> ActorShaderControllerComponent::WeaponControllers() const {
  const SceneActor* owner = GetOwner();
  return owner && owner->weaponControllerComponent ? owner->weaponControllerComponent->GetShaderControllers()
                                                   : List<Ptr<ShaderControllerDLL>>();
}

template <class Use>
void ActorShaderControllerComponent::ForWeapons(Use use) const {
  for (const auto& weapon : WeaponControllers()) {
    if (weapon) use(*weapon);
  }
}

template <class Use>
void ActorShaderControllerComponent::ForBodyAndWeapons(Use use) const {
  if (!m_mainShaderController) return;
  use(*m_mainShaderController);
  ForWeapons(use);
}

// ---- Life

void ActorShaderControllerComponent::UnInitialize() {
  m_startHitTick.reset();
  // The timer that would set it ends with this life.
  m_canShowAttackedHighLight = true;
  m_bodyHighLightBuffId = m_weaponHighLightBuffId = 0;
  SceneActorComponent::UnInitialize();
}

void ActorShaderControllerComponent::OnActorInst() {
  const auto& cacher = m_OwnerActor->viewComponent->m_mainModelComponent->m_transCacher;
  m_mainShaderController = cacher ? cacher->m_actorShaderCtrl : nullptr;
  if (m_mainShaderController) m_mainShaderController->m_highLightTime = ConstantsData::GetThousandths(kHitLightTimeID);
  tuneGhostLight();
  SetGhostShader();
  m_bSelfShadowRendersChanged = true;
}

void ActorShaderControllerComponent::OnActorUnInst() {
  const auto clear = [](ShaderControllerDLL& part) {
    // Who is hidden while he is lit stands still.
    part.SetPause(false);
    part.ClearEffects();
  };
  for (const auto& part : {std::exchange(m_mainShaderController, nullptr), m_mountShaderController}) {
    if (part) clear(*part);
  }
  ForWeapons(clear);
  SetMountShaderController(nullptr);
  m_startHitTick.reset();
}

void ActorShaderControllerComponent::SetMountShaderController(const Ptr<ShaderControllerDLL>& controller) {
  m_mountShaderController = controller;
  m_bSelfShadowRendersChanged = true;
}

// ---- Glows

void ActorShaderControllerComponent::LightParts(const HighLightEvent& evt, const Glow* body, const Glow* weapon) {
  const bool isBodyLit =
      body && m_mainShaderController && body->LightUp(*m_mainShaderController, evt.m_time, evt.m_priority);
  bool isWeaponLit = false;
  if (weapon) ForWeapons([&](auto& part) { isWeaponLit = weapon->LightUp(part, evt.m_time, evt.m_priority); });
  if (isBodyLit) m_bodyHighLightBuffId = evt.m_causeBuffId;
  if (isWeaponLit) m_weaponHighLightBuffId = evt.m_causeBuffId;
}

void ActorShaderControllerComponent::DefendEffectControlHandle(const HighLightEvent& evt, bool body, bool weapon) {
  const Constants& tuning = Constants::Shared();
  const Glow ofBody{tuning.m_bodyColor, tuning.m_bodyScale, tuning.m_bodyPower, kStrongGlow};
  const Glow ofWeapon{tuning.m_wpColor, tuning.m_wpScale, tuning.m_wpPower, kStrongGlow};
  LightParts(evt, body ? &ofBody : nullptr, weapon ? &ofWeapon : nullptr);
}

void ActorShaderControllerComponent::ViolentEffectControlHandle(const HighLightEvent& evt, bool body) {
  const Constants& tuning = Constants::Shared();
  const Glow glow{tuning.m_kuanbaoColor, tuning.m_kuanbaoScale, tuning.m_kuanbaoPower};
  LightParts(evt, body ? &glow : nullptr, nullptr);
}

void ActorShaderControllerComponent::CombineSkillEffectControlHandle(const HighLightEvent& evt, bool body,
                                                                     bool weapon) {
  const Constants& tuning = Constants::Shared();
  const Glow glow{tuning.m_combineSkillColor, tuning.m_combineSkillScale, tuning.m_combineSkillPower};
  LightParts(evt, body ? &glow : nullptr, weapon ? &glow : nullptr);
}

void ActorShaderControllerComponent::OnCustomMaterialEvent(const CustomMaterialEvent& evt) {
  if (m_mainShaderController &&
      Glow{evt.m_color, evt.m_scale, evt.m_power}.LightUp(*m_mainShaderController, evt.m_time, evt.m_priority))
    m_bodyHighLightBuffId = evt.m_causeBuffId;
}

bool ActorShaderControllerComponent::NeedRemoveHighLight(int mask, int buffId) const {
  return (!(mask & kBody) || buffId == m_bodyHighLightBuffId) &&
         (!(mask & kWeapon) || buffId == m_weaponHighLightBuffId);
}

void ActorShaderControllerComponent::RemoveHighLight(int mask) {
  if ((mask & kBody) && m_mainShaderController) m_mainShaderController->HitLightOff();
  if (mask & kWeapon) ForWeapons([](auto& weapon) { weapon.HitLightOff(); });
  m_startHitTick.reset();
}

float ActorShaderControllerComponent::GetWeaponRimLightEffectTime() const {
  const auto weapons = WeaponControllers();
  const auto first = weapons.empty() ? nullptr : weapons.front();
  return first && first->isHighLightOn ? first->m_effectTime : -1;
}

// ---- Blows

bool ActorShaderControllerComponent::CalcHitLightPos(SceneActor* attacker, Vector3& hitPoint, Vector3& attackerPoint) {
  if (!m_OwnerActor) return false;
  const Vector3 place = m_OwnerActor->GetPosition(), ahead = m_OwnerActor->GetViewForward();
  Vector3 way = attacker ? attacker->GetPosition() - place : Vector3::zero;
  way.y = 0;
  const float distance = way.length();
  if (distance <= 0) {
    hitPoint = place + ahead * kLightReach;
    return false;
  }
  way *= kLightReach / distance;
  hitPoint = place + way + Vector3::up * kVictimLightHeight;
  if (distance >= Constants::Shared().m_attackerHitLightMaxDist) return false;
  attackerPoint = place - way + Vector3::up * kAttackerLightHeight;
  if (attacker->viewComponent && attacker->viewComponent->m_isOnMount()) attackerPoint += ahead * kRiderLightAhead;
  return true;
}

void ActorShaderControllerComponent::HitEffectControlHandle(const HighLightEvent& evt, bool attackerIsHero, bool body,
                                                            bool weapon, const Vector3& hitPoint, HitLight light) {
  if (const auto* npc = dynamic_cast<NPCActor*>(m_OwnerActor); npc && npc->CheckIsEliteOrBoss())
    light.strength *= Constants::Shared().m_hitGlowScale;
  const auto shine = [&](ShaderControllerDLL& part) {
    shineOn(part, light, evt.m_time, hitPoint, kStrongGlow, LockStepRoles::IsHeroHere(m_OwnerActor));
  };
  if (body && m_mainShaderController && canShowAttackedHighLight()) {
    shine(*m_mainShaderController);
    m_canShowAttackedHighLight = false;
    TimerSys::Instance()->AddTimerEventByLeftTime(
        weakly(this, &ActorShaderControllerComponent::UpdateCanShowAttackedHighLight), attackedHighLightPause(),
        /*ignoreTimeScale=*/true);
  }
  if (weapon) ForWeapons(shine);
  if (attackerIsHero && GetOwner()->NeedHitShowHUD()) m_startHitTick = GameTime::Shared().m_gameTime;
}

void ActorShaderControllerComponent::AttackHitEffectControlHandle(const HighLightEvent& evt, bool valid,
                                                                  const Vector3& attackerPoint, HitLight light) {
  if (!valid) return;
  if (LockStepRoles::IsHeroHere(m_OwnerActor)) light.strength *= Constants::Shared().m_attackerHitLightStrenScale;
  for (const auto& part : {m_mainShaderController, m_mountShaderController}) {
    if (part) shineOn(*part, light, evt.m_time, attackerPoint, 1, /*useHit=*/false);
  }
}

void ActorShaderControllerComponent::BlockEffectControlHandle(const HighLightEvent& evt, bool body, bool weapon,
                                                              const Vector3& hitPoint) {
  const auto shine = [&](ShaderControllerDLL& part) {
    shineOn(part, blockLight(), evt.m_time, hitPoint, 1, /*useHit=*/false);
  };
  if (body && m_mainShaderController) shine(*m_mainShaderController);
  if (weapon) ForWeapons(shine);
}

void ActorShaderControllerComponent::AttackBlockEffectControlHandle(const HighLightEvent& evt, bool valid,
                                                                    const Vector3& attackerPoint) {
  AttackHitEffectControlHandle(evt, valid, attackerPoint, blockLight());
}

bool ActorShaderControllerComponent::canShowAttackedHighLight() {
  const auto& monster = m_OwnerActor->GetMonsterData();
  if (attackedHighLightPause() <= 0 || !monster || !monster->resMonsterBattleData) return true;
  return monster->resMonsterBattleData->HitGlitter != 1 && m_canShowAttackedHighLight;
}

bool ActorShaderControllerComponent::HitingByHero() {
  return m_startHitTick && GameTime::Shared().m_gameTime - *m_startHitTick < Constants::Shared().m_hitShowHUDTime;
}

// ---- Lasting looks

void ActorShaderControllerComponent::SetGhostShader() {
  const auto& monster = m_OwnerActor->GetMonsterData();
  if (m_mainShaderController)
    m_mainShaderController->EnableGhostLight(monster && monster->m_isPhantom, /*toggleTransparent=*/true,
                                             /*fading=*/true);
}

void ActorShaderControllerComponent::SetGhostLightEffect(bool enable) {
  ForBodyAndWeapons([=](auto& part) { part.EnableGhostLight(enable, /*toggleTransparent=*/false, /*fading=*/true); });
}

void ActorShaderControllerComponent::SetFrozenEffect(bool enable) {
  ForBodyAndWeapons([=](auto& part) { part.EnableFrozon(enable); });
}

void ActorShaderControllerComponent::EnableRimlight(bool enable) {
  if (m_mainShaderController) m_mainShaderController->EnableRimlight(enable);
}

void ActorShaderControllerComponent::SetRimlightParam(float rimScale, float rimPower) {
  if (m_mainShaderController) m_mainShaderController->SetRimlightParam(rimScale, rimPower);
}

void ActorShaderControllerComponent::SetCombineSkillLightStrength(float strength) {
  ForBodyAndWeapons([=](auto& part) { part.SetCombineSkillLightStrength(strength); });
}

void ActorShaderControllerComponent::SetShaderCtrlPause(bool pause) {
  if (m_mainShaderController && m_mainShaderController->isHighLightOn) m_mainShaderController->SetPause(pause);
}

void ActorShaderControllerComponent::ResetCharactorNormalShader() {
  ForBodyAndWeapons([](auto& part) { part.ToggleCharactorUIShader(false); });
}

bool ActorShaderControllerComponent::SelfShadowRendersChanged() const {
  return m_bSelfShadowRendersChanged || WeaponControllers() != m_shadowedWeapons;
}

List<Ptr<Renderer>> ActorShaderControllerComponent::GetSelfShadowRenders() {
  m_bSelfShadowRendersChanged = false;
  m_shadowedWeapons = WeaponControllers();
  List<Ptr<Renderer>> renderers;
  const auto take = [&](ShaderControllerDLL& part) {
    if (const auto renderer = part.CacheRenderer()) renderers.add(renderer);
  };
  for (const auto& part : {m_mainShaderController, m_mountShaderController}) {
    if (part) take(*part);
  }
  ForWeapons(take);
  return renderers;
}

}  // namespace brelm
