/*
 * Offers the hero a climb while he is in the area, and withdraws the offer when he leaves.
 * `m_enter` marks the area that made the offer, and the shared flag lets only one do so at a time.
 * Both are set and released together here, with an event to match.
 */
#include "map/props/climbing/SceneClimbPoint.h"

#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "core/events/EventSys.h"
#include "map/MapPoint.h"

namespace brelm {

namespace {

void leaveClimbAreas(const Ptr<Object>&, const Ptr<Object>&) { SceneClimbPoint::Shared().m_isHasEnter = false; }

}  // namespace

SceneClimbPoint::SceneClimbPoint(Ptr<ReqMapItem> item) : SceneProp(std::move(item)) {
  EventSys::AddHandler(EEventType::Dungeon_End, &leaveClimbAreas);
}

bool SceneClimbPoint::CheckIsClimbDown(SceneActor* actor) const {
  const auto& path = m_reqItem->m_climbPositions;
  if (!actor || path.empty()) return false;
  const Vector3 first = vectorOf(path.front()), last = vectorOf(path.back()), feet = actor->GetLogicPosition().vec3();
  // The nearer end counts as the start. For a path from height 0 to 10, an actor close to the last
  // point gets true, one close to the first false. Ends of equal height never count as down.
  return Vector3::distance(feet, first) < Vector3::distance(feet, last) ? first.y > last.y : first.y < last.y;
}

void SceneClimbPoint::HandleInTrigger(const Ptr<Collider>& other, const Ptr<SceneObject>&) {
  // Staying leads here as well, so a hero refused at first, say because he was driving, gets the
  // offer once the reason is gone.
  if (m_enter || Shared().m_isHasEnter || !IsActiveInCurState(/*allowLater=*/true)) return;
  SceneActor* actor = ActorOf(other);
  if (!actor || !actor->m_isHero() || (actor->viewComponent && actor->viewComponent->m_isDriving)) return;
  if (!m_reqItem->CanClimbDown && CheckIsClimbDown(actor)) return;
  m_enter = Shared().m_isHasEnter = true;
  EventSys::AddEvent(EEventType::EnterClimbArea, actor, this);
}

void SceneClimbPoint::HandleTriggerExit(const Ptr<Collider>&, const Ptr<SceneObject>&) {
  // Only the area that made the offer may release the shared flag, and a climb carries the hero
  // out of the trigger without ending it.
  if (!m_enter || m_start) return;
  m_enter = Shared().m_isHasEnter = false;
  EventSys::AddEvent(EEventType::LeaveClimbArea);
}

}  // namespace brelm
