/*
 * Turns collected map items into jump points and sends an actor off when one of them is chosen.
 * Enter gives each item with a landing spot a point and a trigger box below one common root, and
 * Update is passed on to those points. A JumpPoint event comes back to HandleJumpPoint, which
 * settles who jumps and sends the landing place and id on. Clear undoes what Enter built but keeps
 * the items, so it can run before Enter; only Leave drops them too.
 */
#include "map/props/climbing/SceneJumpComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/states/StateEvents.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapPoint.h"
#include "map/props/climbing/SceneJumpPoint.h"
#include "map/props/climbing/TriggerBox.h"

namespace brelm {

void SceneJumpComponent::AddData(const Ptr<ReqMapItem>& item) {
  if (!m_data.contains(item)) m_data.add(item);
}

void SceneJumpComponent::Enter() {
  // A shared battle has no order for it: the hero would jump on his own client alone.
  if (LockStep::IsOn()) return;
  EventSys::AddHandler(EEventType::JumpPoint, bind(this, &SceneJumpComponent::HandleJumpPoint));
  if (!m_data.empty() && !m_jumpRootTrans) m_jumpRootTrans = makePropRoot("JumpRoot");
  for (int i = 0; i < m_data.count(); ++i) AddJumpPoint(m_data[i], m_jumpRootTrans, concat("Jump_", i));
}

void SceneJumpComponent::Leave() {
  Clear();
  m_data.clear();
}

void SceneJumpComponent::Clear() {
  EventSys::RemoveHander(this);
  // The member list is already empty while the points are dropped, so whatever a Drop sets off
  // finds none of them here.
  for (const auto& point : std::exchange(m_pointList, {})) point->Drop();
  SceneJumpPoint::Shared() = {};
  if (const auto root = std::exchange(m_jumpRootTrans, nullptr)) destroy(root->object());
}

void SceneJumpComponent::Update() {
  for (const auto& point : walk(m_pointList)) point->Update();
}

void SceneJumpComponent::AddJumpPoint(const Ptr<ReqMapItem>& item, const Ptr<Transform>& parent,
                                      const std::string& name) {
  if (item->m_climbPositions.empty()) return;
  const auto point = make<SceneJumpPoint>(item);
  point->m_position = vectorOf(item->m_climbPositions[0]);
  point->m_jumpID = item->m_id;
  // Half the diagonal of the box, so that no corner lies outside: a scale of 2, 1, 2 has length 3
  // and gives 1.5.
  point->m_maxRadius = vectorOf(item->m_scale).length() / 2;
  point->m_gb = makeTriggerBox(point, parent, name);
  point->Observe();
  m_pointList.add(point);
}

void SceneJumpComponent::HandleJumpPoint(const Ptr<Object>& actor, const Ptr<Object>& point) {
  SceneActor* jumper = as<SceneActor>(actor).get();
  const auto from = as<SceneJumpPoint>(point);
  if (!jumper || !from) return;
  // An actor who is not a main card is replaced by the hero; without a hero nobody jumps.
  if (!BattleTeamMgr::Instance()->CheckIsMainCard(jumper->m_SerialID)) jumper = GameActorMgr::Instance()->GetHero();
  if (jumper) JumpEvent::SendJumpEvent(jumper, from->m_position, from->m_jumpID, 0);
}

}  // namespace brelm
