// What the AI does to actors besides steering them.
#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/DropActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/BehaviorUpdateManager.h"
#include "ai/PatrolPosData.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "core/events/EventSys.h"
#include "core/logging/EditorDebug.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/physics/PhysicsQuery.h"
#include "map/MapDatas.h"
#include "schema/enums/PatrolType.h"
#include "schema/tables/items.h"
#include "schema/tables/maps.h"
#include "schema/tables/monsters.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

/// Four points around the birthplace, and that itself.
List<Ptr<PatrolPosData>> squareAround(const VInt3& centre, const List<int>& params) {
  const VInt r(params.empty() ? 0.0f : static_cast<float>(params[0]) * Constants::VALUE_RATIO);
  List<Ptr<PatrolPosData>> points;
  for (const VInt3& offset : {VInt3(r, 0, 0), VInt3(0, 0, r), VInt3(-r, 0, 0), VInt3(0, 0, -r), VInt3::zero})
    points.add(make<PatrolPosData>(centre + offset));
  return points;
}

}  // namespace

List<Ptr<PatrolPosData>> ActorBehaviorTools::GetPatrolList(SceneActor* actor, const Ptr<MonsterData>& md) {
  const auto type = static_cast<PatrolType>(md->m_patrolType);
  if (type == PatrolType::Circle) return squareAround(actor->m_bornPosition, md->m_patrolParam);
  List<int> routeIDs = md->m_patrolParam;
  if (type == PatrolType::RandomRoute) routeIDs.removeIf([](int id) { return id == 0; });
  if (routeIDs.empty()) return {};
  const int routeID = routeIDs[type == PatrolType::RandomRoute ? GetRandom(actor, 0, routeIDs.count()) : 0];

  const auto route = TableLoader::Instance()->GetEntry<ResCopyRouteList>(routeID);
  if (!route) {
    EditorDebug::LogError(concat("没有对应的CopyRouteListID  ", routeID));
    return {};
  }
  List<Ptr<PatrolPosData>> points;
  for (const int nodeID : route->listMumber) {
    if (nodeID == 0) continue;
    if (const auto node = TableLoader::Instance()->GetEntry<ResCopyRouteNodeList>(nodeID))
      points.add(make<PatrolPosData>(node));
  }
  if (!points.empty() && points.back()->m_loopType == PatrolPosData::kVanishes && actor->viewComponent)
    actor->viewComponent->SetLayer(LayerConstants::OnlineEnemy());
  return points;
}

// ---- Buffs and drops

void ActorBehaviorTools::AddBuff(SceneActor* actor, int buffID, SceneActor* sourceActor) {
  if (actor && buffID >= 1)
    actor->HandleAddTargetBuff({.m_targetActor = actor, .m_sourceActor = sourceActor, .m_buffId = buffID});
}

void ActorBehaviorTools::RemoveBuff(SceneActor* actor, int buffID) {
  if (actor) actor->HanleRemoveBuff(buffID);
}

void ActorBehaviorTools::ChangeBuff(SceneActor* actor, const Actors& targets, int buffID, bool isAdd) {
  HandleChangeBuff(actor, targets, buffID, isAdd);
}

void ActorBehaviorTools::HandleChangeBuff(SceneActor*, const Actors& targets, int buffID, bool isAdd) {
  for (SceneActor* target : walk(targets)) {
    if (target && isAdd) target->HandleAddTargetBuff({.m_targetActor = target, .m_buffId = buffID});
    if (!isAdd) RemoveBuff(target, buffID);
  }
}

void ActorBehaviorTools::HandleTriggerDropBuff(SceneActor* actor, SceneActor* target) {
  if (!actor) return;
  if (!target) {
    GameActorMgrHelper::Instance()->Destroy(actor->m_SerialID);
    EventSys::AddEvent(EEventType::CheckTimerNextMoster);
    EventSys::AddEvent(EEventType::Dungeon_PickReward, nullptr, actor);
    return EventSys::AddEvent(EEventType::Dungeon_PickRewardDestory, actor);
  }
  const Ptr<MonsterData> md = actor->GetMonsterData();
  if (!md) return;
  for (const int buffID : md->m_triggerBuffIdList)
    target->HandleAddTargetBuff({.m_targetActor = target, .m_buffId = buffID});
  if (!md->m_dropItem.empty() && md->m_dropItem[0]->ID > 0) {
    const auto* drop = dynamic_cast<const DropActor*>(actor);
    EventSys::AddEvent(EEventType::Dungeon_PickReward, box(drop ? drop->m_dropFromID : 0), md);
  }
  EventSys::AddEvent(EEventType::Dungeon_PickRewardDestory, actor);
  GameActorMgrHelper::Instance()->Destroy(actor->m_SerialID);
  EventSys::AddEvent(EEventType::CheckTimerNextMoster);
}

const Ptr<CAttackedInfo>& ActorBehaviorTools::GetAttackInfo() {
  struct BuffDeathBlow {
    BuffDeathBlow() {
      constexpr int kDamageID = 800050;
      info->m_attackedInfoid = kDamageID;
      info->m_damageType = 1;
      info->m_DamageIndex = -1;
      info->m_attInfo = make<CDamageInfo>(kDamageID);
      info->m_qualityLimit = 0;
      info->SetRepeatInfo(0, VInt2::zero);
    }
    const Ptr<CAttackedInfo> info = make<CAttackedInfo>();
  };
  return processState<BuffDeathBlow>().info;
}

void ActorBehaviorTools::SendBuffDeathDamage(SceneActor* attacker, SceneActor* attacked) {
  if (!attacker || !attacked) return;
  GetAttackInfo()->m_attacker = attacker->attributeComponent;
  attacked->TryChangeState(DamageEvent(HurtInfo::Between(attacker, attacked, GetAttackInfo())));
}

// ---- Skills and signals

void ActorBehaviorTools::PlayMonsterSkill(SceneActor* actor, const std::string& key, bool ingoreGameState) {
  if (actor) actor->CastSkill(key, /*isRelease=*/false, /*isForce=*/false, nullptr, ingoreGameState);
}

bool ActorBehaviorTools::CanUsePeerless(SceneActor* actor) {
  if (!actor) return false;
  // In lockstep an AI that runs on all clients goes by no player's switch: the others do not know it.
  const bool isShared = LockStep::IsOn() && !(actor->behaviorComponent && actor->behaviorComponent->IsLocalPilot());
  if (!isShared && actor->m_isMyCard && !BehaviorUpdateManager::CanUsePeerless()) return false;
  return !actor->RageComponent || actor->RageComponent->GetRageProcess() >= 1;
}

void ActorBehaviorTools::SendAddSignEvent(BaseSceneActor* actor, int sign, VInt stayTime) {
  if (auto* fighter = dynamic_cast<SceneActor*>(actor)) fighter->AddAISign(sign, stayTime);
}

void ActorBehaviorTools::SendChangeReadyLimitStateEvent(SceneActor* actor, ChangeLimitStateType oldState,
                                                        ChangeLimitStateType newState) {
  if (actor) actor->HandleAILimitReadyStateChangeEvent(oldState, newState);
}

// ---- Players' cards

void ActorBehaviorTools::ChangeFollowCardsState() {
  CardActor *lowest = nullptr, *other = nullptr;
  for (CardActor* card : BattleTeamMgr::Instance()->GetFightCards()) {
    if (card->m_isHero() || card->IsDead()) continue;
    other = !lowest || card->m_cardID < lowest->m_cardID ? std::exchange(lowest, card) : card;
  }
  ChangeFollowCardState(lowest, true);
  ChangeFollowCardState(other, false);
}

void ActorBehaviorTools::ChangeFollowCardState(CardActor* card, bool minID) {
  using enum AiConstant;
  const SceneActor* hero = AiWorld::Actors().GetHero();
  if (!card || !hero) return;
  const VInt3 forward = hero->GetLogicForward();
  // The way to the slot is tried at the height of the hero's head.
  VInt3 start = hero->GetLogicPosition();
  if (hero->viewComponent) start.y += hero->viewComponent->m_mainModelComponent->height;
  VInt3 end = start + forward.RotateY(AiTuning::Whole(minID ? FirstSlotAngle : SecondSlotAngle)) *
                          AiTuning::Thousandths(minID ? FirstSlotDistance : SecondSlotDistance);
  if (MapDatas::CheckColliderArea(start, end)) CheckRaycastCollider(card->GetViewRadius(), start, end);
  end.y = MapDatas::GetMapHeight(end);

  card->SetPosition(end.vec3());
  card->SetLogicPosition(end, false);
  if (card->moveComponent) {
    card->moveComponent->RotationComponent->SetForword(forward.vec3());
    card->moveComponent->RotationComponent->SetLockStepForward(forward);
  }
  if (card->m_ActorController)
    card->m_ActorController->CastSkill(AiTuning::Text(FollowerEntrySkillKey), /*isRelease=*/false, /*isForce=*/true);
}

void ActorBehaviorTools::CheckRaycastCollider(VInt Radius, const VInt3& startPos, VInt3& endPos) {
  const VInt3 way = endPos - startPos, dir = way.normalized();
  const uint32_t layers = LayerConstants::BuildingNoneIngoreAndDoorLayerMask() | 1u << (LayerConstants::Item() & 31);
  const PhysicsHit hit = PhysicsQuery::ray({startPos.vec3(), dir.vec3()}, way.magnitude().scalar(), {layers});
  if (hit.collider) endPos = VInt3(VInt(hit.point.x), endPos.y, VInt(hit.point.z)) - dir * Radius;
}

void ActorBehaviorTools::PlayerEnableOffLineHosting(int64_t rid, bool enable) {
  const CardActor* card = BattleTeamMgr::Instance()->GetMainCard(rid);
  if (!card || !card->behaviorComponent) return;
  if (enable) return card->behaviorComponent->LockStepPlayerOffLine();
  card->behaviorComponent->LockStepPlayerOnLine();
}

}  // namespace brelm
