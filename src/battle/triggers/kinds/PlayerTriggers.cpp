#include "battle/triggers/kinds/PlayerTriggers.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/kinds/SceneDoor.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

bool PlayerParentTrigger::Execute() {
  const Ptr<SceneObject> tagged = SceneObject::findByTag(Text(0));
  if (!tagged) return false;
  const Ptr<Transform> seat = Staging::Part(tagged, Text(1));
  if (Number(0) != 0) {
    const auto creature = Owner().GetSceneCreature(Number(0));
    if (creature && creature->m_instance && creature->m_instance->m_GameObject)
      Staging::Attach(creature->m_instance->m_GameObject, seat);
    return false;
  }
  for (SceneActor* hero : Staging::Heroes()) {
    Fight::SetInputEnabled(hero, false);
    Owner().m_seated.add(hero);
  }
  // The seat only carries a model, so each client may put its own hero there.
  if (SceneActor* hero = Staging::Viewer(); hero && hero->viewComponent) {
    hero->viewComponent->HideShadow(true);
    hero->viewComponent->SetParent(seat);
    hero->viewComponent->SetLocalEulerAngles(Vector3::zero);
  }
  return false;
}

bool PlayerReturnRootTrigger::Execute() {
  for (SceneActor* actor : Staging::MonsterOrHeroes(Number(2), Owner().m_seated)) {
    if (!actor->viewComponent) continue;
    if (Number(2) == 0) Fight::SetInputEnabled(actor, true);
    const auto root = Fight::Actors().GetActorParentRootByType(
        actor->GetSceneActorType() == ActorType::Player ? ActorType::Player : ActorType::NPC);
    actor->viewComponent->SetParent(root ? root->transform() : nullptr);
    EventSys::AddEventNow(EEventType::CameraReset);
    if (Flag(0)) Fight::GoIdle(actor);
    actor->viewComponent->ShowShadow();
  }
  return false;
}

bool PlayerHideWeaponTrigger::Execute() {
  const SharedLogic::ForTheView onlySeen;
  const bool isHidden = Number(0) == 0;
  for (SceneActor* hero : Staging::WithFormer({Staging::Viewer()}, Owner().m_disarmed)) {
    if (!hero) continue;
    hero->HandleHideWeaponEvent(isHidden);
    if (isHidden) Owner().m_disarmed.add(hero);
  }
  return false;
}

bool PlayerInsceneOverTrigger::Execute() {
  if (const Ptr<SceneBaseMonsterComponent> flow = Fight::Map().m_monsterComponent) flow->NextState();
  return false;
}

bool PlayerClearAttackTrigger::Execute() {
  for (SceneActor* hero : Staging::Heroes()) hero->ClearAttack(true);
  EventSys::AddEventNow(EEventType::CameraReset);
  return false;
}

bool ClearHeroAttackTrigger::Execute() {
  for (SceneActor* hero : Staging::Heroes()) hero->ClearAttack();
  return true;
}

bool ClearDoorTrigger::Execute() {
  const int uniqueID = Number(2);
  for (const Ptr<SceneDoor>& door : Fight::Props<SceneDoor>(PointType::PT_Door)) {
    const ReqMapItem& point = *door->reqItem();
    if (uniqueID != 0 ? point.m_uid != uniqueID : point.m_pass != Number(0) || point.m_batch != Number(1)) continue;
    door->ClearDoor();
    if (uniqueID != 0) break;
  }
  return false;
}

bool EnableTalkNPCTrigger::Execute() {
  const Ptr<ScenePropComponent> props = Fight::Map().m_propComponent;
  if (!props) return false;
  for (SceneActor* actor :
       Number(0) <= 0 ? props->GetAllNpc() : List<SceneActor*>{props->GetSceneTableData(Number(0))}) {
    if (auto* npc = dynamic_cast<NPCActor*>(actor)) npc->SetNeedShowActionUI(Flag(1));
  }
  return false;
}

bool MoveNpcPositionTrigger::Execute() {
  constexpr int kFollowers = 1;
  for (int i = 0; i < std::min(m_config->numParam.count(), m_config->strParam.count()); ++i) {
    if (Number(i) == kFollowers) ActorBehaviorTools::ChangeFollowCardsState();
    SceneActor* actor =
        Number(i) != 0 && Number(i) != kFollowers ? ActorBehaviorTools::GetActorByMonsterID(Number(i)) : nullptr;
    const auto fields = splitText(Text(i), ",");
    Vector3 place;
    if (!actor || fields.size() < 2 || !parseNumber(fields[0], place.x) || !parseNumber(fields[1], place.z)) continue;
    ActorBehaviorTools::SetIdleState(actor);
    Fight::PutOnGround(*actor, VInt3(place));
    if (const SharedLogic::ForTheView onlySeen; actor->m_isInView() && actor->viewComponent)
      actor->viewComponent->SyncTransformPositionAndRotation();
  }
  return false;
}

}  // namespace brelm
