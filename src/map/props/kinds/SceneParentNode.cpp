#include "map/props/kinds/SceneParentNode.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "core/events/EventSys.h"
#include "core/time/TimerSys.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapPoint.h"
#include "map/MapTools.h"
#include "map/props/ScenePropComponent.h"

namespace brelm {

namespace {

/// None while the actor has no model.
Ptr<Transform> modelNodeOf(const SceneActor& actor) {
  return actor.gameObject() && actor.viewComponent ? actor.viewComponent->ActorTransform() : nullptr;
}

}  // namespace

SceneParentNode::SceneParentNode(Ptr<ReqMapItem> item)
    : SceneProp(std::move(item)), m_nodeStr(m_reqItem->m_parentNode) {}

int SceneParentNode::m_monsterID() const {
  int id = 0;
  parseNumber(m_nodeStr, id);
  return id;
}

// ---- Coming and going

void SceneParentNode::OnEnable() {
  SceneProp::OnEnable();
  const auto node = gameObject();
  if (!node) return;
  node->transform()->setLocalScale(vectorOf(m_reqItem->m_scale));
  node->transform()->setLocalEulerAngles(vectorOf(m_reqItem->m_rotation));
  EventSys::AddHandler(EEventType::ActorOutSight, bind(this, &SceneParentNode::HandleActorOutSight));
  EventSys::AddHandler(EEventType::ActorInst, bind(this, &SceneParentNode::HandleActorInSight));
  if (m_monsterID() != 0) {
    SetParentNode(ActorBehaviorTools::GetActorByMonsterID(m_monsterID()));
  } else if (!m_nodeStr.empty()) {
    SetParentNode(SceneObject::find(m_nodeStr));
  }
  AddTrigger(node, /*updatePos=*/true);
}

void SceneParentNode::OnDisable() {
  SceneProp::OnDisable();
  RevertNodeParent();
  m_nodeStr.clear();
}

void SceneParentNode::OnUnLoadRes() {
  SceneProp::OnUnLoadRes();
  RevertNodeParent();
}

/// A monster lets go when it leaves sight; a scene object would take the riders with it.
void SceneParentNode::BeforeUnLoadScene() {
  if (m_monsterID() == 0) RevertNodeParent();
}

// ---- The parent

void SceneParentNode::SetParentNode(SceneActor* actor) {
  if (!actor || m_parentID || !actor->GetMonsterData() || actor->GetMonsterData()->m_ID != m_monsterID() ||
      !modelNodeOf(*actor))
    return;
  if (!Shared().m_parentList.add(actor->m_SerialID)) return;
  m_parentID = actor->m_SerialID;
  SetParentNode(actor->gameObject());
}

void SceneParentNode::SetParentNode(const Ptr<SceneObject>& parent) {
  constexpr int kFramesForSceneToSettle = 2;
  if (!parent) return;
  m_parentTrans = parent->transform();
  if (m_monsterID() != 0) return HangOnParent();
  TimerSys::Instance()->AddFrameEvtByLeftFrame(weakly(this, [this](int) { HangOnParent(); }), kFramesForSceneToSettle);
}

void SceneParentNode::HangOnParent() {
  if (!m_parentTrans || !gameObject()) return;
  const Ptr<Transform> node = gameObject()->transform();
  node->setRotation(Rotation::identity);
  node->setParent(m_parentTrans);
  node->setLocalPosition(Vector3::zero);
}

void SceneParentNode::RevertNodeParent() {
  for (const auto& pendant : std::exchange(m_pendantList, {})) {
    if (pendant) RevertActorParent(*pendant.get());
  }
  SetCameraParent(false);
  if (const auto id = std::exchange(m_parentID, std::nullopt)) Shared().m_parentList.remove(*id);
  m_parentTrans = nullptr;
  const auto& props = CacheLuaVariable::Shared().m_propComponent;
  if (gameObject())
    gameObject()->transform()->setParent(props && props->propsParentRoot() ? props->propsParentRoot()->transform()
                                                                           : nullptr);
}

// ---- Riders

void SceneParentNode::HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger&) {
  if (!actor || actor->m_isPendant || m_pendantList.contains(actor) ||
      Shared().m_parentList.contains(actor->m_SerialID))
    return;
  m_pendantList.add(actor);
  SetActorTransParent(*actor);
}

void SceneParentNode::HandleTriggerExitLogic(SceneActor* actor, ScenePropTrigger&) {
  if (actor && m_pendantList.remove(actor)) RevertActorParent(*actor);
}

/// Who is destroyed on board never leaves.
void SceneParentNode::UpdateLogic() {
  m_pendantList.removeIf([](const auto& pendant) { return !pendant; });
}

void SceneParentNode::HandleActorInSight(const Ptr<Object>& actor, const Ptr<Object>&) {
  SceneActor* shown = as<SceneActor>(actor).get();
  if (!shown || !gameObject()) return;
  SetParentNode(shown);
  if (m_pendantList.contains(shown)) SetActorTransParent(*shown);
}

void SceneParentNode::HandleActorOutSight(const Ptr<Object>& actor, const Ptr<Object>&) {
  SceneActor* gone = as<SceneActor>(actor).get();
  if (!gone) return;
  if (m_pendantList.remove(gone)) return RevertActorParent(*gone);
  if (m_parentID == gone->m_SerialID) RevertNodeParent();
}

void SceneParentNode::SetActorTransParent(SceneActor& actor) {
  const auto node = modelNodeOf(actor);
  if (!node || !m_parentTrans) return;
  node->setParent(m_parentTrans);
  actor.m_isPendant = true;
  if (actor.moveComponent) actor.moveComponent->SyncViewAndUpdateY();
  if (LockStepRoles::IsHeroHere(&actor)) SetCameraParent(true);
}

void SceneParentNode::RevertActorParent(SceneActor& actor) {
  if (LockStepRoles::IsHeroHere(&actor)) SetCameraParent(false);
  actor.m_isPendant = false;
  const auto root = GameActorMgr::Instance()->GetActorParentRootByType(actor.GetSceneActorType());
  if (const auto node = modelNodeOf(actor)) node->setParent(root ? root->transform() : nullptr);
}

void SceneParentNode::SetCameraParent(bool pendant) {
  if (std::exchange(m_heroPendant, pendant) == pendant) return;
  const auto camera = SceneObject::find(MapTools::MAIN_CAMERA_ROOT);
  if (!camera) return;
  if (pendant) m_cameraParent = camera->transform()->parent();
  camera->transform()->setParent(pendant ? m_parentTrans : std::exchange(m_cameraParent, nullptr));
}

}  // namespace brelm
