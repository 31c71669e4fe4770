#include "battle/display/SceneActorShowCtrlSys.h"
#include "actors/LockStepRoles.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "battle/Fight.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/settings/ConstantsData.h"
#include "core/time/TimeScaleSys.h"
#include "core/time/TimerSys.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourcePathConst.h"
#include "update/Version.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/camera/skills/CameraEntries.h"
#include "view/materials/ActorFadeCtrlModule.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

constexpr int kHitVoiceLimit = 2002002, kOtherVoiceLimit = 2002003, kBossBarTolerance = 2181316;
constexpr int kHitFxLimitByQuality[] = {2018012, 2018013, 2018014};
constexpr float kCounterSeconds = 10;

constexpr int kEliteTimeScale = 2006001, kEliteSeconds = 2006002, kEliteBlurDistance = 2006003,
              kEliteBlurStrength = 2006004;
constexpr int kEliteBlurMilliseconds = 400;
constexpr auto kNeverHiddenType = static_cast<MonsterTypeEnum>(3);

void requestEliteTimeScale(float scale, TSTypeState state) {
  TimeScaleSys::Instance()->SetTimeScale(
      {.m_scaleType = TimeScaleType::EliteDeath, .m_scale = VInt(scale), .m_tsTypeState = state});
}

}  // namespace

void SceneActorShowCtrlSys::Init() {
  m_modulMgr.SetParent(this);
  m_modulMgr.RegisterModule<FXPlayCtrlModule>();
  m_modulMgr.RegisterModule<ActorFadeCtrlModule>();
  SetCountLimit(CountLimit::HitVoice, ConstantsData::GetIntValue(kHitVoiceLimit));
  SetCountLimit(CountLimit::DeadVoice, ConstantsData::GetIntValue(kOtherVoiceLimit));
  SetCountLimit(CountLimit::AttackedVoice, ConstantsData::GetIntValue(kOtherVoiceLimit));
  m_timeTolerance = ConstantsData::GetThousandths(kBossBarTolerance);
}

void SceneActorShowCtrlSys::Release() { m_modulMgr.UnRegsiter<FXPlayCtrlModule>(); }

void SceneActorShowCtrlSys::Update() {
  m_modulMgr.ModuleUpdate();
  m_timeCount += Clock::delta();
  if (m_timeCount > kCounterSeconds) {
    m_timeCount = 0;
    ClearCounter();
  }
  if (m_isShowingBossHPBar) m_bossHPBarShowTime += Clock::delta();
}

void SceneActorShowCtrlSys::UpdateQualitySet(QualityLevel level) {
  if (const auto index = static_cast<size_t>(level); index < std::size(kHitFxLimitByQuality))
    SetCountLimit(CountLimit::HitFx, ConstantsData::GetIntValue(kHitFxLimitByQuality[index]));
}

// ---- Counters

int SceneActorShowCtrlSys::GetCountLimit(CountLimit counter) const {
  const LimitCounter* found = m_countLimitDic.get(counter);
  return found ? found->m_limit : -1;
}

bool SceneActorShowCtrlSys::CheckCountLimit(CountLimit counter) {
  LimitCounter* found = m_countLimitDic.get(counter);
  if (!found) return true;
  if (found->m_count >= found->m_limit) return false;
  ++found->m_count;
  return true;
}

void SceneActorShowCtrlSys::RemoveCounter(CountLimit counter, const Vector3&) {
  if (LimitCounter* found = m_countLimitDic.get(counter); found && found->m_count > 0) --found->m_count;
}

void SceneActorShowCtrlSys::ClearCounter() {
  for (auto& [kind, counter] : m_countLimitDic) counter.m_count = 0;
}

bool SceneActorShowCtrlSys::IsBelowLimit(CountLimit counter, int count) const {
  const LimitCounter* found = m_countLimitDic.get(counter);
  return !found || count < found->m_limit;
}

bool SceneActorShowCtrlSys::CheckHitVoiceLimit(CountLimit counter, int count) const {
  return counter == CountLimit::HitVoice && IsBelowLimit(counter, count);
}

bool SceneActorShowCtrlSys::CheckAttackedVoiceLimit(CountLimit counter, int count) const {
  return counter == CountLimit::AttackedVoice && IsBelowLimit(counter, count);
}

bool SceneActorShowCtrlSys::CheckDeadVoiceLimit(CountLimit counter, int count) const {
  return counter == CountLimit::DeadVoice && IsBelowLimit(counter, count);
}

float SceneActorShowCtrlSys::m_hitFxDensity() const {
  return std::max(ConstantsData::GetValue(EnumConstants::HitFx_CellSize), 0.5f);
}

// ---- Effects

bool SceneActorShowCtrlSys::CheckEnableFXPlayType(BaseSceneActor* actor, FXPlayType type) {
  const auto module = FXPlayCtrlModuleInstance();
  return !module || module->CheckEnableFXPlayType(actor, type);
}

std::string SceneActorShowCtrlSys::CheckEnableFXPlayType(BaseSceneActor* actor, FXPlayType type,
                                                         const std::string& path) {
  const auto module = FXPlayCtrlModuleInstance();
  return module ? module->CheckEnableFXPlayType(actor, type, path) : path + ResourcePathConst::FILE_SUFFIX_PREFAB;
}

std::string SceneActorShowCtrlSys::CheckEnableAttackSkillEffect(BaseSceneActor* actor, const std::string& path) {
  if (path.find("hit_effect") != std::string::npos) {
    const bool isRenamed =
        (Version::CheckIsAndroid() || Version::CheckIsPrePublish()) && path.find("hit_effect_") == std::string::npos;
    return CheckEnableFXPlayType(actor, FXPlayType::HitFireEffect,
                                 isRenamed ? replaceText(path, "hit_effect", "hit_effect_") : path);
  }
  if (!actor || LockStepRoles::IsHeroHere(actor) || isOnMap(MapKind::ARENA))
    return CheckEnableFXPlayType(actor, FXPlayType::SelfAttackEffect, path);
  if (actor->GetSceneActorType() == ActorType::Player)
    return CheckEnableFXPlayType(actor, FXPlayType::SelfHurtEffect, path);
  return QualitySys::ModifyPlayerResourceWithoutSuffixPathByQualitySet(QualityLevel::Low, path,
                                                                       QualityType::ParticleQuality, QualityLevel::Num);
}

void SceneActorShowCtrlSys::CheckEnableCarryFXEffect(BaseSceneActor* actor, const Ptr<SceneObject>& carried) {
  if (!actor || !carried) return;
  const bool isOn = CheckEnableFXPlayType(
      actor, LockStepRoles::IsHeroHere(actor) ? FXPlayType::SelfCarryEffect : FXPlayType::OtherCarryEffect);
  for (const auto& particles : carried->componentsInChildren<ParticleSystem>(true))
    particles->object()->setActive(isOn);
  for (const auto& renderer : carried->componentsInChildren<MeshRenderer>(true)) {
    if (renderer->object()->name().find("fx_") != std::string::npos) renderer->object()->setActive(isOn);
  }
}

void SceneActorShowCtrlSys::StartActorFade(SceneActor* actor, bool fadeIn, float seconds) {
  m_modulMgr.GetModule<ActorFadeCtrlModule>()->FadeActor(actor, fadeIn, seconds);
}

void SceneActorShowCtrlSys::SetActorTransparent(SceneActor* actor, float alpha) {
  m_modulMgr.GetModule<ActorFadeCtrlModule>()->TransparentActor(actor, alpha);
}

// ---- Bosses and elites

void SceneActorShowCtrlSys::ShowBossHPBar(bool show, SceneActor* boss) {
  const bool isTaken =
      show && m_showingHPBarActor && m_showingHPBarActor != boss && m_bossHPBarShowTime <= m_timeTolerance;
  EventSys::AddOnlyEventPerFrame(EEventType::UI_Msg_ShowBossHP, box(show),
                                 isTaken ? static_cast<SceneActor*>(m_showingHPBarActor) : boss);
  if (isTaken) return;
  m_isShowingBossHPBar = show;
  m_showingHPBarActor = show ? boss : nullptr;
  m_bossHPBarShowTime = 0;
}

void SceneActorShowCtrlSys::HandleEliteMonsterDeadCameraEffect(SceneActor* hero, const std::string& cameraAnim,
                                                               SceneActor* dead) {
  if (!hero || m_isBossComing || (hero->IsVehicle() && hero->driveComponent->m_isDriving)) return;
  EventSys::AddEventNow(EEventType::ChangeYunJingTarget);
  EventSys::AddEventNow(EEventType::SwitchCameraEventTarget, hero, box(true));
  const auto shot = make<MoveCameraEvent::CameraMoveParams>(false, true, false, false);
  shot->isOptional = true;
  EventSys::AddEventNow(EEventType::MoveCamera, box(cameraAnim), shot);
  const float scale = ConstantsData::GetValue(kEliteTimeScale);
  requestEliteTimeScale(scale, TSTypeState::Start);
  ActorViewSightContainer::Shared().m_pauseRefreshView = true;
  HideOthersActor(*hero, dead);
  const auto blur = make<CameraRadialBlur>(0, kEliteBlurMilliseconds, ConstantsData::GetIntValue(kEliteBlurDistance),
                                           ConstantsData::GetIntValue(kEliteBlurStrength));
  EventSys::AddEventNow(EEventType::RadialBlur, box(RadialBlurType::vary), blur);
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(false));
  EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(false));
  // Of two who fall together the later decides when it is over.
  if (m_eliteDeathTimer != 0) TimerSys::Instance()->RemoveTimerEvt(m_eliteDeathTimer);
  m_eliteDeathTimer = TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, &SceneActorShowCtrlSys::EndEliteDeath),
                                                                    ConstantsData::GetValue(kEliteSeconds) * scale);
}

void SceneActorShowCtrlSys::HideOthersActor(SceneActor& hero, SceneActor* dead) {
  const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera;
  if (!camera) return;
  const Vector3 eye = camera->transform()->position();
  const float reach = Vector3::distance(eye, hero.GetViewPosition()) + 1;
  for (BaseSceneActor* actor : walk(Fight::Actors().GetActorByType(ActorType::NPC))) {
    if (!actor->m_isInView() || !actor->gameObject() || actor->IsForceHide() ||
        Vector3::distance(eye, actor->GetViewPosition()) >= reach)
      continue;
    if (const auto& data = actor->GetMonsterData();
        data && (data->m_type == kNeverHiddenType || Fight::IsMonster(dead, data->m_ID)))
      continue;
    actor->SetAcotrForceHide(true);
    m_hideActors.add(actor);
  }
}

void SceneActorShowCtrlSys::EndEliteDeath(int) {
  m_eliteDeathTimer = 0;
  EventSys::AddEventNow(EEventType::SwitchCameraEventTarget, nullptr, box(false));
  requestEliteTimeScale(1, TSTypeState::Revert);
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(true));
  for (BaseSceneActor* actor : std::exchange(m_hideActors, {})) {
    if (actor) actor->SetAcotrForceHide(false);
  }
  ActorViewSightContainer::Shared().m_pauseRefreshView = false;
  EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(true));
}

}  // namespace brelm
