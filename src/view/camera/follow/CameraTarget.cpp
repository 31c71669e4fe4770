/*
 * Chooses the actor that the follow camera follows and gives its focus, its forward direction and
 * the locked enemy in the camera's space. A chosen boss or elite goes before the usual actor, and
 * CheckTarget falls back on the hero. Space returns the platform or null for the world, and the
 * points depend on m_isPendant, which UpdatePendant renews.
 */
#include "view/camera/follow/CameraTarget.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorController.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/PvpCalls.h"
#include "schema/enums/PointType.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

// Half the height of a skinned model, so 0.9 for one that is 1.8 high, and 1 when there is no such
// model. The skin's local rotation is reset first, as a tilted skin would have other bounds.
float halfHeightOf(const SceneActor& actor) {
  const Ptr<ActorTransformCacher> model =
      actor.viewComponent ? actor.viewComponent->m_mainModelComponent->m_transCacher : nullptr;
  const Ptr<Renderer> skin = model ? model->CachedMeshRenderer() : nullptr;
  if (!skin || !dynamic_cast<SkinnedRenderer*>(skin.raw())) return 1;
  skin->transform()->setLocalRotation(Rotation::identity);
  return skin->bounds().extents.y;
}

}  // namespace

// The three functions hold `this`, so the object has to stay where it was built. A forward goes
// through toLocalDirection, a point through toLocalPoint, since only a point depends on where the
// platform is. With no locked enemy the position is zero, which is also a possible place: test for
// the enemy first.
CameraTarget::CameraTarget()
    : _focusPoint([this] { return FindFocusPoint(); }),
      _m_targetForward([this] {
        if (!actor()) return Vector3::forward;
        const Ptr<Transform> space = Space();
        return space ? space->toLocalDirection(actor()->GetViewForward()) : actor()->GetViewForward();
      }),
      _m_lockTargetPosition([this] {
        if (!m_lockTarget) return Vector3::zero;
        const Ptr<Transform> space = Space();
        return space ? space->toLocalPoint(m_lockTarget->GetPosition()) : m_lockTarget->GetPosition();
      }) {}

CameraTarget::~CameraTarget() = default;

SceneActor* CameraTarget::actor() const {
  // A chosen actor without a view gives null; there is no falling back on _target here.
  SceneActor* followed = m_recordCameraTarget ? m_recordCameraTarget : _target;
  return followed && followed->viewComponent ? followed : nullptr;
}

void CameraTarget::Follow(SceneActor* followed) {
  // Leaves m_recordCameraTarget alone, so a chosen boss or elite stays in front of the new actor.
  sceneActor = _target = FollowCamera::Shared().m_followActor = followed;
  m_targetHeightOffset = followed ? halfHeightOf(*followed) : 1;
}

bool CameraTarget::CheckTarget() {
  if (m_isFixPos) return false;
  // Drops the chosen actor too, which would otherwise hide the hero set below.
  if (!actor()) _target = m_recordCameraTarget = nullptr;
  if (actor() && sceneActor && sceneActor->StateType != 0) return true;
  if (SceneActor* hero = GameActorMgr::Instance()->GetHero()) Follow(hero);
  // The hero may have no view yet, so the answer is tested anew.
  return actor();
}

bool CameraTarget::IsInState(int stateType) const { return actor() && actor()->StateType == stateType; }
bool CameraTarget::IsRiding() const { return actor() && actor()->viewComponent->m_isOnMount(); }

Ptr<Transform> CameraTarget::Space() const {
  return m_isPendant && actor() ? actor()->viewComponent->parent() : nullptr;
}

Vector3 CameraTarget::ToWorld(const Vector3& point) const {
  const Ptr<Transform> space = Space();
  return space ? space->toWorldPoint(point) : point;
}

// The old value moves to m_lastIsPendant. Stepping on a platform gives false and true, the next
// call true and true, so the change shows only between two calls.
void CameraTarget::UpdatePendant() { m_lastIsPendant = std::exchange(m_isPendant, actor() && actor()->m_isPendant); }

Vector3 CameraTarget::FindFocusPoint() const {
  const SceneActor* followed = actor();
  if (!followed) return Vector3::zero;
  Vector3 point = followed->GetPosition();
  if (IsRiding()) {
    if (followed->mountComponent) point.y += followed->mountComponent->height().scalar();
    return point + Vector3::up * m_rideFocusOffset;
  }
  if (const Ptr<Transform> space = Space()) point = space->toLocalPoint(point);
  // Added after the conversion, so on a platform the height counts along its own y axis.
  if (followed->m_ActorController) point.y += followed->m_ActorController->height().scalar();
  return point;
}

Vector3 CameraTarget::FocusPoint() const {
  return m_isFixPos && framings.m_fixCamera ? framings.m_fixCamera->m_targetPos : _focusPoint.ReturnValue();
}

Vector3 CameraTarget::Forward() const {
  return m_isFixPos && framings.m_fixCamera ? framings.m_fixCamera->m_forward : _m_targetForward.ReturnValue();
}

void CameraTarget::CheckLockTarget() {
  // Cleared first, so that an arena, no lock or an enemy without a moveComponent all leave none.
  m_lockTarget = nullptr;
  if (CacheLuaVariable::GetMapTypeState(MapKind::ARENA)) return;
  const Ptr<SceneActor> locked = CSCallLua::BattleFieldSys_GetLockTarget();
  if (locked && locked->moveComponent) m_lockTarget = locked.raw();
}

bool CameraTarget::HasFreeLockTarget() const { return m_lockTarget && !m_lockTarget->IsCatchedByHero(); }

// Searches from the start at each call and skips the serial IDs already shown. With boss 7 and
// elite 9 in sight, three calls give 7, 9 and false; the set is then empty and the round begins
// again with 7.
bool CameraTarget::ChooseNextOfNote() {
  for (const EnumActorViewType kind : {EnumActorViewType::Boss, EnumActorViewType::Elite}) {
    for (BaseSceneActor* one : GameActorMgr::Instance()->GetSceneActorsByViewType(kind)) {
      auto* candidate = dynamic_cast<SceneActor*>(one);
      if (!candidate || !candidate->IsInSight() || m_cameraControlTargetSet.contains(candidate->m_SerialID)) continue;
      // Only bosses are passed over for this point type, not elites.
      if (kind == EnumActorViewType::Boss && candidate->pointType() == PointType::PT_BossCome) continue;
      m_cameraControlTargetSet.add(candidate->m_SerialID);
      m_recordCameraTarget = candidate;
      return true;
    }
  }
  ForgetChosen();
  return false;
}

void CameraTarget::ForgetChosen() {
  m_recordCameraTarget = nullptr;
  m_cameraControlTargetSet.clear();
}

}  // namespace brelm
