/*
 * Offers a jump button and a hint effect while an actor is in the trigger box. A contact sets
 * m_enter and shows the hint; Update then goes by the hero's distance, both for the button and to
 * end the stay if no exit contact came. Exit contact, distance, dungeon end and Drop all run
 * through HandleTriggerExit, which does nothing unless the point was entered. The points share the
 * id of the offered button, so that each withdraws only its own offer.
 */
#include "map/props/climbing/SceneJumpPoint.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/ActorStateType.h"
#include "core/events/EventSys.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapPoint.h"
#include "map/props/HintEffect.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

void SceneJumpPoint::Observe() {
  EventSys::AddHandler(EEventType::Dungeon_End, bind(this, &SceneJumpPoint::OnDungeonEnd));
  EventSys::AddHandler(EEventType::StartJump, bind(this, &SceneJumpPoint::OnStartJump));
}

// Plays out an exit as well, so that a point dropped with someone inside leaves neither hint nor
// button behind.
void SceneJumpPoint::Drop() {
  EventSys::RemoveHander(this);
  HandleTriggerExit(nullptr, nullptr);
}

void SceneJumpPoint::HandleInTrigger(const Ptr<Collider>& other, const Ptr<SceneObject>&) {
  // Stay contacts come here too: a point that refused the first contact because of the current
  // state can still be entered by a later one, and m_enter stops the repeats.
  if (m_enter || !IsActiveInCurState(/*allowLater=*/true)) return;
  m_actor = ActorOf(other);
  if (!m_actor) return;
  m_enter = true;
  m_start = false;
  ShowJumpEffect(true);
}

void SceneJumpPoint::HandleTriggerExit(const Ptr<Collider>&, const Ptr<SceneObject>&) {
  if (!std::exchange(m_enter, false)) return;
  m_start = false;
  m_actor = nullptr;
  ShowJumpEffect(false);
  // In a small box the hero leaves before he is far enough for the button to go.
  ShowJumpUIButton(false);
}

void SceneJumpPoint::Update() {
  constexpr float kButtonDistance = 1.5f;
  const SceneActor* hero = m_gb && m_enter ? GameActorMgr::Instance()->GetHero() : nullptr;
  if (!hero) return;
  const float distance = Vector3::distance(m_gb->transform()->position(), hero->GetPosition());
  // Once a jump has started the button stays away until an exit or a new entry resets m_start;
  // otherwise the next Update would offer it again.
  if (!m_start) ShowJumpUIButton(distance <= kButtonDistance);
  if (distance > m_maxRadius || !m_actor) HandleTriggerExit(nullptr, nullptr);
}

void SceneJumpPoint::OnDungeonEnd(const Ptr<Object>&, const Ptr<Object>&) { HandleTriggerExit(nullptr, nullptr); }

void SceneJumpPoint::OnStartJump(const Ptr<Object>&, const Ptr<Object>&) {
  m_start = true;
  ShowJumpUIButton(false);
}

void SceneJumpPoint::ShowJumpUIButton(bool show) {
  // A call with true can still withdraw the button, namely when the actor is gone, jumping or
  // driving.
  show = show && m_actor && m_actor->StateType != ActorStateType::Jump &&
         !(m_actor->viewComponent && m_actor->viewComponent->m_isDriving);
  if (std::exchange(m_showUIButton, show) == show) return;
  // If point 5 makes its offer before point 3 withdraws, the id is already 5. Point 3 then sends
  // no LeaveJumpArea, which would end the offer of point 5.
  int& offered = Shared().m_showJumpButtonID;
  if (show) {
    offered = m_jumpID;
    EventSys::AddEvent(EEventType::EnterJumpArea, m_actor.get(), this);
  } else if (offered == m_jumpID) {
    offered = -1;
    EventSys::AddEvent(EEventType::LeaveJumpArea);
  }
}

// ---- The hint

void SceneJumpPoint::ShowJumpEffect(bool active) {
  m_jumpSignIsActive = active;
  if (!active) return ResourceMgr::DestroyInstance(std::exchange(m_jumpSign, nullptr));
  // Leaving and entering again during a load must not ask for a second hint; the one under way
  // will serve.
  if (!m_jumpSign && !std::exchange(m_isLoadingSign, true))
    loadHintEffect(bind(this, &SceneJumpPoint::OnJumpSignLoaded), /*fallBack=*/true);
}

void SceneJumpPoint::OnJumpSignLoaded(const Ptr<InstanceObject>& sign) {
  m_isLoadingSign = false;
  // The actor may have left while the hint was loading; then it is given back at once.
  if (!m_jumpSignIsActive || !m_gb) return ResourceMgr::DestroyInstance(sign);
  m_jumpSign = sign;
  const Vector3 place = vectorOf(m_reqItem->m_position);
  SetJumpSignParam(m_gb->transform(), place.x, place.y, place.z);
}

void SceneJumpPoint::SetJumpSignParam(const Ptr<Transform>& parent, float x, float y, float z) {
  if (m_jumpSign) placeHintEffect(*m_jumpSign, parent, {x, y, z});
}

}  // namespace brelm
