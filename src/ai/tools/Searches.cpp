// What the AI finds out about other actors.
#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/CollectionActor.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiWorld.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/time/LockStep.h"
#include "engine/trees/TreeTask.h"
#include "map/MapDatas.h"
#include "map/collision/Collision2DUtil.h"
#include "math/random/RandomMgr.h"

namespace brelm {
namespace {

template <class Actor>
Actor* firstOrNone(const List<Actor*>& actors) {
  return actors.empty() ? nullptr : actors.front();
}

template <class Measure>
SceneActor* leastBy(const List<SceneActor*>& actors, Measure measure) {
  return actors.empty() ? nullptr : *std::ranges::min_element(actors, std::less<>(), measure);
}

float healthOf(const SceneActor* actor) {
  return actor->GetCreatureData() ? static_cast<float>(actor->GetCreatureData()->m_currentHP()) : 0;
}

template <class Test>
List<BaseSceneActor*> actorsInShape(const VRect& bounds, Test isInside) {
  List<BaseSceneActor*> actors = MapDatas::Instance()->QueryMapActors(bounds);
  actors.removeIf([&](const BaseSceneActor* actor) { return !isInside(actor->GetLogicPosition()); });
  return actors;
}

}  // namespace

// ---- Measures

int64_t ActorBehaviorTools::GetDistanceSqrL(SceneActor* actor, SceneActor* targetActor) {
  if (!actor || !targetActor) return 0;
  const int64_t squared = (targetActor->GetLogicPosition() - actor->GetLogicPosition()).sqrMagnitudeL();
  return squared < 1 ? INT64_MAX : squared;
}

VInt ActorBehaviorTools::GetDistance(SceneActor* actor, SceneActor* targetActor) {
  return actor && targetActor ? VInt3::Distance(targetActor->GetLogicPosition(), actor->GetLogicPosition())
                              : VInt::zero;
}

VInt ActorBehaviorTools::GetDisToTarget(SceneActor* actor, SceneActor* targetActor) {
  return GetDisToTargetDelActorsRadius(actor, targetActor, GetDistance(actor, targetActor));
}

VInt ActorBehaviorTools::GetDisToTarget(SceneActor* actor, SceneActor* targetActor, float offset) {
  return actor && targetActor ? GetDistance(actor, targetActor) - offset : VInt::zero;
}

VInt ActorBehaviorTools::GetDisToTargetDelActorsRadius(SceneActor* actor, SceneActor* targetActor, VInt dis) {
  if (!actor || !targetActor) return VInt::zero;
  return VInt::Max(dis - (targetActor->GetViewRadius() + actor->GetViewRadius()), VInt::zero);
}

VInt ActorBehaviorTools::GetDisToTargetDelActorsRadiusByDisSq(SceneActor* actor, SceneActor* targetActor, int64_t dis) {
  return GetDisToTargetDelActorsRadius(actor, targetActor, IntMath::SqrtAndMulPrecisionFactor(dis));
}

VInt ActorBehaviorTools::GetForwardDot(SceneActor* self, SceneActor* target) {
  if (!self || !target) return VInt::zero;
  VInt3 way = target->GetLogicPosition() - self->GetLogicPosition();
  way.y = VInt::zero;
  return way == VInt3::zero ? VInt::One : VInt3::Dot(self->GetLogicForward(), way.normalized());
}

// ---- Searches

SceneActor* ActorBehaviorTools::GetActorByMonsterID(int ID) {
  return firstOrNone(AiWorld::Actors().GetActorsByMonsterID(ID));
}

SceneActor* ActorBehaviorTools::GetCollectionByID(int ID) { return firstOrNone(AiWorld::Actors().GetCollectByID(ID)); }

SceneActor* ActorBehaviorTools::GetActorByGameObject(const Ptr<SceneObject>& obj) {
  return dynamic_cast<SceneActor*>(AiWorld::Actors().GetActorByGameObject(obj));
}

CardActor* ActorBehaviorTools::GetCurCampPlayer(CampType camp) {
  if (!LockStep::IsOn()) return AiWorld::Actors().GetHeroPlayer();
  return firstOrNone(BattleTeamMgr::Instance()->GetCampPlayerMainCards(camp));
}

SceneActor* ActorBehaviorTools::GetHeroFor(SceneActor* actor) {
  if (!LockStep::IsOn()) return AiWorld::Actors().GetHero();
  Actors living;
  for (CardActor* card : BattleTeamMgr::Instance()->GetAllPlayerMainCards()) {
    if (!card->IsDead()) living.add(card);
  }
  return GetClosestTarget(actor, living);
}

SceneActor* ActorBehaviorTools::GetClosestTarget(SceneActor* actor, const Actors& targetList) {
  return leastBy(targetList, [actor](SceneActor* other) { return GetDistanceSqrL(actor, other); });
}

SceneActor* ActorBehaviorTools::GetHPHighst(const Actors& targetList) {
  return leastBy(targetList, [](const SceneActor* actor) { return -healthOf(actor); });
}

SceneActor* ActorBehaviorTools::GetHPLowest(const Actors& targetList) { return leastBy(targetList, &healthOf); }

SceneActor* ActorBehaviorTools::GetTargetByChooseType(SceneActor* actor, ChooseType type, int id) {
  if (!actor) return nullptr;
  const GameActorMgr& actors = AiWorld::Actors();
  const CampType camp = actor->attrCompCamp();
  switch (type) {
    case ChooseType::Self:
      return actor;
    case ChooseType::Player:
      return GetCurCampPlayer(camp);
    case ChooseType::NPC:
      return firstOrNone(actors.GetFriendsByCampType(LockStepRoles::AreCampsRelative() ? camp : CampType::GreenCamp));
    case ChooseType::Closest:
      return GetClosestTarget(actor, actors.GetAllActors());
    case ChooseType::Enemy:
      return firstOrNone(actors.GetEnemys(actor));
    case ChooseType::BuffID:
      for (SceneActor* other : actors.GetAllActors()) {
        if (other->buffComponent && other->buffComponent->GetCurBuffById(id)) return other;
      }
      return nullptr;
    case ChooseType::MonsterID:
      return GetActorByMonsterID(id);
    case ChooseType::Friend_Closest:
      return GetClosestTarget(actor, actors.GetFriendsByCampType(camp));
    case ChooseType::Friend_HP_Lowest:
      return GetHPLowest(actors.GetFriendsByCampType(camp));
    case ChooseType::Friend_HP_Highst:
      return GetHPHighst(actors.GetFriendsByCampType(camp));
  }
  return nullptr;
}

List<BaseSceneActor*> ActorBehaviorTools::GetRectangleActors(const VInt3& pos, const VInt3& forward, VInt length,
                                                             VInt width) {
  const VInt halfHeight = length >> 1, halfWidth = width >> 1;
  return actorsInShape(Collision2DUtil::GetObbRect(pos, forward, halfWidth, halfHeight), [&](const VInt3& point) {
    return Collision2DUtil::CheckPointObb(point, pos, forward, halfWidth, halfHeight);
  });
}

List<BaseSceneActor*> ActorBehaviorTools::GetSectorActors(const VInt3& pos, const VInt3& forward, VInt radius,
                                                          VInt angle) {
  return actorsInShape(Collision2DUtil::GetSectorRect(pos, radius, forward, angle), [&](const VInt3& point) {
    return Collision2DUtil::CheckPointSector(point, pos, radius, forward, angle);
  });
}

List<BaseSceneActor*> ActorBehaviorTools::GetScopeActors(const VInt3& pos, const VInt3& forward, ScopeType scopeType,
                                                         std::array<int, 2> intParams) {
  const VInt first = FromThousandths(intParams[0]), second = FromThousandths(intParams[1]);
  switch (scopeType) {
    case ScopeType::Rectangle:
      return GetRectangleActors(pos, forward, first, second);
    case ScopeType::Sector:
      return GetSectorActors(pos, forward, first, intParams[1]);
    case ScopeType::Circle:
      return MapDatas::Instance()->QueryMapActors(pos + forward * second, first);
    default:
      return {};
  }
}

// ---- Filters

bool ActorBehaviorTools::CheckTargetTriggerType(SceneActor* actor, SceneActor* target, TriggerType type) {
  if (target && target->IsVehicle() && target->driveComponent->m_isDriving)
    target = target->driveComponent->m_driverActor.get();
  if (!actor || !target) return false;
  const auto* card = dynamic_cast<const CardActor*>(target);
  const bool isFriend = AiWorld::Actors().IsOnSideOf(*actor, *target);
  const bool isEnemy = AiWorld::Actors().IsPreyOf(*actor, *target);
  switch (type) {
    case TriggerType::None:
    case TriggerType::EveryOne:
      return true;
    case TriggerType::Player:
      return card && !card->IsNuPao();
    case TriggerType::Friend:
      return isFriend;
    case TriggerType::Enemy:
      return isEnemy;
    case TriggerType::FriendPlayer:
      return isFriend && card;
    case TriggerType::EnemyPlayer:
      return isEnemy && card;
  }
  return false;
}

bool ActorBehaviorTools::CheckBuffTargetType(BaseSceneActor* baseActor, BaseSceneActor* baseTarget,
                                             BuffTargetType type) {
  using enum BuffTargetType;
  auto *actor = dynamic_cast<SceneActor*>(baseActor), *target = dynamic_cast<SceneActor*>(baseTarget);
  if (!actor || !target) return false;
  const bool isEnemy = AiWorld::Actors().CheckIsEnemy(actor, target, false);
  const bool isFriend = AiWorld::Actors().IsOnSideOf(*actor, *target);
  // The types come in runs: common, elite, boss; and the five countries.
  const auto placeFrom = [type](BuffTargetType first) { return static_cast<int>(type) - static_cast<int>(first); };
  const int quality = AiWorld::QualityOf(*target);
  const int rank = target->GetMonsterData()
                       ? (quality >= Constants::ELITE_MIN_QULITY) + (quality >= Constants::BOSS_MIN_QUALITY)
                       : -1;

  if (type >= BTT_MeleeMonster && type <= BTT_BossMonster) return isEnemy && rank == placeFrom(BTT_MeleeMonster);
  if (type >= BTT_MeleeFriends && type <= BTT_BossFriends) return isFriend && rank == placeFrom(BTT_MeleeFriends);
  if (type >= BTT_Wei && type <= BTT_Qun)
    return CheckContryType(target, static_cast<CountryType>(placeFrom(BTT_Wei) + 1));
  return type == BTT_AllCreature || (type == BTT_Self && actor == target) || (type == BTT_Enemy && isEnemy) ||
         (type == BTT_Friends && isFriend) || (type == BTT_FriendsExcludeSelf && isFriend && actor != target);
}

bool ActorBehaviorTools::CheckContryType(SceneActor* actor, CountryType type) {
  return actor && actor->GetMonsterData() && actor->GetMonsterData()->m_faction == static_cast<int>(type);
}

// ---- Numbers

bool ActorBehaviorTools::Compare(VInt a, VInt b, Operation operation) {
  const std::array answers{a<b, a <= b, a == b, a != b, a >= b, a> b};
  const auto index = static_cast<size_t>(operation);
  return index >= answers.size() || answers[index];
}

TreeStatus ActorBehaviorTools::GetTaskResult(bool result) { return result ? TreeStatus::Success : TreeStatus::Failure; }

int ActorBehaviorTools::GetRandom(SceneActor* actor, int min, int max) {
  return RandomMgr::Instance()->GetRandom(min, max, actor && actor->UsingAI1());
}

VInt ActorBehaviorTools::GetRandom(SceneActor* actor, VInt min, VInt max) {
  return RandomMgr::Instance()->GetRandom(min, max, actor && actor->UsingAI1());
}

}  // namespace brelm
