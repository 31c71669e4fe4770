#include "battle/triggers/conditions/ActorConditions.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorTaskGuideComponet.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/agent/BehaviorSign.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/triggers/BaseSceneTrigger.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "engine/base/SharedLogic.h"
#include "lua/calls/PvpCalls.h"
#include "schema/enums/PointType.h"

namespace brelm {

namespace {

constexpr int kTheHero = -1;

/// Clients of a lockstep battle do not agree on who that is.
SceneActor* heroUnlessLockStep() { return Fight::IsLockStep() ? nullptr : Fight::Hero(); }

/// Without the copies that play an entrance.
List<SceneActor*> realMonsters(int monsterID) {
  List<SceneActor*> monsters = Fight::Monsters(monsterID);
  monsters.removeIf([](const SceneActor* monster) { return monster->pointType() == PointType::PT_BossCome; });
  return monsters;
}

bool standsBy(const SceneActor* monster) {
  return !(monster->behaviorComponent && monster->behaviorComponent->EnableAI()) &&
         monster->attrCompCamp() == CampType::WhiteCamp;
}

VInt perCent(int number) { return VInt(number) / VInt(100); }

}  // namespace

bool CheckActorInSightCondition::Holds(const Question& q) {
  return Fight::IsMonster(argAs<SceneActor>(q.param1), q.Number(0));
}

bool ActorIsMonsterCondition::Holds(const Question& q) {
  if (!q.HasEvent()) return !Fight::Monsters(q.Number(0)).empty();
  return Fight::IsMonster(argAs<NPCActor>(q.param1), q.Number(0)) ||
         Fight::IsMonster(argAs<CardActor>(q.param1), q.Number(0));
}

bool ActorIsNPCCondition::Holds(const Question& q) {
  const int id = q.Number(0);
  if (!q.HasEvent()) return id == 0 || Fight::Actors().CheckMonsterDeathByID(id);
  const auto* dead = argAs<NPCActor>(q.param1);
  return dead && dead->pointType() == PointType::PT_NPC && (id == 0 || Fight::IsMonster(dead, id));
}

bool CheckMonsterHPCondition::Holds(const Question& q) {
  const auto comparison = static_cast<Operation>(q.Number(2, static_cast<int>(Operation::LessThanOrEqualTo)));
  const auto matches = [&](const SceneActor* actor) {
    return actor && ActorBehaviorTools::Compare(actor->HPRatio(), perCent(q.Number(1)), comparison);
  };
  if (q.Number(0) == kTheHero) return matches(heroUnlessLockStep());
  const List<SceneActor*> monsters = realMonsters(q.Number(0));
  if (!monsters.empty()) return std::ranges::any_of(monsters, matches);
  return comparison <= Operation::LessThanOrEqualTo && Fight::Actors().CheckMonsterDeathByID(q.Number(0));
}

bool CheckMonsterState::Holds(const Question& q) {
  if (q.config.Is(SceneTriggerConditionType::MonsterAlive))
    return std::ranges::any_of(realMonsters(q.Number(0)), Fight::IsAlive) &&
           std::ranges::none_of(Fight::Monsters(q.Number(1)), Fight::IsAlive);
  if (q.config.Is(SceneTriggerConditionType::MonsterFinishPatrol)) {
    const List<SceneActor*> monsters = Fight::Monsters(q.Number(0));
    return !monsters.empty() && std::ranges::all_of(monsters, [](const SceneActor* one) {
      return one->GetMonsterData()->m_patrolType == 0;
    });
  }
  List<SceneActor*> monsters;
  for (const int id : q.config.NumParam) {
    if (id != 0) monsters.addRange(Fight::Monsters(id));
  }
  return !monsters.empty() && std::ranges::all_of(monsters, standsBy);
}

bool CheckNonexistBuffByIDCondition::Holds(const Question& q) {
  return std::ranges::none_of(Fight::Actors().GetAllActors(), [&](const SceneActor* actor) {
    return Fight::IsAlive(actor) && actor->buffComponent && actor->buffComponent->GetCurBuffById(q.Number(0));
  });
}

bool CheckActorDistanceCondition::Holds(const Question& q) {
  if (!q.MayAskAboutOwnPlayer()) return false;
  if (isOnMap(MapKind::EXPERIENCEFIGHT) && CSCallLua::IsInSkillGuide()) return false;
  const auto* monster = argAs<SceneActor>(q.param1);
  const float distance = q.Number(1) * 0.001f;
  return Fight::IsMonster(monster, q.Number(0)) && monster->m_DistHeroSq <= distance * distance;
}

bool CheckBuffNumCondition::Holds(const Question& q) {
  const auto* actor = argAs<SceneActor>(q.param1);
  if (!actor || !actor->buffComponent) return false;
  if (q.Number(0) == kTheHero ? actor != heroUnlessLockStep() : !Fight::IsMonster(actor, q.Number(0))) return false;
  const auto buffs = actor->buffComponent->GetAllBuffById(q.Number(1));
  const int count = buffs.count() == 1 ? buffs[0]->m_buffStackCount() : buffs.count();
  return ActorBehaviorTools::Compare(count, q.Number(2), static_cast<Operation>(q.Number(3)));
}

bool CheckAIHasSignCondition::Holds(const Question& q) {
  const SceneActor* monster = ActorBehaviorTools::GetActorByMonsterID(q.Number(0));
  BrBehaviorTree* agent = monster && monster->behaviorComponent ? monster->behaviorComponent->AIAgent() : nullptr;
  return agent && agent->BehaviorSignFunc().CurrentAISign().contains(q.Number(1));
}

bool CheckAIEnable::Holds(const Question& q) { return Fight::Actors().EnableAI == (q.Number(0) == 1); }

bool CheckFuideArrowStateCondition::Holds(const Question& q) {
  if (!q.MayAskAboutOwnPlayer()) return false;
  const SharedLogic::ForTheView onlyShown;
  const Ptr<ActorTaskGuideComponet> guide = Fight::Hero() ? Fight::Hero()->taskGuideComponent : nullptr;
  return guide && (guide->NavArrowEnable() && guide->NavEndPosID() == q.Number(1)) == (q.Number(0) == 1);
}

bool CheckPeerlessCondition::Holds(const Question& q) {
  if (!q.MayAskAboutOwnPlayer()) return false;
  const SharedLogic::ForTheView onlyShown;
  const CardActor* hero = Fight::Actors().GetHeroPlayer();
  return (hero ? hero->GetRageProcess() : 0) >= q.Number(0);
}

bool CheckBossPAValueCondition::Holds(const Question& q) {
  const auto* boss = argAs<SceneActor>(q.param1);
  return Fight::IsMonster(boss, q.Number(0)) && boss->PABodyValueRatio() <= VInt(q.Number(1) / 100);
}

bool CheckActorBlockValueCondition::Holds(const Question& q) {
  if (!q.MayAskAboutOwnPlayer()) return false;
  const Box* value = argAs<Box>(q.param1);
  const int limit = q.Number(0) / 100;
  return value && value->isNumber() && value->toDouble() <= limit;
}

bool CheckTeamCardHPCondition::Holds(const Question& q) {
  if (!q.MayAskAboutOwnPlayer()) return false;
  const SharedLogic::ForTheView onlyShown;
  constexpr int kAllCards = -1;
  List<CardActor*> cards = BattleTeamMgr::Instance()->GetFightCards();
  if (q.Number(0) != kAllCards) cards.removeIf([&](const CardActor* card) { return card->m_cardID != q.Number(0); });
  VInt sum;
  for (const CardActor* card : cards) sum += card->HPRatio();
  return !cards.empty() && sum / VInt(cards.count()) < perCent(q.Number(1));
}

}  // namespace brelm
