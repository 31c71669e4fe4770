#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/containers/ActorCampStrategyContainer.h"
#include "actors/containers/ActorMonsterContainer.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/containers/CommonActorContainer.h"
#include "actors/containers/LockStepActorContainer.h"
#include "actors/containers/NPCActorContainer.h"
#include "actors/containers/TypedActorContainers.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/states/StateEvents.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/display/ShowOptimizeSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/damage/Blow.h"
#include "combat/damage/FilterType.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"

// What the rest of the game asks the registry.

namespace brelm {
namespace {

using Actors = GameActorMgr::Actors;

const Actors kNoActors;

bool isCardCompete() { return CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE); }

template <class Test>
Actors actorsWhere(Actors actors, Test test) {
  actors.removeIf([&](SceneActor* actor) { return !test(*actor); });
  return actors;
}

bool isNpc(const SceneActor& actor) { return actor.GetSceneActorType() == ActorType::NPC; }
int qualityOf(const SceneActor& actor) { return actor.GetMonsterData() ? actor.GetMonsterData()->m_quality : -1; }

bool isOfMapGroup(const SceneActor& actor, int mapGroupId) {
  return actor.GetMonsterData() && actor.GetMonsterData()->m_miniMapGroup == mapGroupId;
}

/// On the side of any player: where players fight each other, each is green to himself and red to the others.
bool isOnPlayersSide(const SceneActor& actor) {
  const CampType camp = actor.attrCompCamp();
  return camp == CampType::GreenCamp || (camp == CampType::RedCamp && LockStepRoles::AreCampsRelative());
}

bool passesFilter(const SceneActor& target, int filter, VInt armorBreak) {
  if (!target.attributeComponent) return false;
  const CreatuerShape shape = target.attributeComponent->shape();
  return !(
      (filter & FilterType::PassNoHard && target.isNotNeedHard()) ||
      (filter & FilterType::PassSuperArmor && armorBreak < target.attributeComponent->m_totalSuperArmorDefense()) ||
      (filter & FilterType::PassSmall && shape == CreatuerShape::Small) ||
      (filter & FilterType::PassMiddle && shape == CreatuerShape::Middle) ||
      (filter & FilterType::PassLarge && shape == CreatuerShape::Large));
}

}  // namespace

// ---- Finding one actor

BaseSceneActor* GameActorMgr::GetActorByID(int64_t serialID) const {
  return commonActorContainer->GetActorByID(serialID);
}

BaseSceneActor* GameActorMgr::GetActorByGameObject(const Ptr<SceneObject>& go) const {
  return commonActorContainer->GetActorByGameObject(go);
}

BaseSceneActor* GameActorMgr::GetLockStepActorByUniqueID(int64_t uniqueID) const {
  return lockStepActorContainer->GetLockStepActorByUniqueID(uniqueID);
}

const OrderedMap<int64_t, BaseSceneActor*>& GameActorMgr::GetSceneActorAllPlayer() const {
  return commonActorContainer->GetAllActors();
}

SceneActor* GameActorMgr::SearchActor(int mapGroupId, float dist) const {
  for (SceneActor* actor : GetAllActors()) {
    // At 0 the distance has not been measured yet.
    if (actor->m_DistHeroSq > 0 && actor->m_DistHeroSq <= dist * dist && isOfMapGroup(*actor, mapGroupId) &&
        actor->CanExecuteLogic())
      return actor;
  }
  return nullptr;
}

BaseSceneActor* GameActorMgr::GetMonsterAround(float distance, const List<int>* idList,
                                               const List<int>& typeList) const {
  return actorViewSightContainer->GetMonsterAround(distance, idList, typeList);
}

// ---- Relations

bool GameActorMgr::CheckIsFriend(const SceneActor* actor, const SceneActor* target, bool includeSelf) const {
  return actor && target && !isCardCompete() && actor->attrCompCamp() == target->attrCompCamp() &&
         (includeSelf || actor != target);
}

bool GameActorMgr::CheckIsEnemy(const SceneActor* targetA, const SceneActor* targetB, bool includeDeath) const {
  if (!targetA || !targetB) return false;
  if (isCardCompete()) {
    const auto* card = dynamic_cast<const CardActor*>(targetA);
    return card ? CardCompeteTeamMgr::Instance()->GetTargetByRid(card->Rid()) == targetB
                : targetB->GetSceneActorType() == ActorType::Player;
  }
  if (!targetA->GetCreatureData() || !targetB->GetCreatureData()) return false;
  if (!includeDeath && targetA->IsDead() && targetB->IsDead()) return false;
  const CampType a = targetA->attrCompCamp(), b = targetB->attrCompCamp();
  return a != b && a != CampType::WhiteCamp && b != CampType::WhiteCamp;
}

bool GameActorMgr::CheckIsEnemy(const SceneActor* target) const {
  SceneActor* hero = GetHero();
  if (!hero || !target) return false;
  if (isCardCompete()) return CardCompeteTeamMgr::Instance()->CheckIsEnemy(hero, const_cast<SceneActor*>(target), true);
  return CheckIsEnemy(hero, target, false);
}

bool GameActorMgr::CheckIsEnemyByCampType(const SceneActor* actor) const {
  if (!actor) return false;
  if (GetHero() && !isCardCompete()) return IsPreyOf(*GetHero(), *actor);
  return actor->attrCompCamp() == CampType::RedCamp || CheckIsEnemy(actor);
}

bool GameActorMgr::IsOnSideOf(const SceneActor& actor, const SceneActor& other) const {
  return isCardCompete() ? &other == &actor || GetFriends(&actor).contains(const_cast<SceneActor*>(&other))
                         : other.attrCompCamp() == actor.attrCompCamp();
}

bool GameActorMgr::IsPreyOf(const SceneActor& actor, const SceneActor& other) const {
  return isCardCompete() ? CheckIsEnemy(&actor, &other)
                         : GetAttackEnemyCampByCamp(actor.attrCompCamp()).contains(other.attrCompCamp());
}

bool GameActorMgr::CheckHitTeamType(const SceneActor* actor, const SceneActor* target, HitTeamType hitTeamType) const {
  if (hitTeamType == HitTeamType::Enemy) return CheckIsEnemy(actor, target, true);
  return CheckIsFriend(actor, target, hitTeamType == HitTeamType::FriendAndSelf);
}

// ---- Targets

Actors& GameActorMgr::GetCanAttackEnemys(const SceneActor* sceneActor, const VRect& rect, Actors& list,
                                         HitTeamType hitTeamType, Actors* untouchable) const {
  list.clear();
  for (BaseSceneActor* found : MapDatas::Instance()->QueryMapActors(rect)) {
    auto* target = dynamic_cast<SceneActor*>(found);
    if (!target || !target->CanExecuteLogic() || !target->attributeComponent ||
        !CheckHitTeamType(sceneActor, target, hitTeamType))
      continue;
    if (Blow::VerdictOnState(*target) == BlowVerdict::Hits) {
      list.add(target);
    } else if (untouchable) {
      untouchable->add(target);
    }
  }
  return list;
}

Actors GameActorMgr::GetTargetList(const SceneActor* actor, const Actors& list, int filterType, bool checkEnemy) const {
  Actors targets;
  if (!actor || !actor->attributeComponent) return targets;
  const VInt armorBreak =
      actor->attributeComponent->m_superArmorBreakAdd() + actor->attributeComponent->m_nSkillSuperArmorLevel();
  for (SceneActor* target : list) {
    if (target && (!checkEnemy || CheckIsEnemy(actor, target, false)) && passesFilter(*target, filterType, armorBreak))
      targets.add(target);
  }
  if (filterType & FilterType::Single && !targets.empty()) return {GetBestQualifiedActor(actor, targets, filterType)};
  return targets;
}

SceneActor* GameActorMgr::GetBestQualifiedActor(const SceneActor* actor, const Actors& list, int filterType) {
  const auto distanceOf = [&](const SceneActor* other) {
    return VInt3::DistanceSqr2D(actor->GetLogicPosition(), other->GetLogicPosition());
  };
  SceneActor* best = nullptr;
  for (SceneActor* other : list) {
    if (best && filterType & FilterType::SortByQuality && qualityOf(*other) < qualityOf(*best)) continue;
    if (best && filterType & FilterType::SortByDistance && distanceOf(other) >= distanceOf(best)) continue;
    best = other;
  }
  return best;
}

// ---- Camps and teams

const Actors& GameActorMgr::GetFriends(const SceneActor* actor) const {
  if (!actor) return kNoActors;
  return isCardCompete() ? cardCompeteCampStrategyContainer->GetFriends(actor) : GetFriends(actor->attrCompCamp());
}

const Actors& GameActorMgr::GetFriends(CampType campType) const {
  return isCardCompete() ? kNoActors : actorCampStrategyContainer->GetFriends(campType);
}

const Actors& GameActorMgr::GetEnemys(const SceneActor* actor) const {
  if (isCardCompete()) return cardCompeteCampStrategyContainer->GetEnemys(actor);
  return actor ? GetEnemys(actor->attrCompCamp()) : kNoActors;
}

const Actors& GameActorMgr::GetEnemys(CampType campType) const {
  return isCardCompete() ? cardCompeteCampStrategyContainer->GetEnemys(campType)
                         : actorCampStrategyContainer->GetEnemys(campType);
}

const Actors& GameActorMgr::GetAllEnemys(const SceneActor* actor) const {
  return !actor || isCardCompete() ? GetEnemys(actor) : actorCampStrategyContainer->GetAllEnemys(actor->attrCompCamp());
}

const List<CampType>& GameActorMgr::GetAttackEnemyCampByCamp(CampType campType) const {
  // Where teams decide, no camp attacks another: all are like the neutral one.
  return ActorCampStrategyContainer::GetAttackEnemyCampByCamp(isCardCompete() ? CampType::WhiteCamp : campType);
}

Actors GameActorMgr::GetSceneActorByCampAndShape(const SceneActor* actor, int shape) const {
  return actorsWhere(isCardCompete() ? GetEnemys(actor) : GetFriends(actor), [&](const SceneActor& other) {
    return other.attributeComponent && static_cast<int>(other.attributeComponent->shape()) == shape;
  });
}

Actors GameActorMgr::GetAllActors() const { return actorCampStrategyContainer->GetAllActors(); }

Actors GameActorMgr::GetEnemysByMonsterID(CampType campType, int monsterID) const {
  if (campType == CampType::WhiteCamp) return {};
  return actorsWhere(GetAllActors(), [&](const SceneActor& actor) {
    return isNpc(actor) && actor.attrCompCamp() != campType && actor.attrCompCamp() != CampType::WhiteCamp &&
           actor.GetMonsterData() && actor.GetMonsterData()->m_ID == monsterID;
  });
}

Actors GameActorMgr::GetAllBossEnemys(CampType campType) const {
  if (campType == CampType::WhiteCamp) return {};
  return actorsWhere(GetAllActors(), [](const SceneActor& actor) {
    const int quality = qualityOf(actor);
    return isNpc(actor) && (quality == Constants::BOSS_MIN_QUALITY || quality == Constants::ELITE_MIN_QULITY);
  });
}

Actors GameActorMgr::GetAssistNPC(CampType campType) const {
  return actorsWhere(actorCampStrategyContainer->GetFriends(campType),
                     [](const SceneActor& actor) { return actor.GetSceneActorType() != ActorType::Player; });
}

int GameActorMgr::SearchActorNum(int mapGroupId) const {
  return actorsWhere(GetAllActors(), [&](const SceneActor& actor) { return isOfMapGroup(actor, mapGroupId); }).count();
}

void GameActorMgr::ChangeActorCamp(SceneActor* actor, CampType oldCamp, CampType newCamp) {
  actorCampStrategyContainer->ChangeActorCamp(actor, oldCamp, newCamp);
}

void GameActorMgr::HandleEnemyList(bool insert, CampType campType, SceneActor* actor) {
  if (insert) return actorCampStrategyContainer->InsertEnemyCampList(campType, actor);
  actorCampStrategyContainer->RemoveEnemyCampList(campType, actor);
}

void GameActorMgr::CheckMonsterCollapseState(int mapGroupId, float distSq) {
  // In a lockstep battle every client has another hero, so there any player's card counts.
  const auto isNear = [distSq](const SceneActor& actor) {
    if (!LockStep::IsOn()) return actor.m_DistHeroSq <= distSq;
    return std::ranges::any_of(BattleTeamMgr::Instance()->GetAllPlayerMainCards(), [&](const CardActor* card) {
      const VInt3 way = card->GetLogicPosition() - actor.GetLogicPosition();
      return way.x * way.x + way.z * way.z <= VInt(distSq);
    });
  };
  const Actors routed = actorsWhere(GetAllActors(), [&](const SceneActor& actor) {
    if (!isNpc(actor)) return false;
    if (mapGroupId == 0) return !isOnPlayersSide(actor) && qualityOf(actor) < Constants::ELITE_MIN_QULITY;
    return isOfMapGroup(actor, mapGroupId) && !actor.IsDead() && isNear(actor);
  });
  for (SceneActor* actor : routed) actor->TryChangeState(CollapseEvent::Default());
}

// ---- Monsters and bosses

int GameActorMgr::GetSerailID(int monsterId) { return monsterActorContainer->GetSerailID(monsterId); }
const List<int>& GameActorMgr::GetSerialList(int monsterId) const {
  return monsterActorContainer->GetSerialList(monsterId);
}
void GameActorMgr::ClearSerialIDList() { monsterActorContainer->ClearSerialIDList(); }
const Actors& GameActorMgr::GetActorsByMonsterID(int id) const {
  return monsterActorContainer->GetMonsterActorById(id);
}
const Actors& GameActorMgr::GetBuildings() const { return monsterActorContainer->GetBuildings(); }
const OrderedMap<int, int>& GameActorMgr::GetDeadActorsList() const {
  return commonActorContainer->GetDeadActorsList();
}
bool GameActorMgr::CheckMonsterDeathByID(int id) const { return GetDeadActorsList().valueOr(id, 0) > 0; }
SceneActor* GameActorMgr::CurrentTargetBoss() const { return monsterActorContainer->CurrentTargetBoss(); }
void GameActorMgr::SetCurrentTargetBoss(SceneActor* boss) { monsterActorContainer->SetCurrentTargetBoss(boss); }
const Actors& GameActorMgr::GetCurrentBossList() const { return monsterActorContainer->GetBossList(); }
void GameActorMgr::AddCurrentBossList(SceneActor* actor) { monsterActorContainer->AddBossList(actor); }
void GameActorMgr::RemoveCurrentBossList(SceneActor* actor) { monsterActorContainer->RemoveBossList(actor); }

int GameActorMgr::GetMonsterID(int64_t serialID) const {
  const BaseSceneActor* actor = GetActorByID(serialID);
  return actor && actor->GetMonsterData() ? actor->GetMonsterData()->m_ID : -1;
}

const List<CollectionActor*>& GameActorMgr::GetCollectByID(int id) const {
  return collectionActorContainer->GetCollectByID(id);
}

void GameActorMgr::NotifyUIMsgUpdateBossHpByBuff(SceneActor* boss) const {
  if (boss && boss == CurrentTargetBoss()) EventSys::AddEventNow(EEventType::UI_Msg_UpdateBossHPByBuff, boss);
}

void GameActorMgr::RemoveDeadPlayerDataFromAssistNPCReplaceInfo(int64_t serialID) {
  npcActorContainer->RemoveDeadPlayerDataFromAssistNPCReplaceInfo(serialID);
}

// ---- View

const ActorViewLists& GameActorMgr::GetInViewActors() const { return actorViewSightContainer->GetInViewActors(); }
EnumActorViewType GameActorMgr::GetActorViewType(const BaseSceneActor* actor) { return actor->ActorViewEnumType(); }
const ActorManagePolicy& GameActorMgr::GetPolicy(ActorType type) const {
  return actorViewSightContainer->GetPolicy(type);
}
void GameActorMgr::SetScenePolicy(int type, bool isShow) { actorViewSightContainer->SetScenePolicy(type, isShow); }
void GameActorMgr::SetScenePolicy(float sightValue) { actorViewSightContainer->SetScenePolicy(sightValue); }
float GameActorMgr::SectorViewRadius() const { return actorViewSightContainer->SectorViewRadius(); }
int GameActorMgr::GetMaxViewActorNum() { return ShowOptimizeSys::Shared().MaxShowActorNum; }

const List<BaseSceneActor*>& GameActorMgr::GetSceneActorsByViewType(EnumActorViewType type) const {
  return actorViewSightContainer->GetSceneActorsByViewType(type);
}

bool GameActorMgr::CheckHeightDifference(VInt dis) const {
  return actorViewSightContainer->CheckHeightDifference(dis.scalar());
}

void GameActorMgr::ShowSpecifiedActors(const Actors& showList, float time) {
  actorViewSightContainer->ShowSpecifiedActors(showList, time);
}

}  // namespace brelm
