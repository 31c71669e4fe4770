#include "view/camera/follow/FollowCamera.h"

#include "actors/GameActorMgr.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "battle/sandtable/ScenarioManager.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/events/EventArg.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/tables/mounts.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "view/camera/follow/CameraDrag.h"
#include "view/camera/follow/CameraModes.h"
#include "view/camera/follow/CameraShows.h"
#include "view/camera/follow/CameraWallGuard.h"
#include "view/camera/follow/FightCameraPara.h"
#include "view/camera/follow/TimedOffset.h"
#include "view/camera/skills/CameraShakeUtil.h"
#include "view/camera/skills/ShakeCamera.h"
#include "view/lighting/rigs/LensFlareSetUpController.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

constexpr int kEnableAvoidWall = 2171077, kMoveAvoidAfterDrag = 2171078, kStopAvoidWallDelay = 2171079,
              kAvoidWallProbe = 2171080;
constexpr float kBehindActor = 180;

double offsetClock() { return GameActorMgr::m_fActorTime().scalarD(); }
bool isInArena() { return CacheLuaVariable::GetMapTypeState(MapKind::ARENA); }

SceneActor* actorToFollow(const Ptr<Object>& parameter) {
  if (const auto* view = dynamic_cast<ActorDisplayComponent*>(parameter.raw())) return view->GetOwner();
  return dynamic_cast<SceneActor*>(parameter.raw());
}

}  // namespace

struct FollowCamera::Parts {
  explicit Parts(FollowCamera& owner) : camera(owner) {}

  void CheckInitCameraParam();
  void SetFightCameraPara();
  void PlaceCamera();
  void UpdateQteMoveCamera();
  void UpdateRiding();
  bool TakeRideOffsets(bool rides);
  void FocusActorAngle(float angle, bool atOnce);
  void HandleCameraUIBlur(int kind);
  /// The panel with which the player takes pictures.
  void ForgetPanel();

  FollowCamera& camera;
  CameraTuning& tuning = CameraTuning::Shared();
  CameraTarget target;
  CameraRig rig{target};
  CameraModes modes{camera, target, rig};
  CameraWallGuard walls{camera, target, rig};
  CameraDrag drag{target, rig};
  Ptr<CameraShows> shows;

  TimedOffset zoom, translate, raise, pitch;
  CameraShakeUtil shakes;
  float m_recordCameraZoomOffset = 0;
  /// The camera leaves its place for a moment of the story: it is on its way; it is twice as far from the hero.
  bool m_isQteMoveCamera = false, m_addCameraDis = false;
  Ptr<PostEffectsProfile> m_PostprocessProfiler;
};

// ---- Setting up

FollowCamera::FollowCamera() : m_parts(std::make_unique<Parts>(*this)) {}
FollowCamera::~FollowCamera() = default;

void FollowCamera::Init() {
  Parts& parts = *m_parts;
  State& shared = Shared();
  if (!shared.m_isInit) parts.tuning.ReadOnce();
  parts.tuning.ReadForScene();
  if (!CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) {
    m_enableAvoidWall = ConstantsData::GetIntValue(kEnableAvoidWall) != 0;
    m_moveAvoidAfterDrag = ConstantsData::GetIntValue(kMoveAvoidAfterDrag) != 0;
    m_stopAvoidWallDelay = ConstantsData::GetValue(kStopAvoidWallDelay);
    m_avoidWallBulgeJudegeDis = ConstantsData::GetValue(kAvoidWallProbe);
  }
  parts.target.framings = {};
  parts.target.m_isFixPos = parts.target.m_isPendant = parts.target.m_lastIsPendant = false;
  parts.m_isQteMoveCamera = parts.m_addCameraDis = false;
  parts.ForgetPanel();
  parts.modes.ForgetRequests();
  parts.rig.StopRotateYCameraDir();
  parts.drag.DropTurn();

  if (parts.shows) parts.shows->End();
  FindCameras();
  if (!parts.shows)
    parts.shows = make<CameraShows>(transform(), shared.m_Camera ? shared.m_Camera->transform() : nullptr);
  parts.drag.MeasureScreen();
  parts.shakes.StopShake();
  SetDistanceSetting(CacheLuaVariable::Shared().m_cameraDis);
  EventSys::RemoveHander(this);
  AddFollowHandlers();
  AddOffsetHandlers();
  AddShowHandlers();
  UpdateCameraEffect();
  shared.m_isInit = true;
  parts.shows->InitWaterPlane();
}

void FollowCamera::FindCameras() {
  State& shared = Shared();
  const auto cameraOn = [](const Ptr<Transform>& place) {
    return place ? place->object()->component<Camera>() : nullptr;
  };
  shared.m_currentTrans = transform();
  shared.m_3DUICamera = BrelmUITools::GetTrans(transform(), "3DUICamera");
  shared.m_Camera3D = cameraOn(shared.m_3DUICamera);
  shared.m_Camera = cameraOn(BrelmUITools::GetTrans(transform(), "Main Camera"));
  if (!shared.m_Camera) shared.m_Camera = object()->componentInChildren<Camera>();
  if (shared.m_Camera3D) {
    // What had hidden the names may have been cut off with its map.
    shared.m_Camera3D->object()->setActive(true);
    shared.m_Camera3D->setEnabled(true);
    shared.m_Camera3D->occlusionCulling = false;
  }
  if (!shared.m_Camera) return;
  shared.m_Camera->fieldOfView = m_parts->tuning.m_fieldOfView;
  shared.m_Camera->cullingMask |= 1u << LayerConstants::SafeArea();
  QualitySys::Instance()->UpdateMainCameraSetting();
  shared.m_Camera->occlusionCulling = false;
}

void FollowCamera::onStart() {
  Shared().m_isNpcShow = false;
  if (!m_parts->shows) Init();
  m_parts->target.CheckTarget();
}

void FollowCamera::onDestroy() {
  if (m_parts->shows) m_parts->shows->EndWithScene();
  if (m_parts->m_PostprocessProfiler) m_parts->m_PostprocessProfiler->blur->isEnabled = false;
  EventSys::RemoveHander(this);
}

// ---- A frame

void FollowCamera::onFrame() {
  m_parts->target.UpdatePendant();
  // On a platform the camera must not lag a frame behind it.
  if (m_parts->target.m_isPendant) UpdateCameraEvent();
  m_parts->shows->InitWaterPlane();
  if (CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) m_parts->shows->UpdateWaterPlane();
}

void FollowCamera::onLateFrame() {
  if (LockStepNetMsgLogic::IsInStartingPhase()) return;
  if (!m_parts->target.m_isPendant) UpdateCameraEvent();
  m_parts->UpdateQteMoveCamera();
  m_parts->UpdateRiding();
}

void FollowCamera::UpdateCameraEvent() {
  Parts& parts = *m_parts;
  CameraTarget& target = parts.target;
  CameraRig& rig = parts.rig;
  if (!Shared().m_isFollowActor) return;
  if (!isInArena() && (!target.CheckTarget() || BrelmWindowMgr::Instance()->CheckWindowOpen("MoviePlayWindow"))) return;
  if (parts.m_isQteMoveCamera || parts.m_addCameraDis) return;
  if (Shared().m_isNpcShow) return parts.shows->CameraPosDelay(Clock::delta());
  parts.shows->EndTalk();
  if (!target.actor() || !target.sceneActor || !target.sceneActor->IsInSight()) return;
  rig.m_deltaTime = Clock::delta();
  rig.m_nowTime = Clock::time();
  if (parts.shows->UpdateBuildingCamera(rig.m_deltaTime)) return;

  if (parts.modes.UpdateSyncPeerlessCamera()) parts.FocusActorAngle(kBehindActor, false);
  target.CheckLockTarget();
  rig.SetTargetPosition(target.FocusPoint());
  parts.CheckInitCameraParam();
  parts.modes.UpdateCompeteInputParam();
  parts.drag.UpdateDragCameraPos();
  parts.modes.UpdateFollowTarget();
  parts.modes.UpdateChangeTarget();
  rig.UpdateRotateYCameraDir(false);
  parts.walls.CameraAvoidWallUpdate();
  rig.CalculateCameraParameter();
  parts.PlaceCamera();
  parts.shows->UpdateAnimation(rig.m_deltaTime);
  rig.m_first = false;
}

void FollowCamera::Parts::CheckInitCameraParam() {
  if (rig.m_first) {
    SetFightCameraPara();
    rig.Snap(camera.m_defaultFollowMode);
  } else if (target.HasChangedSpace()) {
    rig.Reanchor(*camera.transform());
    drag.DropTurn();
  }
}

void FollowCamera::Parts::SetFightCameraPara() {
  const Ptr<FightCameraPara>& para = target.fightCameraPara();
  if (!para) {
    tuning.ReadFightDefaults();
    return SetDistanceSetting(CacheLuaVariable::Shared().m_cameraDis);
  }
  tuning.m_pitch = para->m_originalCameraEuler.x;
  tuning.m_cameraFocusHeight = para->m_cameraFocusHeight;
  tuning.m_smoothHeightSpeed = para->m_smoothHeightSpeed;
  tuning.m_dragSpeed = para->m_dragSpeed;
  tuning.m_minDragHeight = para->m_minDragHeight;
  tuning.m_maxDragHeight = para->m_maxDragHeight;
  tuning.m_defaultMoveRadius = para->m_defaultMoveRadius;
  if (para->m_isFixPos) rig.m_targetPosition = para->m_targetPos;
}

/// What skills ask for lies on top of the rig and leaves no trace in it.
void FollowCamera::Parts::PlaceCamera() {
  const double now = offsetClock();
  rig.CalculateCameraPositionAndRotation(translate.Update(now), camera.m_dragCameraDisCoef);
  walls.CameraCollideWallUpdate(zoom.Update(now) - m_recordCameraZoomOffset);
  shakes.UpdateAndGetShakeResult(rig.m_cameraForward, now, rig.m_cameraActuallyPosition, rig.m_cameraRotation);
  const float pitchReturnTime = tuning.m_smoothHeightSpeed > 0 ? 0.6f / tuning.m_smoothHeightSpeed : 0;
  rig.m_cameraRotation = rig.m_cameraRotation * Rotation::angleAxis(pitch.Update(now, pitchReturnTime), Vector3::right);
  rig.m_cameraActuallyPosition.y += raise.Update(now);

  Transform& root = *camera.transform();
  if (target.m_isPendant && !target.IsRiding()) {
    root.setLocalRotation(rig.m_cameraRotation);
    root.setPosition(target.ToWorld(rig.m_cameraActuallyPosition));
  } else {
    root.setRotation(rig.m_cameraRotation);
    root.setPosition(rig.m_cameraActuallyPosition);
  }
}

void FollowCamera::Parts::UpdateQteMoveCamera() {
  if (!m_isQteMoveCamera) return;
  Vector3 goal = rig.m_cameraActuallyPosition;
  if (const SceneActor* hero = GameActorMgr::Instance()->GetHero(); hero && m_addCameraDis)
    goal += goal - hero->GetPosition();
  Transform& root = *camera.transform();
  if (Vector3::distance(root.position(), goal) <= 0.05f) m_isQteMoveCamera = false;
  root.setPosition(Vector3::lerp(root.position(), goal, 5 * rig.m_deltaTime));
}

void FollowCamera::Parts::UpdateRiding() {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !hero->mountComponent) return;
  const bool rides = hero->mountComponent->IsMounting();
  if (std::exchange(modes.m_isCurMount1, rides) == rides || !TakeRideOffsets(rides)) return;
  // The rig glides to what it is told here.
  if (rides) {
    tuning.ReadRiding(rig.IsIn(CameraFollowMode::CFM_HighAngleView));
  } else {
    tuning.ReadFraming();
  }
  rig.CalculateCameraHeight();
}

/// False for a mount that the tables do not know.
bool FollowCamera::Parts::TakeRideOffsets(bool rides) {
  if (!rides) {
    target.m_rideFocusOffset = target.m_rideFocusAngleOffset = 0;
    return true;
  }
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !hero->mountComponent) return false;
  const auto species = TableLoader::Instance()->GetEntry<ResMountSpeciesList>(hero->mountComponent->m_mountID);
  if (!species) return false;
  target.m_rideFocusOffset = species->focusOffset;
  target.m_rideFocusAngleOffset = static_cast<float>(species->focusAngleOffset);
  return true;
}

void FollowCamera::Parts::FocusActorAngle(float angle, bool atOnce) {
  walls.WaitForMove();
  rig.FocusActorAngle(angle, atOnce);
}

void FollowCamera::Parts::ForgetPanel() {
  m_recordCameraZoomOffset = rig.m_recordCameraHeightOffset = modes.m_recordCameraRotateSpeed = 0;
  target.ForgetChosen();
}

// ---- Events

template <class Handler>
void FollowCamera::On(EEventType event, Handler handler) {
  EventSys::AddHandler(
      event, weakly(this, [this, handler](Parameter first, Parameter second) { handler(*m_parts, first, second); }));
}

template <class Handler>
void FollowCamera::OnUnlessFixed(EEventType event, Handler handler) {
  On(event, [handler](Parts& parts, Parameter first, Parameter second) {
    if (!parts.target.m_isFixPos) handler(parts, first, second);
  });
}

void FollowCamera::AddFollowHandlers() {
  using enum EEventType;
  On(EnableFollowCamera, [](Parts& p, Parameter on, Parameter) {
    // A talk that has just ended would keep the camera until this follows again.
    if (!Shared().m_isNpcShow) p.shows->EndTalk();
    p.camera.setEnabled(isTrue(on));
  });
  On(HeroInst, [](Parts& p, Parameter actor, Parameter) {
    if (SceneActor* hero = actorToFollow(actor); hero && hero->m_isHero()) p.target.Follow(hero);
  });
  On(CameraChangeFollowTarget, [](Parts& p, Parameter role, Parameter) {
    const int64_t rid = std::max(toInt64(role), BattleTeamMgr::kLocalPlayer);
    if (CardActor* card = BattleTeamMgr::Instance()->GetMainCard(rid)) p.target.Follow(card);
  });
  OnUnlessFixed(MSG_ChangeCameraFollowTarget, [](Parts& p, Parameter actor, Parameter snaps) {
    p.target.Follow(actorToFollow(actor));
    p.rig.m_first = !snaps || isTrue(snaps);
    if (!p.rig.m_first && p.target.sceneActor) p.modes.CheckIfNeedUpdateChangeTarget(false);
  });
  OnUnlessFixed(SetCameraAngle, [](Parts& p, Parameter angle, Parameter atOnce) {
    p.FocusActorAngle(argFloat(angle), isTrue(atOnce));
  });
  OnUnlessFixed(cameraActorBack, [](Parts& p, Parameter atOnce, Parameter) {
    if (CacheLuaVariable::Shared().m_faceBlockDirWhenLock && p.rig.IsInLockMode()) return;
    p.FocusActorAngle(kBehindActor, holds<bool>(atOnce) && isTrue(atOnce));
  });
  On(UI_Msg_ResetCamera, [](Parts& p, Parameter snaps, Parameter) {
    p.drag.m_canDragCamera = true;
    p.rig.m_first = isTrue(snaps);
  });
  On(UI_Msg_rideSwithFinish, [](Parts& p, Parameter rides, Parameter) {
    if (p.TakeRideOffsets(isTrue(rides))) p.rig.CalculateCameraHeight();
  });
  On(SetFixPosCamera, [](Parts& p, Parameter fixed, Parameter) {
    if (p.target.fightCameraPara()) p.camera.SetCameraTargetOrPos(isTrue(fixed));
  });
  On(InputCameraMoveAngle,
     [](Parts& p, Parameter input, Parameter) { p.modes.InputCameraMoveAngle(unbox<Vector3>(input)); });
  On(CameraRotateForSyncPeerless,
     [](Parts& p, Parameter focus, Parameter) { p.modes.StartSyncPeerlessRotation(unbox<Vector3>(focus)); });

  On(UI_Msg_DragPos,
     [](Parts& p, Parameter step, Parameter drags) { p.drag.OnUIDrag(unbox<Vector2>(step), isTrue(drags)); });
  On(EnableControllerInput, [](Parts& p, Parameter on, Parameter) { p.drag.m_canDragCamera = isTrue(on); });
  On(UI_Msg_TouchAlpha, [](Parts& p, Parameter state, Parameter) {
    p.rig.m_isAnyTouch = toInt64(state) == 1;
    EventSys::AddEventNow(UI_Msg_OpenDragNot, box(p.rig.m_isAnyTouch));
  });
}

void FollowCamera::AddOffsetHandlers() {
  using enum EEventType;
  const auto offsetOn = [this](EEventType event, TimedOffset Parts::*offset,
                               void (TimedOffset::*start)(double, float, float)) {
    OnUnlessFixed(event, [=](Parts& p, Parameter time, Parameter goal) {
      (p.*offset.*start)(offsetClock(), argFloat(time), argFloat(goal));
    });
  };
  offsetOn(EEventType::ZoomCamera, &Parts::zoom, &TimedOffset::Start);
  offsetOn(EEventType::TranslateCamera, &Parts::translate, &TimedOffset::Start);
  offsetOn(CameraEffectUp, &Parts::raise, &TimedOffset::StartFromGoal);
  offsetOn(CameraEffectRotate, &Parts::pitch, &TimedOffset::StartFromGoal);
  OnUnlessFixed(EEventType::ShakeCamera, [](Parts& p, Parameter entry, Parameter) {
    if (auto* shake = dynamic_cast<brelm::ShakeCamera*>(entry.raw())) p.shakes.StartShake(shake, offsetClock());
  });
  const auto stopShakes = [](Parts& p, Parameter, Parameter) { p.shakes.StopShake(); };
  On(ShakeCamera_End, stopShakes);
  OnUnlessFixed(ResetMainCamera, stopShakes);
  On(QteMoveCamera, [](Parts& p, Parameter isOut, Parameter) {
    p.m_isQteMoveCamera = true;
    p.m_addCameraDis = isTrue(isOut);
  });

  On(UI_Msg_CameraControlZoom,
     [](Parts& p, Parameter value, Parameter) { p.m_recordCameraZoomOffset = argFloat(value); });
  On(UI_Msg_CameraControlRise,
     [](Parts& p, Parameter value, Parameter) { p.rig.m_recordCameraHeightOffset = argFloat(value); });
  On(UI_Msg_CameraControlRotate,
     [](Parts& p, Parameter value, Parameter) { p.modes.m_recordCameraRotateSpeed = argFloat(value); });
  On(UI_Msg_CameraControlChangeTarget, [](Parts& p, Parameter, Parameter) {
    p.rig.m_currentFollowMode = CameraFollowMode::CFM_NormalKessun;
    if (p.target.ChooseNextOfNote()) p.modes.CheckIfNeedUpdateChangeTarget(true);
  });
  On(UI_Msg_CameraControlReset, [](Parts& p, Parameter, Parameter) { p.ForgetPanel(); });
}

void FollowCamera::AddShowHandlers() {
  using enum EEventType;
  On(SkillCameraAnim, [](Parts& p, Parameter name, Parameter progress) {
    if (!isInArena()) p.shows->HandleSkillCameraAnim(toText(name), argFloat(progress));
  });
  On(UI_Msg_BuildingUpCameraStart,
     [](Parts& p, Parameter type, Parameter more) { p.shows->OnShowBuildingUpCamera(true, type, more); });
  On(UI_Msg_BuildingUpCameraEnd,
     [](Parts& p, Parameter type, Parameter more) { p.shows->OnShowBuildingUpCamera(false, type, more); });
  On(UI_Msg_EnterSLGMap, [](Parts& p, Parameter enters, Parameter type) {
    if (argFlag(enters)) p.shows->OnEnterSLGMap(isTrue(enters), toText(type));
  });
  On(Scenario_EnterOrExit, [](Parts& p, Parameter enters, Parameter country) {
    if (!argFlag(enters)) return;
    if (int number = 0; isTrue(enters)) {
      parseNumber(toText(country), number);
      ScenarioManager::Instance()->OnEnter(number);
    } else {
      ScenarioManager::Instance()->OnExit();
    }
    // The table may not have let the player in.
    p.camera.setEnabled(!ScenarioManager::Instance()->IsInScenario());
  });
  On(UIBlur, [](Parts& p, Parameter kind, Parameter) {
    if (!isInArena()) p.HandleCameraUIBlur(static_cast<int>(toInt64(kind)));
  });
  On(ManualChangeQuality, [](Parts& p, Parameter, Parameter) { p.camera.UpdateCameraEffect(); });
  On(CameraOcclusionCulling, [](Parts&, Parameter, Parameter) {
    if (Shared().m_Camera) Shared().m_Camera->occlusionCulling = false;
  });
  On(UI_Msg_HideAllUI, [](Parts&, Parameter hides, Parameter) {
    if (Shared().m_Camera3D) Shared().m_Camera3D->setEnabled(!isTrue(hides));
  });
}

// ---- Screen effects

void FollowCamera::UpdateCameraEffect() {
  if (const Ptr<LensFlareSetUpController>& flare = LensFlareSetUpController::Instance())
    flare->OpenEffect(QualitySys::CheckEnableCameraEffect(CameraEffectType::LightFlare), false);
  if (!m_parts->m_PostprocessProfiler && transform()->childCount() > 0)
    m_parts->m_PostprocessProfiler =
        BrelmTools::GetOrAddComponent<PostEffectsBehaviour>(transform()->child(0)->object())->profile;
}

void FollowCamera::Parts::HandleCameraUIBlur(int kind) {
  enum { kOnAtOnce = 1, kFadeIn = 3, kFadeOut = 4 };
  camera.UpdateCameraEffect();
  if (!m_PostprocessProfiler) return;
  DummyBlurModel& blur = *m_PostprocessProfiler->blur;
  if (kind != kFadeOut) {
    blur.isEnabled =
        (kind == kOnAtOnce || kind == kFadeIn) && QualitySys::CheckEnableCameraEffect(CameraEffectType::BlurOptimized);
    if (!blur.isEnabled) return;
  }
  if (kind == kOnAtOnce) {
    blur.m_Downsample = 2;
    blur.m_BlurSize = 1;
    blur.m_Process = 2;
  } else {
    blur.m_IsForward = kind == kFadeIn;
    blur.m_Process = 0;
  }
}

// ---- What others ask and tell

float FollowCamera::MainCameraFieldView() { return Shared().m_Camera ? Shared().m_Camera->fieldOfView : 0; }

void FollowCamera::SetMainCameraFieldView(float degrees) {
  if (Shared().m_Camera) Shared().m_Camera->fieldOfView = degrees;
}

void FollowCamera::SetDistanceSetting(float value) {
  if (CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return;
  CameraTuning& tuning = CameraTuning::Shared();
  tuning.m_defaultMoveRadius = tuning.RadiusFor(value);
  tuning.m_fieldOfView = lerp(tuning.m_closeCameraFov, tuning.m_farCameraFov, value);
  SetMainCameraFieldView(tuning.m_fieldOfView);
}

float FollowCamera::GetDistanceSetting() { return CameraTuning::Shared().GetDistanceSetting(); }

void FollowCamera::SetFirstDefaultCameraInMainCity() {
  if (!Shared().m_Camera) return;
  Shared().m_Camera->transform()->setPosition({142.84f, 32.57f, 156.96f});
  Shared().m_Camera->transform()->setEulerAngles({8.114f, -52.352f, -4.312f});
}

void FollowCamera::SetCameraPos(const Ptr<Transform>& trans, int npcid, SceneActor* npc, bool isTask, int nTaskID,
                                int NpcTalkType) {
  if (npc && trans && npcid > 0 && m_parts->shows)
    m_parts->shows->BeginTalk({npc, trans, npcid, nTaskID, NpcTalkType, isTask});
}

void FollowCamera::SetFightCameraParamData(const Ptr<FightCameraPara>& para) {
  if (!para) return;
  FightCameraParaMgr& framings = m_parts->target.framings;
  (para->m_isFixPos ? framings.m_fixCamera : framings.m_moveCamera) = para;
  m_parts->target.Forget();
}

void FollowCamera::SetFixCamera(bool isFixPos) { m_parts->target.m_isFixPos = isFixPos; }

void FollowCamera::SetCameraTargetOrPos(bool isFixPos) {
  SetFixCamera(isFixPos);
  m_parts->rig.m_first = true;
  m_parts->CheckInitCameraParam();
  if (SceneActor* hero = GameActorMgr::Instance()->GetHero(); hero && !isFixPos) m_parts->target.Follow(hero);
}

ActorDisplayComponent* FollowCamera::target() const {
  const SceneActor* actor = m_parts->target.actor();
  return actor ? actor->viewComponent.raw() : nullptr;
}

Vector3 FollowCamera::m_focusPoint() const { return m_parts->target.FocusPoint(); }
Vector3 FollowCamera::m_targetForward() const { return m_parts->target.Forward(); }
Vector3 FollowCamera::m_lockTargetPosition() const { return m_parts->target.LockTargetPosition(); }
CameraFollowMode FollowCamera::m_currentFollowMode() const { return m_parts->rig.m_currentFollowMode; }

}  // namespace brelm
