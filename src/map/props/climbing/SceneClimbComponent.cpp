/*
 * Builds the climb areas of a map and runs the single hint they share. Items gathered by `AddData`
 * become trigger boxes in `Enter`, so they must be added before it. When a ClimbPoint event names
 * an actor and an area, the climb is passed on to the actor as a ClimbEvent. The hint is
 * process-wide, loaded on first use, then moved and hidden rather than made again until `Clear`
 * destroys it.
 */
#include "map/props/climbing/SceneClimbComponent.h"

#include "actors/SceneActor.h"
#include "actors/states/StateEvents.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/props/HintEffect.h"
#include "map/props/climbing/SceneClimbPoint.h"
#include "map/props/climbing/TriggerBox.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

namespace {

void showClimbSign() {
  const auto& hint = SceneClimbComponent::Shared();
  if (hint.m_climbSignIsActive) placeHintEffect(*hint.m_climbSign, hint.m_climbSignParent, hint.m_climbSignPosition);
  hint.m_climbSign->m_GameObject->setActive(hint.m_climbSignIsActive);
}

void takeClimbSign(const Ptr<InstanceObject>& sign) {
  auto& hint = SceneClimbComponent::Shared();
  // The map was left meanwhile.
  if (!std::exchange(hint.m_isLoadingSign, false)) return ResourceMgr::DestroyInstance(sign);
  hint.m_climbSign = sign;
  showClimbSign();
}

}  // namespace

void SceneClimbComponent::SetClimbSignActive(bool active, const Ptr<Transform>& parent, float x, float y, float z) {
  State& hint = Shared();
  hint.m_climbSignIsActive = active;
  if (active) {
    hint.m_climbSignParent = parent;
    hint.m_climbSignPosition = {x, y, z};
  }
  if (hint.m_climbSign && hint.m_climbSign->m_GameObject) return showClimbSign();
  // While a load is under way, further calls only change the state, and the sign takes up the
  // latest one on arrival. If it was switched off meanwhile, it arrives hidden.
  if (!std::exchange(hint.m_isLoadingSign, true)) loadHintEffect(&takeClimbSign, /*fallBack=*/true);
}

void SceneClimbComponent::AddData(const Ptr<ReqMapItem>& item) {
  if (!m_data.contains(item)) m_data.add(item);
}

void SceneClimbComponent::Enter() {
  // A shared battle has no order for it: the hero would climb on his own client alone.
  if (LockStep::IsOn()) return;
  EventSys::AddHandler(EEventType::ClimbPoint, bind(this, &SceneClimbComponent::HandleClimbPoint));
  if (!m_data.empty() && !m_climbRootTrans) m_climbRootTrans = makePropRoot("ClimbRoot");
  // The index counts all items, also those `AddPointRoot` skips: a climb point that is second in
  // the list is "Climb_1" even if the first is of another kind.
  for (int i = 0; i < m_data.count(); ++i) AddPointRoot(i, m_data[i]);
}

void SceneClimbComponent::Leave() {
  Clear();
  m_data.clear();
}

void SceneClimbComponent::Clear() {
  // `PreEnter` comes through here too, so `m_data` is left alone and only `Leave` empties it.
  EventSys::RemoveHander(this);
  // Resetting the whole state also drops the loading flag, which makes `takeClimbSign` discard a
  // sign that arrives late.
  ResourceMgr::DestroyInstance(std::exchange(Shared(), {}).m_climbSign);
  // Otherwise an area the hero was in when the map ended would keep those of the next map quiet.
  SceneClimbPoint::Shared() = {};
  if (const auto root = std::exchange(m_climbRootTrans, nullptr)) destroy(root->object());
}

void SceneClimbComponent::AddPointRoot(int index, const Ptr<ReqMapItem>& item) {
  if (typeOf(*item) != PointType::PT_Climb) return;
  const auto area = make<SceneClimbPoint>(item);
  area->m_climbIndex = index;
  area->m_position = vectorOf(item->m_position);
  area->m_gb = makeTriggerBox(area, m_climbRootTrans, concat("Climb_", index));
  // What is climbed also stands in the way, a little inside the trigger.
  const auto wall = area->m_gb->addComponent<BoxCollider>();
  // A scale of (3, 2, 0.4) gives a wall of (2.5, 2, 0); the lower bound keeps thin areas from
  // getting a negative size. The hero can thus touch the trigger before the wall stops him.
  wall->size = Vector3::max(vectorOf(item->m_scale) - Vector3(0.5f, 0, 0.5f), Vector3::zero);
  MapDatas::UpdateColliderAreaDataByColliders({wall});
}

void SceneClimbComponent::HandleClimbPoint(const Ptr<Object>& actor, const Ptr<Object>& point) {
  const auto climber = as<SceneActor>(actor);
  // Arguments of other types become null here, and the event is ignored.
  const auto area = as<SceneClimbPoint>(point);
  if (climber && area) ClimbEvent::SendClimbEvent(climber.get(), area);
}

}  // namespace brelm
