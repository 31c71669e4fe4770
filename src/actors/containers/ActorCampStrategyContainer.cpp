#include "actors/containers/ActorCampStrategyContainer.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/kinds/CardActor.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/time/LockStep.h"

namespace brelm {
namespace {

constexpr std::array kCamps{CampType::RedCamp,   CampType::BlueCamp,  CampType::GreenCamp,
                            CampType::BlackCamp, CampType::WhiteCamp, CampType::DragonCamp};

bool isCamp(CampType camp) { return camp >= CampType::RedCamp && camp < CampType::Num; }
uint8_t flagOf(CampType camp) { return static_cast<uint8_t>(1 << static_cast<int>(camp)); }
bool isInPool(const SceneActor& actor) { return actor.GetState() == EnumActorState::EAS_HasDestory; }

}  // namespace

const List<CampType>& ActorCampStrategyContainer::GetAttackEnemyCampByCamp(CampType campType) {
  using enum CampType;
  static const ByCamp<List<CampType>> kAttacks{{{
      /* red    */ {GreenCamp, DragonCamp},
      /* blue   */ {GreenCamp, RedCamp},
      /* green  */ {RedCamp, BlackCamp, DragonCamp},
      /* black  */ {},
      /* white  */ {},
      /* dragon */ {GreenCamp, RedCamp},
  }}};
  // Where every player is green to himself and red to the others, both sides attack the same.
  static const List<CampType> kAttackedByRed{GreenCamp, BlackCamp, DragonCamp};
  return campType == RedCamp && LockStepRoles::AreCampsRelative() ? kAttackedByRed : kAttacks[campType];
}

void ActorCampStrategyContainer::AddCampSceneActor(SceneActor* actor) {
  if (actor) ChangeActorCamp(actor, actor->attrCompCamp(), actor->attrCompCamp());
}

void ActorCampStrategyContainer::RemoveCampSceneActor(SceneActor* actor) {
  for (const CampType camp : kCamps) {
    LeaveEnemyList(camp, actor);
    Leave(camp, actor);
  }
}

void ActorCampStrategyContainer::ChangeActorCamp(SceneActor* actor, CampType /*oldCamp*/, CampType newCamp) {
  // Its flags know better than the caller where the actor is. One that is still being made is filed when it is done.
  RemoveCampSceneActor(actor);
  if (isInPool(*actor) || !isCamp(newCamp)) return;
  InsertEnemyCampList(newCamp, actor);
  Join(newCamp, actor);
}

void ActorCampStrategyContainer::InsertEnemyCampList(CampType campType, SceneActor* actor) {
  if (isInPool(*actor) || actor->GetSceneActorType() == ActorType::Drop) return;
  if (actor->attributeComponent && actor->attributeComponent->IgnoreDamage) return;
  for (const CampType attacker : kCamps) {
    if ((actor->m_attackedCampFlag & flagOf(attacker)) || !GetAttackEnemyCampByCamp(attacker).contains(campType))
      continue;
    actor->m_attackedCampFlag |= flagOf(attacker);
    InsertActorToList(m_campEnemyActors[attacker], actor);
  }
}

void ActorCampStrategyContainer::RemoveEnemyCampList(CampType campType, SceneActor* actor) {
  for (const CampType attacker : kCamps) {
    if (GetAttackEnemyCampByCamp(attacker).contains(campType)) LeaveEnemyList(attacker, actor);
  }
}

void ActorCampStrategyContainer::Join(CampType campType, SceneActor* actor) {
  actor->m_campFlag |= flagOf(campType);
  InsertActorToList(m_campSceneActor[campType], actor);
}

void ActorCampStrategyContainer::Leave(CampType campType, SceneActor* actor) {
  if (!(actor->m_campFlag & flagOf(campType))) return;
  actor->m_campFlag &= ~flagOf(campType);
  RemoveActorFromList(m_campSceneActor[campType], actor);
  // Only marked: somebody may be walking one of them.
  for (AllEnemys& cached : m_allEnemys) cached.frame = -1;
}

void ActorCampStrategyContainer::LeaveEnemyList(CampType attacker, SceneActor* actor) {
  if (!(actor->m_attackedCampFlag & flagOf(attacker))) return;
  actor->m_attackedCampFlag &= ~flagOf(attacker);
  RemoveActorFromList(m_campEnemyActors[attacker], actor);
}

const ActorCampStrategyContainer::Actors& ActorCampStrategyContainer::GetAllEnemys(CampType campType) {
  AllEnemys& cached = m_allEnemys[campType];
  const int frame = LockStep::Frame();
  if (cached.frame != frame || frame < 0) {
    cached.frame = frame;
    cached.actors.clear();
    for (const CampType camp : GetAttackEnemyCampByCamp(campType)) cached.actors.addRange(m_campSceneActor[camp]);
  }
  return cached.actors;
}

ActorCampStrategyContainer::Actors ActorCampStrategyContainer::GetAllActors() const {
  Actors all;
  for (const Actors& members : m_campSceneActor) all.addRange(members);
  // Not camp by camp: the clients of a battle between players name the camps differently.
  if (LockStep::IsOn()) std::ranges::stable_sort(all, {}, &SceneActor::m_uniqueID);
  return all;
}

void ActorCampStrategyContainer::Clear() { m_allEnemys = {}; }

void ActorCampStrategyContainer::Dispose() {
  Clear();
  m_campSceneActor = {};
  m_campEnemyActors = {};
}

// ---- Card-compete maps

const CardCompeteCampStrategyContainer::Actors& CardCompeteCampStrategyContainer::GetEnemys(const SceneActor* actor) {
  m_tmpActorList.clear();
  if (const auto* card = dynamic_cast<const CardActor*>(actor)) {
    if (SceneActor* target = CardCompeteTeamMgr::Instance()->GetTargetByRid(card->Rid())) m_tmpActorList.add(target);
  } else {
    for (CardActor* mainCard : BattleTeamMgr::Instance()->GetAllPlayerMainCards()) m_tmpActorList.add(mainCard);
  }
  return m_tmpActorList;
}

const CardCompeteCampStrategyContainer::Actors& CardCompeteCampStrategyContainer::GetEnemys(CampType campType) {
  if (campType != CampType::GreenCamp) return GetEnemys(nullptr);
  if (const CardActor* hero = GameActorMgr::Instance()->GetHeroPlayer()) return GetEnemys(hero);
  m_tmpActorList.clear();
  return m_tmpActorList;
}

const CardCompeteCampStrategyContainer::Actors& CardCompeteCampStrategyContainer::GetFriends(const SceneActor* actor) {
  m_tmpActorList.clear();
  return CardCompeteTeamMgr::Instance()->GetTeamMemberByActor(const_cast<SceneActor*>(actor), m_tmpActorList);
}

}  // namespace brelm
