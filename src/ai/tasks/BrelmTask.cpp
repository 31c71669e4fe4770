#include "ai/tasks/BrelmTask.h"

#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/states/MoveState.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/AiWorld.h"
#include "combat/buffs/BuffKinds.h"
#include "core/time/LockStep.h"
#include "engine/trees/StandardTasks.h"
#include "map/collision/GroundQueries.h"
#include "schema/enums/FollowType.h"

namespace brelm::tasks {

MonsterData& TaskSubject::Data() const { return *m_bTree->m_monsterData; }

bool TaskSubject::IsNavigating() const {
  const MoveState* move = MoveState::Of(m_actor);
  return move && move->IsInNavigation();
}

bool TaskSubject::OnlyPressesKeys() const { return m_actor->behaviorComponent->IsLocalPilot(); }

bool TaskSubject::NeedsPlaceInRing() const { return !LockStep::IsOn() && !m_actor->IsFriend(); }

// The monster's data hold these two in thousandths.
VInt TaskSubject::MinVigilantDis() const { return Data().m_minVigilantDis * Constants::VALUE_RATIO_VINT; }
VInt TaskSubject::MaxVigilantDis() const { return Data().m_maxVigilantDis * Constants::VALUE_RATIO_VINT; }

bool TaskSubject::CanWalk(EMoveDirection side, int layerMask) const {
  return Tools::CheckCanMoveByDir(m_actor, side, ActorController::m_maxCollideDisForAI, layerMask);
}

bool TaskSubject::IsWalledOff() const {
  const auto waistOf = [](const SceneActor& actor) { return (actor.GetLogicPosition() + VInt3::up).vec3(); };
  return BrelmTools::IsWallBetween(waistOf(*m_actor), waistOf(*Target()));
}

void TaskSubject::FaceTarget(VInt cosine, VInt speed) const {
  if (Tools::GetForwardDot(m_actor, Target()) >= cosine || !m_actor->moveComponent) return;
  const VInt3 there = Target()->GetLogicPosition();
  m_actor->moveComponent->LookAt({there.x, Position().y, there.z}, speed);
}

namespace {

/// What the standard tasks count with: fixed point, the actors' clock and the battle's chance.
struct BattleNumbers {
  using Number = VInt;
  static SceneActor* ActorOf(TreeAgent& agent) { return static_cast<BrBehaviorTree&>(agent).m_actor; }
  static VInt now(TreeAgent&) { return AiWorld::Now(); }
  static VInt random(TreeAgent& agent, VInt low, VInt high) { return Tools::GetRandom(ActorOf(agent), low, high); }
  static int random(TreeAgent& agent, int low, int high) { return Tools::GetRandom(ActorOf(agent), low, high); }
  static float toFloat(VInt value) { return value.scalar(); }
  static VInt fromFloat(float value) { return VInt(value); }
};

template <class Base>
void registerTaskBase(const char* name) {
  using Task = BrelmTask<Base>;
  TypeBuilder<Task>(name).template base<Base>().property("m_actor", &Task::Actor).property("m_bTree", &Task::Agent);
}

/// Scripts may know it already.
template <class Enum>
void registerWords(const char* name, std::initializer_list<const char*> members) {
  if (!TypeRegistry::find<Enum>()) registerEnum<Enum>(name, members);
}

void registerWordsOfTrees() {
  registerWords<EAIStateType>(
      "EAIStateType", {"AS_None",      "AS_StandBy",    "AS_MoveToPosition", "AS_AttackHero",   "AS_Escape",
                       "AS_IsChating", "AS_FollowHero", "AS_Disapper",       "AS_RandomAnimal", "AS_VictoryAction",
                       "AS_Patrol",    "AS_Activate",   "AS_Shout",          "AS_Vigilant",     "AS_Chasing",
                       "AS_Scatter",   "AS_Collimate",  "AS_Path",           "AS_Block",        "AS_OutOfFight",
                       "AS_Max"});
  registerWords<ChooseType>("ChooseType", {"Self", "Player", "NPC", "Closest", "Enemy", "BuffID", "MonsterID",
                                           "Friend_Closest", "Friend_HP_Lowest", "Friend_HP_Highst"});
  registerWords<SearchTargetType>(
      "SearchTargetType", {"None", "Player", "MonsterID", "Building", "Elite", "Monster", "Collection", "Coordinate",
                           "AutoLock", "SelfHero", "TeamLeaderTarget"});
  registerWords<TriggerType>("TriggerType",
                             {"None", "Player", "Friend", "Enemy", "FriendPlayer", "EnemyPlayer", "EveryOne"});
  registerWords<Operation>(
      "Operation", {"LessThan", "LessThanOrEqualTo", "EqualTo", "NotEqualTo", "GreaterThanOrEqualTo", "GreaterThan"});
  registerWords<ScopeType>("ScopeType", {"None", "Rectangle", "Sector", "Circle", "Target"});
  registerWords<FollowType>("FollowType", {"None", "TeamLeader"});
  registerWords<CampType>("CampType",
                          {"RedCamp", "BlueCamp", "GreenCamp", "BlackCamp", "WhiteCamp", "DragonCamp", "Num"});
  registerWords<BuffTargetType>(
      "BuffTargetType",
      {"BTT_None", "BTT_Self", "BTT_Enemy", "BTT_Friends", "BTT_AllCreature", "BTT_FriendsExcludeSelf",
       "BTT_MeleeMonster", "BTT_EliteMeleeMonster", "BTT_BossMonster", "BTT_MeleeFriends", "BTT_EliteMeleeFriends",
       "BTT_BossFriends", "BTT_Wei", "BTT_Shu", "BTT_Wu", "BTT_Jin", "BTT_Qun", "BTT_Num"});

  TypeBuilder<RealStateType> states("RealStateType");
  states.constant("None", RealStateType::None);
  int bit = 0;
  for (const char* state : {"Idle", "Move", "Skill", "Damage", "Dead", "Appear", "UnControl", "Victory", "Revive",
                            "Zipline", "Fail", "Sightseeing", "Collapse", "Climb", "Block", "RollUp", "Jump"})
    states.constant(state, static_cast<RealStateType>(1 << bit++));
}

}  // namespace

void registerTasks() {
  registerWordsOfTrees();
  registerStandardTasks<BattleNumbers>();
  registerTreeVariable<ChooseType>("tasks.SharedChooseType");
  registerTaskBase<TreeTask>("tasks.BrelmAction");
  registerTaskBase<TreeConditional>("tasks.BrelmConditional");
  registerTaskBase<TreeComposite>("tasks.BrelmComposite");

  registerChaseTasks();
  registerCheckTasks();
  registerCombatTasks();
  registerGuardTasks();
  registerPatrolTasks();
  registerPresentationTasks();
  registerScriptTasks();
  registerTargetTasks();
}

}  // namespace brelm::tasks
