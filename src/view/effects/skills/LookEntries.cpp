#include "view/effects/skills/LookEntries.h"

#include <utility>

#include "actors/SceneActor.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "lua/CacheLuaVariable.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {
namespace {

/// Any other type of disappearing is one of the weapons.
constexpr int kWholeModelDisappears = 1;
constexpr int kFramesUntilLightReturns = 2;

struct PendingLightRevert {
  int seq = 0;
};

void cancelLightRevert() {
  const int seq = std::exchange(processState<PendingLightRevert>().seq, 0);
  if (const auto& timers = TimerSys::InstanceIfExists(); timers && seq > 0) timers->RemoveFrameEvtByLeftFrame(seq);
}

void restoreFullLight(SceneShaderController& scene) {
  scene.SetOverrideLightStrength(false);
  LightDownEffectHandle::SetLightStrength(1);
  scene.SetFog(true);
  if (const auto& weather = CWeatherSys::InstanceIfExists()) weather->SetSkyLightStrength(1);
}

bool dimsTheScene(const ActorFightLogicComponent& fightLogic) {
  return fightLogic.GetOwner()->m_isHero() && SceneShaderController::Instance();
}

}  // namespace

// ---- Ghosts

void GhostEffectHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_ghostEffect, EffectType::GhostEffect, skillSeq, fightLogic);
}

void GhostEffectHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  const auto& ghost = static_cast<const GhostEffect&>(info);
  fightLogic.GetOwner()->HandleShowGhost(true, ghost.m_ghostType, (info.m_time.y - info.m_time.x).scalar(),
                                         ghost.m_followSpeed);
}

// ---- The mesh

void MeshDisappearHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_meshDisappearList, EffectType::MeshDisappearEffect, skillSeq, fightLogic);
}

void MeshDisappearHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  const int type = static_cast<const MeshDisappear&>(info).m_Scenetype;
  if (type == kWholeModelDisappears) return fightLogic.GetOwner()->AppearHandle(false);
  fightLogic.GetOwner()->HandleHideWeaponEvent(true, type);
}

void MeshDisappearHandle::EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool) {
  const int type = static_cast<const MeshDisappear&>(info).m_Scenetype;
  if (type == kWholeModelDisappears) return fightLogic.GetOwner()->AppearHandle(true);
  fightLogic.GetOwner()->HandleHideWeaponEvent(false);
}

// ---- The scene's light

void LightDownEffectHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  if (skill.m_lightChangeEffectList.empty() || LockStep::IsOn() || isOnMap(MapKind::WORLDBOSS, MapKind::ARENA)) return;
  QueueCopies(skill.m_lightChangeEffectList, EffectType::LightDownEffect, skillSeq, fightLogic);
}

void LightDownEffectHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  if (!dimsTheScene(fightLogic)) return;
  SceneShaderController& scene = *SceneShaderController::Instance();
  scene.SetOverrideLightStrength(true);
  static_cast<SceneLightDownEffect&>(info).m_baseLightStrength = scene.m_LightStrength;
  cancelLightRevert();
}

void LightDownEffectHandle::Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  if (!dimsTheScene(fightLogic)) return;
  const auto& light = static_cast<const SceneLightDownEffect&>(info);
  const float window = (info.m_time.y - info.m_time.x).scalar();
  const float progress = window > 0 ? (ActorClock::Now() - info.StartTime()).scalar() / window : 1;
  const float strength = lerp(light.m_baseLightStrength, light.m_lightStrength, progress);
  SetLightStrength(strength);
  CWeatherSys::Instance()->SetSkyLightStrength(strength);
}

void LightDownEffectHandle::EndExecute(ActorFightLogicComponent&, BaseEffectInfo& info, bool isForceStop) {
  const auto& scene = SceneShaderController::Instance();
  if (scene && static_cast<const SceneLightDownEffect&>(info).m_lightStrength >= 1 &&
      (isForceStop || info.CheckIsEnd()))
    restoreFullLight(*scene);
}

void LightDownEffectHandle::SetLightStrength(float strength) {
  if (const auto& scene = SceneShaderController::Instance()) scene->m_LightStrength = strength;
  EventSys::AddEventNow(EEventType::RefreshCameraEffects);
}

void LightDownEffectHandle::RevertLightDownInfo() {
  cancelLightRevert();
  const auto& timers = TimerSys::InstanceIfExists();
  if (!timers) return;
  const auto revert = [](int) {
    processState<PendingLightRevert>().seq = 0;
    if (const auto& scene = SceneShaderController::Instance(); scene && scene->m_LightStrength < 1)
      restoreFullLight(*scene);
  };
  processState<PendingLightRevert>().seq = timers->AddFrameEvtByLeftFrame(revert, kFramesUntilLightReturns);
}

}  // namespace brelm
