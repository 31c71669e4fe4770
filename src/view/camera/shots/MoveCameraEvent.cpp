#include "view/camera/shots/MoveCameraEvent.h"

#include "actors/GameActorMgr.h"
#include "actors/kinds/CardActor.h"
#include "core/events/EventArg.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/base/SharedLogic.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "resources/ResourceMgr.h"
#include "ui/BrelmUITools.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/camera/shots/ShotGuards.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

constexpr char kRigAtRest[] = "idle", kSmoothNode[] = "cameraSmooth";
constexpr int kShotCutRatio = 2002006;

double shotClock() { return GameActorMgr::m_fActorTime().scalarD(); }
const Ptr<Camera>& shotCamera() { return FollowCamera::Shared().m_Camera; }

void hangExactlyOn(Transform& child, const Ptr<Transform>& parent) {
  child.setParent(parent);
  child.setLocalPosition(Vector3::zero);
  child.setLocalRotation(Rotation::identity);
}

void takePoseOf(Transform& one, const Transform& other) {
  // Read first: the other may hang on the one.
  const Vector3 position = other.position();
  const Rotation rotation = other.rotation();
  one.setPosition(position);
  one.setRotation(rotation);
}

void enableOwnAnimator(const Camera& camera, bool enable) {
  if (const Ptr<Animator> animator = camera.object()->component<Animator>()) animator->setEnabled(enable);
}

/// The quality may have changed since the mask was noted.
void giveMaskBack(Camera& camera, int mask) {
  camera.cullingMask = static_cast<uint32_t>(mask);
  if (const auto& quality = QualitySys::InstanceIfExists()) quality->UpdateMainCameraSetting();
}

void showOnlyLayers(const Ptr<Camera>& camera, std::initializer_list<int> layers) {
  if (!camera || LockStep::IsOn() || CacheLuaVariable::GetMapTypeState(MapKind::ARENA)) return;
  MoveCameraEvent::State& shared = MoveCameraEvent::Shared();
  if (std::exchange(shared.m_cullingCamera, camera) != camera) shared.m_wholeMask = camera->cullingMask;
  camera->clearMode = Camera::ClearMode::Color;
  camera->cullingMask = 0;
  for (const int layer : layers) camera->cullingMask |= 1u << layer;
}

}  // namespace

MoveCameraEvent::CameraMoveParams::CameraMoveParams(bool isCutShort, bool resets, bool setMain, bool watchesWalls,
                                                    int fov, int speed, bool smoothEnd)
    : needSmooth(isCutShort),
      resetOnEnd(resets),
      setMainPosition(setMain),
      enableTrigger(watchesWalls),
      smoothFieldView(fov > 0),
      fieldOfView(static_cast<float>(fov) * 0.001f),
      smoothSpeed(static_cast<float>(speed) * 0.001f),
      needSmoothEnd(smoothEnd) {}

// ---- The rig

void MoveCameraEvent::LoadYunJingTouPrefab() {
  State& shared = Shared();
  if (shared.m_yunjingtouPrefab) return;
  const Ptr<SceneObject> rig =
      ResourceMgr::GetInstantiateAsset(RessType::RT_MapElement, "yundongjingtou", RessStorgeType::RST_Always);
  if (!rig) return;
  shared.m_yunjingtouPrefab = rig;
  rig->setName(RigName);
  rig->setActive(true);
  BrelmTools::GetOrAddComponent<MoveCameraEvent>(rig);
  if (const Ptr<Transform> preview = BrelmUITools::GetTrans(rig->transform(), "Camera"))
    preview->object()->setActive(false);
  shared.m_cameraRootNode = BrelmUITools::GetTrans(rig->transform(), "cRoot");
  SceneSet::keep(rig);
  EventSys::AddEventNow(EEventType::ChangeYunJingTarget);
}

void MoveCameraEvent::UnLoadYunJingTouPrefab() {
  State& shared = Shared();
  EventSys::AddEventNow(EEventType::CameraReset);
  ResourceMgr::DestoryResource(std::exchange(shared.m_yunjingtouPrefab, nullptr));
  if (shared.m_moveCamera) EventSys::RemoveHander(shared.m_moveCamera.raw());
}

Ptr<Transform> MoveCameraEvent::GetCurrentTransform() {
  LoadYunJingTouPrefab();
  return Shared().m_yunjingtouPrefab ? Shared().m_yunjingtouPrefab->transform() : nullptr;
}

void MoveCameraEvent::SetMoveCameraParent(const Ptr<Transform>& parent) {
  const Ptr<Transform> rig = GetCurrentTransform();
  if (!rig) return;
  hangExactlyOn(*rig, parent);
  rig->setLocalScale(Vector3::one);
  if (const Ptr<Transform> turned = BrelmUITools::GetTrans(rig, "113")) turned->setLocalRotation(Rotation::identity);
}

void MoveCameraEvent::DestoryPlayerCamera() {
  const Ptr<SceneObject>& rig = Shared().m_yunjingtouPrefab;
  if (const Ptr<Transform> camera = rig ? BrelmUITools::GetTrans(rig->transform(), "Main Camera") : nullptr)
    destroy(camera->object());
}

void MoveCameraEvent::SetCallBack(const MoveCameraEndCallBack& callBack) {
  if (const MoveCameraEndCallBack replaced = std::exchange(Shared()._m_callBack, callBack)) replaced();
}

void MoveCameraEvent::WhenSwitchCard() {
  const SharedLogic::ForTheView onlySeen;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !hero->gameObject() || !Shared().m_yunjingtouPrefab) return;
  // A shot that runs stays where it is in the world.
  const Ptr<Transform> node = m_animator ? m_animator->transform() : nullptr;
  const Vector3 position = node ? node->position() : Vector3::zero;
  const Rotation rotation = node ? node->rotation() : Rotation::identity;
  m_targetTrans = hero->gameObject()->transform();
  hangExactlyOn(*transform(), m_targetTrans);
  transform()->setLocalScale(Vector3::one);
  if (node) {
    m_animator->setEnabled(false);
    node->setPosition(position);
    node->setRotation(rotation);
  }
  object()->setActive(true);
}

void MoveCameraEvent::ResetYunJingPrefab() {
  Reset();
  transform()->setParent(nullptr);
  object()->setActive(false);
}

// ---- Life

void MoveCameraEvent::onWake() {
  Shared().m_moveCamera = this;
  AddHandlers();
  InitData();
}

/// Waits for the follow camera to have its camera.
bool MoveCameraEvent::InitData() {
  if (m_isReady || !shotCamera()) return m_isReady;
  m_isReady = true;
  m_animator = object()->componentInChildren<Animator>(true);
  const State& shared = Shared();
  m_mainCameraCullMask =
      static_cast<int>(shared.m_cullingCamera == shotCamera() ? shared.m_wholeMask : shotCamera()->cullingMask);
  m_cameraAnimCutRatio = ConstantsData::GetValue(kShotCutRatio);
  Reset();
  return true;
}

void MoveCameraEvent::AddHandlers() {
  using Parameter = const Ptr<Object>&;
  const auto on = [this](EEventType event, auto handler) { EventSys::AddHandler(event, weakly(this, handler)); };
  on(EEventType::MoveCamera, [this](Parameter name, Parameter parameters) { MoveCamera(toText(name), parameters); });
  on(EEventType::MoveCamera_ToEnd, [this](Parameter name, Parameter parameters) {
    if (dynamic_cast<CameraMoveParams*>(parameters.raw()) && toText(name) == m_currentAnimName) Reset();
  });
  on(EEventType::CameraReset, [this](Parameter smoothly, Parameter) { HandleCameraReset(smoothly); });
  on(EEventType::MoveCameraHitWall, [this](Parameter wall, Parameter) { MoveCameraHitWall(bool(wall)); });
  on(EEventType::MoveCameraToPosition, [this](Parameter pose, Parameter time) {
    MoveCameraToPosition(holds<List<Vector3>>(pose) ? unbox<List<Vector3>>(pose) : List<Vector3>(), argFloat(time));
  });
  on(EEventType::BossComing, [this](Parameter isComing, Parameter) { HandleBossComing(isComing); });
  on(EEventType::ChangeYunJingTarget, [this](Parameter, Parameter) { WhenSwitchCard(); });
  on(EEventType::OnHeroUnInst, [this](Parameter, Parameter) { ResetYunJingPrefab(); });
  on(EEventType::CullingCameraStart, [](Parameter, Parameter) { HandleCullingCameraStart(shotCamera()); });
  on(EEventType::CullingSceneCameraStart, [](Parameter, Parameter) { HandleCullingSceneCameraStart(shotCamera()); });
  on(EEventType::CullingCameraEnd, [this](Parameter, Parameter) {
    if (InitData()) HandleCullingCameraEnd(shotCamera(), m_mainCameraCullMask);
  });
}

void MoveCameraEvent::onFrame() {
  if (!InitData()) return;
  UpdateMoveCameraToPosition();
  if (m_animator && m_cameraTrans && _m_process != MoveCameraProcess::P_None) UpdateShot();
}

void MoveCameraEvent::onDestroy() {
  EventSys::RemoveHander(this);
  if (const Ptr<Camera> camera = Camera::main(); camera && m_isReady)
    Shared().m_cullingCamera ? HandleCullingCameraEnd(camera, m_mainCameraCullMask)
                             : giveMaskBack(*camera, m_mainCameraCullMask);
  Reset();
}

// ---- A shot

void MoveCameraEvent::SetProcess(MoveCameraProcess process) {
  const bool played = std::exchange(_m_process, process) == MoveCameraProcess::P_Playing;
  if (played && process != MoveCameraProcess::P_Playing && m_animator) m_animator->setEnabled(false);
}

void MoveCameraEvent::PlayAni(const std::string& name) {
  m_currentAnimName = name;
  if (!m_animator || !m_animator->controller()) return;
  m_animator->play(name);
  m_animator->update(0);
}

void MoveCameraEvent::MoveCamera(const std::string& name, const Ptr<Object>& parameters) {
  for (const MapKind duel : {MapKind::BATTLEPVP, MapKind::ARENA, MapKind::WHEELWAR, MapKind::GUILD_GBK3v3}) {
    if (CacheLuaVariable::GetMapTypeState(duel)) return;
  }
  if (!InitData() || !m_animator || !shotCamera() || name.empty()) return;
  const auto* shot = dynamic_cast<CameraMoveParams*>(parameters.raw());
  if (!m_animator->hasState(name)) {
    // The rig would hold the camera wherever it rests.
    if (shot && shot->isOptional) return;
    Log::warning(concat("There is no camera shot ", name));
  }
  Camera& camera = *shotCamera();
  camera.setEnabled(true);
  m_cameraTrans = camera.transform();
  // A shot within a shot goes back to where the first one came from.
  if (m_cameraTrans->parent() != Shared().m_cameraRootNode && _m_process != MoveCameraProcess::P_SmoothToMain) {
    m_mainCameraParent = m_cameraTrans->parent();
    if (_m_process == MoveCameraProcess::P_None) m_mainFieldOfView = camera.fieldOfView;
  }
  SetProcess(MoveCameraProcess::P_PreStart);
  object()->setActive(true);
  m_animator->setEnabled(true);
  m_animator->speed = 1;
  PlayAni(name);
  hangExactlyOn(*m_cameraTrans, Shared().m_cameraRootNode);
  if (const Ptr<Animator> own = camera.object()->component<Animator>()) own->play("empty");
  m_hitTrigger = BrelmTools::GetOrAddComponent<PeerlessMoveCameraTrigger>(camera.object());
  m_hitTrigger->setEnabled(false);
  ApplyParameters(parameters);
  CancelLockStepTimer();
  if (LockStep::IsOn()) OnLockStepMoveCamera();
}

void MoveCameraEvent::ApplyParameters(const Ptr<Object>& parameters) {
  const auto* shot = dynamic_cast<CameraMoveParams*>(parameters.raw());
  m_needSmooth = shot ? shot->needSmooth : isTrue(parameters);
  m_resetOnEnd = !shot || shot->resetOnEnd;
  m_endSetMainCamera = shot && shot->setMainPosition;
  m_currentAniLength = shot ? shot->m_animLenth : 0;
  m_useSpecifiedAnimLength = m_currentAniLength > 0;
  if (!shot) return;
  m_needSmoothEnd = shot->needSmoothEnd;
  m_smoothFieldView = shot->smoothFieldView;
  m_smoothSpeed = shot->smoothSpeed;
  m_smoothLerpValue = 0;
  shotCamera()->fieldOfView = m_smoothFieldView ? shot->fieldOfView : m_mainFieldOfView;
  m_hitTrigger->m_targetTrans = m_targetTrans;
  m_hitTrigger->setEnabled(shot->enableTrigger);
}

/// All players get their cameras back in the same frame.
void MoveCameraEvent::OnLockStepMoveCamera() {
  float seconds = (m_animator->isInTransition() ? m_animator->nextState() : m_animator->currentState()).length;
  if (m_needSmooth) seconds = seconds * m_cameraAnimCutRatio + 1;
  const int frames = RoundHalfEven<int>(seconds * LockStepNetMsgLogic::m_serverFPS);
  m_lockStepTimer = TimerSys::Instance()->AddFrameEvtByLeftFrame(weakly(this,
                                                                        [this](int) {
                                                                          m_lockStepTimer = 0;
                                                                          if (m_hitTrigger)
                                                                            m_hitTrigger->setEnabled(false);
                                                                          if (m_resetOnEnd) Reset();
                                                                        }),
                                                                 frames);
}

void MoveCameraEvent::CancelLockStepTimer() {
  if (m_lockStepTimer) TimerSys::Instance()->RemoveFrameEvtByLeftFrame(std::exchange(m_lockStepTimer, 0));
}

void MoveCameraEvent::UpdateShot() {
  using enum MoveCameraProcess;
  if (_m_process == P_PreStart) {
    m_currentAnimStartTime = shotClock();
    if (!m_useSpecifiedAnimLength)
      m_currentAniLength = m_animator->currentState().length * (m_needSmooth ? m_cameraAnimCutRatio : 1);
    return SetProcess(P_Playing);
  }
  if (m_currentAnimName != kRigAtRest && shotClock() - m_currentAnimStartTime > m_currentAniLength)
    SetProcess(m_needSmoothEnd ? P_SmoothToMain : P_None);
  if (_m_process != P_Playing) SetCallBack(nullptr);
  if (_m_process == P_SmoothToMain && !SmoothCameraToMain()) SetProcess(P_None);
  if (_m_process != P_None || LockStep::IsOn()) return;
  AnnounceEnd();
  // Unless the news has begun the next shot.
  if (m_resetOnEnd && _m_process == P_None) Reset();
}

void MoveCameraEvent::AnnounceEnd() {
  if (m_hitTrigger) m_hitTrigger->setEnabled(false);
  EventSys::AddEventNow(EEventType::MoveCameraEnd, box(m_currentAnimName));
}

void MoveCameraEvent::HandleCameraReset(const Ptr<Object>& smoothly) {
  SetCallBack(nullptr);
  if (!smoothly) SetProcess(MoveCameraProcess::P_None);
  if (!isTrue(smoothly)) return Reset();
  // The glide begins where the camera is, not where the rig rests.
  const bool plays = _m_process == MoveCameraProcess::P_Playing || _m_process == MoveCameraProcess::P_PreStart;
  if (plays && m_cameraTrans && m_needSmoothEnd) HangOnSmoothNode();
  PlayAni(kRigAtRest);
  if (plays) SetProcess(MoveCameraProcess::P_SmoothToMain);
}

void MoveCameraEvent::MoveCameraHitWall(bool isBlocked) {
  SetProcess(isBlocked ? MoveCameraProcess::p_HitStay : MoveCameraProcess::P_SmoothToMain);
  if (isBlocked || !m_cameraTrans || !m_targetTrans) return;
  Vector3 side = m_cameraTrans->position() - m_targetTrans->position();
  side.y = 0;
  const float angle = Vector3::angle(m_targetTrans->forward(), side);
  EventSys::AddEventNow(EEventType::SetCameraAngle,
                        box(Vector3::dot(side, m_targetTrans->right()) < 0 ? 360 - angle : angle));
}

// ---- The way back

Ptr<Transform> MoveCameraEvent::GetSmoothParentTrans() {
  const Ptr<Transform>& root = FollowCamera::Shared().m_currentTrans;
  if (!m_mainCameraParent) m_mainCameraParent = root;
  if (!m_smoothTrans && root) m_smoothTrans = root->find(kSmoothNode);
  if (!m_smoothTrans) m_smoothTrans = SceneObject::create(kSmoothNode)->transform();
  if (m_smoothTrans->parent() != m_mainCameraParent) m_smoothTrans->setParent(m_mainCameraParent);
  return m_smoothTrans;
}

void MoveCameraEvent::HangOnSmoothNode() {
  const Ptr<Transform> node = GetSmoothParentTrans();
  if (m_cameraTrans->parent() == node) return;
  m_smoothPos = m_cameraTrans->position();
  takePoseOf(*node, *m_cameraTrans);
  hangExactlyOn(*m_cameraTrans, node);
}

/// Each frame closes a larger share of the gap. Tells whether there is still one.
bool MoveCameraEvent::SmoothCameraToMain() {
  if (!m_needSmoothEnd || !m_cameraTrans) return false;
  HangOnSmoothNode();
  if (!m_mainCameraParent) return false;
  const Transform& home = *m_mainCameraParent;
  float& fieldOfView = shotCamera()->fieldOfView;
  m_smoothLerpValue += Clock::delta() * 0.25f * m_smoothSpeed;
  m_smoothPos = Vector3::lerp(m_smoothPos, home.position(), m_smoothLerpValue);
  m_smoothTrans->setPosition(m_smoothPos);
  m_smoothTrans->setRotation(Rotation::slerp(m_smoothTrans->rotation(), home.rotation(), m_smoothLerpValue));
  if (m_smoothFieldView) fieldOfView = lerp(fieldOfView, m_mainFieldOfView, m_smoothLerpValue);
  if (Vector3::distance(m_smoothPos, home.position()) > 0.1f ||
      Rotation::angle(m_smoothTrans->rotation(), home.rotation()) > 1 ||
      (m_smoothFieldView && std::abs(fieldOfView - m_mainFieldOfView) > 0.1f))
    return true;
  m_needSmooth = false;
  m_smoothLerpValue = 0;
  takePoseOf(*m_cameraTrans, home);
  fieldOfView = m_mainFieldOfView;
  return false;
}

bool MoveCameraEvent::SetHome(const Ptr<Transform>& home) {
  if (!m_cameraTrans) return false;
  m_mainCameraParent = home;
  return _m_process != MoveCameraProcess::P_None || m_isMoveingToPos;
}

void MoveCameraEvent::Reset() {
  CancelLockStepTimer();
  m_needSmooth = m_needSmoothEnd = false;
  Shared()._m_callBack = nullptr;
  if (m_cameraPosFixer) m_cameraPosFixer->setEnabled(false);
  if (m_hitTrigger) m_hitTrigger->setEnabled(false);
  if (m_mainCameraParent && shotCamera()) {
    Camera& camera = *shotCamera();
    if (!std::exchange(m_endSetMainCamera, false)) takePoseOf(*m_mainCameraParent, *camera.transform());
    hangExactlyOn(*camera.transform(), m_mainCameraParent);
    enableOwnAnimator(camera, true);
    camera.fieldOfView = FollowCamera::Shared().m_curFieldOfView = m_mainFieldOfView;
    // What hides a part of the world takes that back itself.
    if (!Shared().m_cullingCamera) giveMaskBack(camera, m_mainCameraCullMask);
    m_cameraTrans = nullptr;
    m_mainCameraParent = FollowCamera::Shared().m_currentTrans;
  }
  // Only now that the camera is off the rig: its last pose was needed.
  PlayAni(kRigAtRest);
}

// ---- The glide into a pose

void MoveCameraEvent::MoveCameraToPosition(const List<Vector3>& pose, float duration) {
  if (!InitData() || !shotCamera() || !m_animator) return;
  if (_m_process != MoveCameraProcess::P_None) {
    SetProcess(MoveCameraProcess::P_None);
    AnnounceEnd();
  }
  if (pose.count() < 2) return;
  m_cameraTrans = shotCamera()->transform();
  const Ptr<Transform> holder = m_cameraTrans->parent();
  if (holder == Shared().m_cameraRootNode || (holder && holder == m_smoothTrans)) {
    m_cameraTrans->setParent(m_mainCameraParent);
  } else {
    m_mainFieldOfView = shotCamera()->fieldOfView;
  }
  object()->setActive(true);
  m_animator->setEnabled(false);
  m_animator->transform()->setLocalPosition(pose[0]);
  m_animator->transform()->setLocalEulerAngles(pose[1]);
  m_mainCameraParent = m_cameraTrans->parent();
  m_cameraTrans->setParent(Shared().m_cameraRootNode);
  enableOwnAnimator(*shotCamera(), false);

  m_cameraPosFixer = BrelmTools::GetOrAddComponent<CameraPositionFixer>(m_cameraTrans->object());
  m_cameraPosFixer->m_needResetToZero = false;
  // So that it looks for the hero again.
  m_cameraPosFixer->setEnabled(false);
  m_cameraPosFixer->setEnabled(true);

  m_moveToPosStartTime = shotClock();
  m_moveToPosNeedTime = duration;
  m_moveToPosStartPos = m_cameraTrans->localPosition();
  m_moveToPosStartRota = m_cameraTrans->localRotation();
  m_isMoveingToPos = true;
}

void MoveCameraEvent::UpdateMoveCameraToPosition() {
  if (!m_isMoveingToPos) return;
  if (_m_process != MoveCameraProcess::P_None || !m_cameraTrans) {
    m_isMoveingToPos = false;
    if (m_cameraPosFixer) m_cameraPosFixer->setEnabled(false);
    return;
  }
  const float share =
      m_moveToPosNeedTime > 0 ? static_cast<float>(shotClock() - m_moveToPosStartTime) / m_moveToPosNeedTime : 1;
  m_cameraTrans->setLocalPosition(Vector3::lerp(m_moveToPosStartPos, Vector3::zero, share));
  m_cameraTrans->setLocalRotation(Rotation::lerp(m_moveToPosStartRota, Rotation::identity, share));
  if (share < 1) return;
  m_isMoveingToPos = false;
  Reset();
}

void MoveCameraEvent::HandleBossComing(const Ptr<Object>& isComing) {
  const Ptr<CameraPositionFixer> fixer =
      shotCamera() ? shotCamera()->object()->component<CameraPositionFixer>() : nullptr;
  if (!fixer || !isTrue(isComing)) return;
  fixer->setEnabled(false);
  fixer->transform()->setLocalPosition(Vector3::zero);
}

// ---- A part of the world

void MoveCameraEvent::HandleCullingCameraStart(const Ptr<Camera>& camera) {
  using L = LayerConstants;
  showOnlyLayers(camera, {L::Ground(), L::SafeArea(), L::Building(), L::Player(), L::TransparentFX(), L::Default()});
}

void MoveCameraEvent::HandleCullingSceneCameraStart(const Ptr<Camera>& camera) {
  using L = LayerConstants;
  showOnlyLayers(camera, {L::Fx(), L::Player(), L::Enemy(), L::HitFloat(), L::SafeArea()});
}

void MoveCameraEvent::HandleCullingCameraEnd(const Ptr<Camera>& camera, int mask) {
  Shared().m_cullingCamera = nullptr;
  if (!camera) return;
  camera->clearMode = Camera::ClearMode::Sky;
  giveMaskBack(*camera, mask);
}

}  // namespace brelm
