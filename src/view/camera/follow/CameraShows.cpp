/*
 * Lends the main camera to a talk, a building or a side map, brings it back to its root, and plays
 * animations on it. Talks and buildings hand it over through HangCameraOn, which leaves the move
 * to a running shot if that accepts the new home. A talk starts with BeginTalk, goes on in
 * CameraPosDelay and closes with EndTalk. A building's carrier is moved by two tweens, and the end
 * of its turn leads to the next step. The flag m_isTalking and the pointer m_buildCameraRootTrans
 * tell what is going on, and ShowOthersAgain clears both for End and EndWithScene.
 */
#include "view/camera/follow/CameraShows.h"

#include "actors/GameActorMgr.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/animation/AnimationContext.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/base/Log.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/tweens/TweenPosition.h"
#include "engine/ui/tweens/TweenRotation.h"
#include "lua/calls/CityCalls.h"
#include "schema/tables/buildings.h"
#include "schema/tables/shared_records.h"
#include "tables/TableLoader.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/hud/HeadObjectSys.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/camera/maps/SixStateCamera.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/lighting/WaterTrigger.h"
#include "view/water/WaterRenderer.h"

namespace brelm {

namespace {

constexpr char kCameraAtRest[] = "empty", kBuildingRises[] = "guanzhibianhua";
constexpr int kPlaysBuildingAnimation = 2009007;
// The glide speed is multiplied by deltaTime: a frame of 0.05 moves the root by 0.8.
constexpr float kTalkGlideSpeed = 16, kBuildingTweenTime = 0.5f;

void showHeadNames(bool show) {
  if (const Ptr<Transform> names = HeadObjectSys::Instance()->m_nameRoot()) names->object()->setActive(show);
}

Vector3 buildingVector(const Ptr<ResVector3>& vector) {
  return vector ? Vector3(vector->x, vector->y, vector->z) : Vector3::zero;
}

// An object found by name is returned as it is; only one made here is handed to SceneSet::keep.
Ptr<SceneObject> findOrCreate(const std::string& name, bool outlivesScenes) {
  if (const Ptr<SceneObject> found = SceneObject::find(name)) return found;
  const Ptr<SceneObject> made = SceneObject::create(name);
  if (outlivesScenes) SceneSet::keep(made);
  return made;
}

}  // namespace

CameraShows::CameraShows(const Ptr<Transform>& root, const Ptr<Transform>& cameraTrans)
    : m_root(root), m_cameraTrans(cameraTrans), m_animationText(make<AnimationContext>()) {
  // Without a camera or an animator the context gets none, and UpdateAnimation then skips its
  // update.
  const Ptr<Animator> animator = cameraTrans ? cameraTrans->object()->component<Animator>() : nullptr;
  if (!animator) return;
  m_animationText->SetAnimator(animator, nullptr, false, false, cameraTrans->object()->name());
  // So that the animator starts over.
  cameraTrans->object()->setActive(false);
  cameraTrans->object()->setActive(true);
}

CameraShows::~CameraShows() = default;

// Both marks are cleared as they are tested, so a second call shows nothing twice, and a later
// EndTalk finds no talk to end.
void CameraShows::ShowOthersAgain() {
  FollowCamera::Shared().m_isNpcShow = false;
  if (std::exchange(m_isTalking, false)) IsHideOtherNode(false);
  if (std::exchange(m_buildCameraRootTrans, nullptr)) showHeadNames(true);
}

void CameraShows::End() {
  ShowOthersAgain();
  if (!IsCameraHome()) HangCameraOn(m_root);
}

void CameraShows::EndWithScene() {
  ShowOthersAgain();
  // What it was lent to may outlive scenes.
  if (!IsCameraHome()) destroy(m_cameraTrans->object());
}

// A missing camera counts as home, so End and EndWithScene need no null check of their own.
bool CameraShows::IsCameraHome() const { return !m_cameraTrans || m_cameraTrans->isChildOf(m_root); }

void CameraShows::HangCameraOn(const Ptr<Transform>& parent) const {
  if (!m_cameraTrans) return;
  // A shot that has the camera brings it there at its end.
  if (const auto& shots = MoveCameraEvent::GetCurrentMoveCameraEvent(); shots && shots->SetHome(parent)) return;
  // The local place is cleared after the change of parent, so the camera takes over the exact pose
  // of the new parent. Whoever wants no jump must first put the parent where the camera is.
  m_cameraTrans->setParent(parent);
  m_cameraTrans->setLocalPosition(Vector3::zero);
  m_cameraTrans->setLocalRotation(Rotation::identity);
}

// ---- Talks

void CameraShows::BeginTalk(const Talk& talk) {
  // A talk that passes to another NPC keeps the root's pose saved by the first one, since the root
  // may have glided away by now. The old partner must be left while m_talk still names him, hence
  // before the new talk is stored.
  if (std::exchange(m_isTalking, true)) {
    LeavePartner();
  } else {
    m_CameraPos = m_root->localPosition();
    m_CameraAng = m_root->localEulerAngles();
  }
  m_talk = talk;
  FollowCamera::Shared().m_isNpcShow = true;
  IsHideOtherNode(true);
}

void CameraShows::LeavePartner() {
  IsHideOtherNode(false);
  // A story talk moves the root and not the camera under it, so there is nothing to hang back and
  // no head tip to restore.
  if (m_talk.m_isStoryTask) return;
  HangCameraOn(m_root);
  if (m_talk.m_actor) HeadObjectSys::Instance()->SetHeadTipsState(m_talk.m_actor, true);
}

// Must be called with the same m_talk for hiding and showing, because the partner is taken from
// there.
void CameraShows::IsHideOtherNode(bool hide) {
  SceneActor* partner = m_talk.m_actor;
  if (auto* npc = dynamic_cast<NPCActor*>(partner)) npc->SetNpcTalkintStatus(hide);
  if (const Ptr<SceneObject> npcs = GameActorMgr::Instance()->GetActorParentRootByType(ActorType::NPC))
    npcs->setActive(!hide);
  if (const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera) {
    const uint32_t layers =
        1u << LayerConstants::Player() | 1u << LayerConstants::SafeArea() | 1u << LayerConstants::Weapon();
    // Hiding clears the bits of the three layers and showing sets them; the other bits of the mask
    // stay as they are.
    camera->cullingMask = hide ? camera->cullingMask & ~layers : camera->cullingMask | layers;
  }
  showHeadNames(!hide);
}

// Does nothing once m_destinationTrans is null, which is how each branch marks the arrival. A
// story talk glides over several frames, any other talk takes the camera to the point in a single
// call.
void CameraShows::CameraPosDelay(float deltaTime) {
  const Ptr<Transform> point = m_talk.m_destinationTrans;
  if (!point) return;
  if (m_talk.m_isStoryTask) {
    const float distance = Vector3::distance(m_root->position(), point->position()), step = kTalkGlideSpeed * deltaTime;
    // The share of the remaining way that this frame covers: a step of 0.8 with 4 to go gives 0.2,
    // a step of 0.8 with 0.5 to go gives 1. At distance 0 the test fails too, so nothing is
    // divided by zero.
    const float share = step < distance ? step / distance : 1;
    m_root->setPosition(Vector3::lerp(m_root->position(), point->position(), share));
    // The angles use the same share as the position, so both arrive in the same frame.
    m_root->setEulerAngles(Vector3::lerp(m_root->eulerAngles(), point->eulerAngles(), share));
    if (share < 1) return;
    m_talk.m_destinationTrans = nullptr;
    return BrelmWindowMgr::Instance()->SetWindowStatus("NPCShowUIWindow", true, 0, box(m_talk.m_curNpcId), nullptr,
                                                       false);
  }
  HangCameraOn(point);
  SceneActor* npc = m_talk.m_actor;
  if (npc) HeadObjectSys::Instance()->SetHeadTipsState(npc, false);
  // Cleared before the scripts are called: a talk begun from there stores its own destination,
  // which a later clearing would wipe out.
  m_talk.m_destinationTrans = nullptr;
  CSCallLua::NavNpcSuccess(m_talk.m_curNpcId, m_talk.m_nTaskID, m_talk.m_NpcTalkType);
  EventSys::AddEvent(EEventType::SwitchCameraEventTarget, npc, box(true));
}

void CameraShows::EndTalk() {
  if (!std::exchange(m_isTalking, false)) return;
  // Needs the old m_talk, so the talk is emptied only further down. The root's pose is restored
  // for story talks too, as it is the root that they move.
  LeavePartner();
  m_root->setLocalPosition(m_CameraPos);
  m_root->setLocalEulerAngles(m_CameraAng);
  m_talk = {};
  EventSys::AddEventNow(EEventType::SwitchCameraEventTarget, GameActorMgr::Instance()->GetHero(), box(false));
}

// ---- Buildings

void CameraShows::OnShowBuildingUpCamera(bool isStart, const Ptr<Object>& buildingType, const Ptr<Object>& passedOn) {
  int type = 0;
  // A missing camera, a missing type or one that is no number is passed over silently; a number
  // without a table entry is logged.
  if (!m_cameraTrans || !buildingType || !parseNumber(toText(buildingType), type)) return;
  const Ptr<SceneObject> carrier = findOrCreate(concat("MainCityBuildCameraRoot_", type), true);
  const auto building = TableLoader::Instance()->GetEntry<ResBuildingList>(type);
  if (!building) return Log::error(concat("FollowCamera::OnShowBuildingUp not find building data with id =", type));

  const auto move = BrelmTools::GetOrAddComponent<TweenPosition>(carrier);
  const auto turn = BrelmTools::GetOrAddComponent<TweenRotation>(carrier);
  if (isStart) {
    // The carrier takes the camera's world pose before the camera is hung on it, so that clearing
    // the local pose causes no jump. The same pose stays in `from` as the goal of the way back.
    carrier->transform()->setPosition(move->from = m_cameraTrans->position());
    carrier->transform()->setEulerAngles(turn->from = m_cameraTrans->eulerAngles());
    move->to = buildingVector(building->upPos);
    turn->to = buildingVector(building->upRot);
    move->duration = turn->duration = kBuildingTweenTime;
    turn->takesShortestTurn = true;
    m_buildCameraRootTrans = carrier->transform();
    HangCameraOn(m_buildCameraRootTrans);
    showHeadNames(false);
    // Both tweens have the same duration, so the end of the turn stands for the end of the move as
    // well. If the constant is not above 0, neither the animation nor the event after it follows.
    turn->onFinished->set(weakly(this, [this, type, passedOn] {
      if (ConstantsData::GetValue(kPlaysBuildingAnimation) <= 0) return;
      PlayOnce(kBuildingRises, 0,
               [=] { EventSys::AddEventNow(EEventType::UI_Msg_BuildingUpCameraEnd, box(type), passedOn); });
    }));
  } else {
    // Takes the place of the callback set at the start; `from` and `to` are kept, so the tweens
    // run the same way backwards.
    turn->onFinished->set(weakly(this, &CameraShows::OnBackFromBuilding));
  }
  for (Tween* tween : std::initializer_list<Tween*>{move.raw(), turn.raw()}) {
    // The start plays from factor 0 forwards, the return from factor 1 backwards.
    tween->setFactor(isStart ? 0 : 1);
    tween->play(isStart);
  }
  if (const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera) camera->setEnabled(true);
}

void CameraShows::OnBackFromBuilding() {
  // From here on UpdateBuildingCamera answers false and no longer moves the root.
  m_buildCameraRootTrans = nullptr;
  HangCameraOn(m_root);
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(true));
  showHeadNames(true);
  BrelmWindowMgr::Instance()->RecoveryHideWindow();
  EventSys::AddEvent(EEventType::UI_Msg_BuildingUpCameraDone);
}

bool CameraShows::UpdateBuildingCamera(float deltaTime) {
  const Ptr<Transform> carrier = m_buildCameraRootTrans;
  if (!carrier) return false;
  UpdateAnimation(deltaTime);
  // The root follows the carrier in position only; its rotation is left alone.
  m_root->setPosition(carrier->position());
  return true;
}

// ---- Animations

void CameraShows::PlayOnce(const std::string& state, float progress, const Delegate<void()>& then) {
  m_animationText->PlayAnimator(state, 1, {.process = progress, .callback = weakly(this, [this, then] {
                                                                  // The rest state comes before `then`, so that an
                                                                  // animation started by `then` is not replaced by it.
                                                                  m_animationText->PlayAnimator(kCameraAtRest);
                                                                  then();
                                                                })});
}

void CameraShows::HandleSkillCameraAnim(const std::string& name, float progress) {
  // Holds its own copy of the name, because the announcement may come long after this call has
  // returned.
  const auto announce = [name] { EventSys::AddEventNow(EEventType::SkillCameraAnimDone, box(name)); };
  if (!name.empty()) return PlayOnce(name, progress, announce);
  // An empty name stops the current animation: the camera goes to rest and the end is announced at
  // once.
  m_animationText->PlayAnimator(kCameraAtRest);
  announce();
}

void CameraShows::UpdateAnimation(float deltaTime) {
  if (m_animationText->TAnimator()) m_animationText->Update(deltaTime);
}

void CameraShows::OnEnterSLGMap(bool enters, const std::string& enterType) {
  if (!m_cameraTrans) return;
  const auto mapCamera = BrelmTools::GetOrAddComponent<SixStateCamera>(findOrCreate("SLGMapRoot", false));
  if (enters) {
    mapCamera->OnEnter(m_cameraTrans, enterType);
  } else {
    mapCamera->OnExit();
    const float fieldOfView = FollowCamera::Shared().m_curFieldOfView = FollowCamera::MainCameraFieldView();
    // A running shot is told the new field of view as well, since it has its own for the way home.
    if (const auto& shots = MoveCameraEvent::GetCurrentMoveCameraEvent()) shots->SetHomeFieldOfView(fieldOfView);
  }
  // The parent is read after OnEnter, so whatever the camera hangs on by then becomes its home for
  // the stay.
  HangCameraOn(enters ? m_cameraTrans->parent() : m_root);
}

// ---- Water

void CameraShows::InitWaterPlane() {
  // The field is set in the last line only, so a call that stops halfway leaves it null and the
  // next call tries again.
  if (water_renderer) return;
  const Ptr<SceneObject> plane = SceneObject::findByTag(WaterRenderer::PlaneTag);
  const Ptr<WaterRenderer> water = plane ? plane->component<WaterRenderer>() : nullptr;
  if (!water || !water->handleByTrigger) return;
  water->setEnabled(false);
  water->SetRootActive(false);

  // Drops what an earlier, incomplete attempt has collected.
  triggerBoxColliders.clear();
  for (const char* name : {"triggerbox1", "triggerbox2", "triggerbox3"}) {
    const Ptr<Transform> area = plane->transform()->find(name);
    if (!area) return;
    // The area may lack a collider; the null is stored, and both loops over the list test for it.
    triggerBoxColliders.add(area->object()->component<Collider>());
  }
  for (const Ptr<Collider>& area : triggerBoxColliders) {
    if (area) BrelmTools::GetOrAddComponent<WaterTrigger>(area->object())->Init(water);
  }
  Log::plain("FollowCamera: the water plane is set up");
  water_renderer = water;
}

void CameraShows::UpdateWaterPlane() const {
  // Once the renderer is enabled there is nothing to do here. Otherwise the first area that holds
  // the camera is enough to show the water's root.
  if (!water_renderer || water_renderer->enabled() || !m_cameraTrans) return;
  for (const Ptr<Collider>& area : triggerBoxColliders) {
    if (area && area->bounds().contains(m_cameraTrans->position())) return water_renderer->SetRootActive(true);
  }
}

}  // namespace brelm
