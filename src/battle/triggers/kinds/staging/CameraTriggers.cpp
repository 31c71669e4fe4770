#include "battle/triggers/kinds/staging/CameraTriggers.h"
#include "actors/equipment/Vehicles.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/motion/AnimationMoveExportTool.h"
#include "core/settings/ConstantsData.h"
#include "core/states/GameState.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/CityCalls.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/InstanceObject.h"
#include "ui/BrelmUITools.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/camera/shots/MoveCameraEvent.h"

namespace brelm {

namespace {

constexpr int kLookHeightConstant = 2000024, kLookDistanceConstant = 2000025;
constexpr VInt MAX_UPDATE_TIME = 5;
/// Of the way that is left, so much is gone in a second.
constexpr float kGlideRate = 5;
constexpr int kAnnounceStart = 1, kAnnounceEnd = 2;

/// What carries the main camera, while that follows somebody.
Ptr<Transform> FindCamera() {
  const Ptr<SceneObject> carrier = FollowCamera::Shared().m_isFollowActor ? SceneObject::find("MainCameraGB") : nullptr;
  return carrier ? carrier->transform() : nullptr;
}

Vector3 flattened(const Vector3& vector) { return {vector.x, 0, vector.z}; }

VehicleNuPao* drivenCrossbow(const SceneActor& hero) {
  const auto& drive = hero.driveComponent;
  return drive && drive->m_isDriving ? dynamic_cast<VehicleNuPao*>(drive->m_vehicle.get()) : nullptr;
}

/// That of the level, or the one that a talk has paused.
ELevelStateType stateBesidesTalks() {
  return Fight::Level() == ELevelStateType::Level_Pause ? GameState::GetLastLevelStateType() : Fight::Level();
}

VInt lengthOfShot(const std::string& name) {
  struct Lengths {
    AnimationMoveExportTool::Lengths ms_animationLengthDic =
        AnimationMoveExportTool::LoadYunJingAnimationLengthData(AnimationMoveExportTool::LENGTH_FILE);
  };
  constexpr VInt kUnknownLength = 4;
  return processState<Lengths>().ms_animationLengthDic.valueOr(name, kUnknownLength);
}

}  // namespace

// ---- Gliding

bool DungeonMoveMainCameraTrigger::Execute() {
  // All clients of a shared battle stop it and give the way the same time, whatever their cameras do.
  if (Fight::IsLockStep()) SetStrParamState(), HoldHeroes();
  m_glides = Begin();
  // Other triggers wait for the end.
  return Fight::IsLockStep() ? Number(0) == kLookAt || Number(0) == kReturn : m_glides;
}

bool DungeonMoveMainCameraTrigger::Begin() {
  m_config->m_limitExcuteTime = 1;
  m_updateTime = VInt::zero;
  if (!Camera::main()) return false;
  CSCallLua::NpcTalkSys_Reset();
  const Ptr<Transform> carrier = FindCamera();
  if (!carrier) return false;
  Shared().m_mainCameraGBTrans = carrier;
  const BaseSceneTrigger* owner = Shared().trigger;
  const bool isForeign = owner && owner->m_resSceneTrigger()->ID != m_config->ID;
  if (isForeign) {
    Log::error(concat("DungeonMoveMainCameraTrigger::Execute() 同时触发了多个副本运镜 oldTriggerID:",
                      owner->m_resSceneTrigger()->ID, " newTriggerID:", m_config->ID));
  }
  if (!Fight::IsLockStep()) SetStrParamState();

  if (Number(0) == kLookAt || Number(0) == kReturn) {
    const bool glides = Number(0) == kLookAt ? LookAtTarget() : Return();
    // The steps of one sequence share their id: the later takes over.
    if (glides && owner && !isForeign) Shared().trigger = this;
    return glides;
  }
  if ((Number(0) != kTurn || TurnToTarget()) && Flag(1)) {
    EventSys::AddEventNow(EEventType::EnableControllerInput, box(false), box(0));
    Staging::HidePlayUI(true);
    if (!Fight::IsLockStep()) HoldHeroes();
  }
  return false;
}

void DungeonMoveMainCameraTrigger::HoldHeroes() const {
  if (Number(0) != kReturn && !Flag(1)) return;
  for (SceneActor* hero : Staging::Heroes()) {
    if (Number(0) == kLookAt) hero->ClearAttack(false, false, -1, true, true);
    ActorBehaviorTools::SetIdleState(hero);
  }
}

void DungeonMoveMainCameraTrigger::SetStrParamState() const {
  constexpr int kHold = 1, kResume = 2;
  auto fields = splitText(Text(2), ",");
  fields.resize(3);
  if (Fight::Parse<int>(fields[0]) == kHold) {
    // Another shot may hold it already.
    if (const ELevelStateType state = stateBesidesTalks(); state != ELevelStateType::Level_Wait)
      Shared().m_lastState = state;
    Fight::SetLevel(ELevelStateType::Level_Wait);
    for (const int id : Fight::ParseList(replaceText(fields[2], "_", ","))) {
      for (SceneActor* monster : Fight::Monsters(id)) {
        monster->HandleCanBehavior(true);
        Shared().m_canBechaiorActors.add(monster);
      }
    }
  } else if (Fight::Parse<int>(fields[0]) == kResume) {
    Owner().After(Fight::Parse<float>(fields[1]).value_or(0), [] {
      // It may have been won meanwhile.
      if (stateBesidesTalks() == ELevelStateType::Level_Wait) Fight::SetLevel(Shared().m_lastState);
      for (SceneActor* monster : std::exchange(Shared().m_canBechaiorActors, {})) {
        if (monster) monster->HandleCanBehavior(false);
      }
    });
  }
}

Ptr<Transform> DungeonMoveMainCameraTrigger::GetTargetTrans() const {
  const Ptr<SceneObject> tagged = SceneObject::findByTag(Text(1));
  if (!tagged) {
    Log::error(concat("DungeonMoveMainCameraTrigger ", m_config->ID, " \"", m_config->name,
                      "\" finds nothing with the tag ", Text(1)));
    return nullptr;
  }
  if (Text(0).empty() || Text(0) == tagged->name()) return tagged->transform();
  const Ptr<Transform> child = BrelmUITools::GetTrans(tagged->transform(), Text(0));
  const Ptr<Transform> root = child ? BrelmUITools::GetTrans(child, "Root_node") : nullptr;
  return root ? root : child;
}

bool DungeonMoveMainCameraTrigger::LookAtTarget() {
  State& shared = Shared();
  const Ptr<Transform> target = GetTargetTrans(), carrier = shared.m_mainCameraGBTrans;
  SceneActor* hero = Staging::Viewer();
  if (!target || !hero) return false;
  Vector3 viewer = hero->GetViewPosition();
  if (const VehicleNuPao* crossbow = drivenCrossbow(*hero); crossbow && crossbow->m_cameraNodeTrans) {
    carrier->setPosition(viewer = crossbow->m_cameraNodeTrans->position());
    carrier->setRotation(crossbow->m_cameraNodeTrans->rotation());
    if (crossbow->m_FireCamera) shared.m_fireCameraFiedView = crossbow->m_FireCamera->fieldOfView;
  }
  Vector3 look = flattened(target->right());
  if (!Flag(2) && Vector3::dot(look, viewer - target->position()) > 0) look = -look;
  m_targetPos = target->position() - look.normalized() * ConstantsData::GetThousandths(kLookDistanceConstant) +
                Vector3::up * ConstantsData::GetThousandths(kLookHeightConstant);
  m_quaternion = Rotation::look(Flag(2) ? target->right() : look);
  Start(look);
  shared.m_lastPos = carrier->position();
  shared.m_lastQua = carrier->rotation();
  shared.m_lastFieldView = Camera::main()->fieldOfView;

  if (Flag(1)) {
    Staging::EnableInput(false);
    EventSys::AddOnlyEventPerFrame(EEventType::CameraReset);
    if (!Fight::IsLockStep()) HoldHeroes();
  }
  return true;
}

bool DungeonMoveMainCameraTrigger::TurnToTarget() const {
  const Ptr<Transform> target = GetTargetTrans();
  const SceneActor* hero = Staging::Viewer();
  if (!target || !hero) return false;
  const Vector3 fromTarget = flattened(Shared().m_mainCameraGBTrans->position() - target->position());
  const float angle = Vector3::angle(hero->GetViewForward(), fromTarget);
  EventSys::AddEventNow(EEventType::SetCameraAngle,
                        box(Vector3::dot(fromTarget, hero->GetViewRight()) < 0 ? 360 - angle : angle));
  Staging::HidePlayUI(true);
  return true;
}

bool DungeonMoveMainCameraTrigger::Return() {
  if (Shared().m_lastPos == Vector3::zero) return false;
  m_targetPos = Shared().m_lastPos;
  m_quaternion = Shared().m_lastQua;
  Start(Vector3::zero);
  Staging::EnableInput(false);
  if (!Fight::IsLockStep()) HoldHeroes();
  return true;
}

void DungeonMoveMainCameraTrigger::Start(const Vector3& look) const {
  if (Number(3) == kAnnounceStart) EventSys::AddEventNow(EEventType::DungeonMoveCamera, box(true));
  // First of all: a talk that has just ended gives the camera back only now.
  EventSys::AddEventNow(EEventType::EnableFollowCamera, box(false));
  if (Number(4) > 0) {
    Shared().m_mainCameraGBTrans->setPosition(Shared().m_returnEndPos = m_targetPos - look * (Number(4) * 0.001f));
    Shared().m_mainCameraGBTrans->setRotation(m_quaternion);
  }
  Staging::HidePlayUI(true);
}

void DungeonMoveMainCameraTrigger::Update(VInt deltaTime) {
  constexpr VInt kSharedTime = 2;
  State& shared = Shared();
  m_updateTime += deltaTime;
  bool isThere = true;
  if (m_glides && shared.m_mainCameraGBTrans && (!shared.trigger || shared.trigger == this)) {
    shared.trigger = this;
    isThere = Glide();
  }
  if (Fight::IsLockStep() ? m_updateTime < kSharedTime : !isThere && m_updateTime < MAX_UPDATE_TIME) return;
  OnEndUpdate();
  EndExecute();
}

bool DungeonMoveMainCameraTrigger::Glide() const {
  constexpr float kNearSquared = 0.01f, kNearDegrees = 0.1f, kNearFieldOfView = 0.01f;
  State& shared = Shared();
  Transform& carrier = *shared.m_mainCameraGBTrans;
  const bool isBack = Number(0) == kReturn;
  const float share =
      std::min(kGlideRate * (Fight::IsLockStep() ? LockStep::FRAME_TIME.scalar() : Clock::delta()), 1.f);

  if (const Ptr<Camera> camera = Camera::main(); camera && isBack && shared.m_fireCameraFiedView) {
    const float left = (*shared.m_fireCameraFiedView - camera->fieldOfView) * (1 - share);
    camera->fieldOfView = *shared.m_fireCameraFiedView - (std::abs(left) < kNearFieldOfView ? 0 : left);
  }
  const Vector3 way =
      (isBack && shared.m_returnEndPos != Vector3::zero ? shared.m_returnEndPos : m_targetPos) - carrier.position();
  const bool isThere = way.lengthSquared() <= kNearSquared,
             isTurned = Rotation::angle(carrier.rotation(), m_quaternion) <= kNearDegrees;
  carrier.setPosition(isThere ? m_targetPos : carrier.position() + way * share);
  carrier.setRotation(isTurned ? m_quaternion : Rotation::lerp(carrier.rotation(), m_quaternion, share));
  if (isThere && isBack) shared.m_returnEndPos = Vector3::zero;
  return isThere && isTurned;
}

void DungeonMoveMainCameraTrigger::OnEndUpdate() {
  State& shared = Shared();
  const bool wasOwner = shared.trigger == this;
  if (wasOwner) shared.trigger = nullptr;
  if (Number(3) == kAnnounceEnd) EventSys::AddEventNow(EEventType::DungeonMoveCamera, box(false));
  if (Number(0) == kReturn) {
    if (!SceneActorShowCtrlSys::Instance()->GetIsBossComingState()) Staging::HidePlayUI(false);
    EventSys::AddEventNow(EEventType::EnableFollowCamera, box(true));
    Staging::EnableInput(true);
    if (wasOwner) {
      if (Camera::main() && shared.m_lastFieldView > 0) Camera::main()->fieldOfView = shared.m_lastFieldView;
      shared.m_lastFieldView = 0;
      shared.m_fireCameraFiedView.reset();
    }
  }
  EventSys::AddEventNow(EEventType::DungeonMoveMainCameraEnd, box(Number(0)), box(m_config->ID));
}

// ---- Shots

Ptr<Object> CameraPlayAnimTrigger::MoveParams() const {
  return make<MoveCameraEvent::CameraMoveParams>(false, Number(0) == 0, false, false);
}

bool CameraPlayAnimTrigger::Execute() {
  constexpr int kFollowCamera = 10;
  m_isWaitCombineSkill = Staging::IsAnyPlayerInCombineSkill();
  const std::string& shot = Text(0);
  if (m_isWaitCombineSkill || shot.empty()) return true;
  const bool isOnRig = Number(0) == 0 || Number(0) == 1 || (Number(0) == kFollowCamera && Flag(1));
  if (isOnRig && Fight::IsLockStep()) {
    const int frames = (lengthOfShot(shot) * VInt(LockStepNetMsgLogic::m_serverFPS)).scalari();
    Owner().AfterFrames(frames, [shot] { EventSys::AddEventNow(EEventType::MoveCameraEnd, box(shot)); });
  }
  if (!FindCamera()) return false;
  if (isOnRig) {
    EventSys::AddEventNow(EEventType::MoveCamera, box(shot), MoveParams());
  } else if (Number(0) == kFollowCamera) {
    EventSys::AddEventNow(EEventType::SkillCameraAnim, box(shot));
  }
  return true;
}

void CameraPlayAnimTrigger::Update(VInt) {
  if (m_isWaitCombineSkill) Execute();
}

void CameraPlayAnimTrigger::SkipTrigger() {
  EventSys::AddEventNow(EEventType::MoveCamera_ToEnd, box(Text(0)), MoveParams());
  EndExecute();
}

bool CameraFxTrigger::Execute() {
  const Ptr<Camera> camera = FollowCamera::Shared().m_Camera;
  if (!camera || Text(0).empty()) return false;
  Staging::Load(*this, ResourcePathConst::SKILL_ITEM_PATH + Text(0),
                [camera, life = Fight::Milliseconds(Number(0))](const Ptr<InstanceObject>& effect) {
                  BrelmTools::GetOrAddComponent<ActorEffectController>(effect->m_GameObject)
                      ->Init({.instance = effect, .destroyTime = life});
                  if (camera) Staging::Attach(effect->m_GameObject, camera->transform());
                });
  return false;
}

bool CameraSetParentTrigger::Execute() {
  const Ptr<SceneObject> tagged = Text(0).empty() ? nullptr : SceneObject::findByTag(Text(0));
  if (!tagged) {
    Staging::HangCameraRigUnder(Staging::Viewer());
  } else if (const Ptr<Transform> parent = Staging::Part(tagged, Text(1))) {
    MoveCameraEvent::SetMoveCameraParent(parent);
  }
  return false;
}

}  // namespace brelm
