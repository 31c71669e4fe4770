// One battle, played by the first player's client and then by a second one that is unlike it: slower, and told other
// things. Content that goes by what one client alone knows parts them.
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiWorld.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/Fight.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/SceneTriggerConfig.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "combat/skills/SkillKey.h"
#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "core/systems/SystemManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/SharedLogic.h"
#include "engine/data/Yaml.h"
#include "engine/scene/Request.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/trees/TreeRuntime.h"
#include "engine/trees/TreeTemplate.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepStage.h"
#include "net/lockstep/actions/LockStepAction.h"
#include "schema/tables/scene_triggers.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"
#include "view/input/WidgetTouch.h"

namespace brelm {
namespace {

/// The battle as one client sees it.
struct Side : Object {
  explicit Side(LockStepStage& client) : client(client) {}

  bool isSecond() const { return client.isSecondPlayer; }
  static CardActor* card(int64_t rid) { return BattleTeamMgr::Instance()->GetMainCard(rid); }
  static CardActor* first() { return card(LockStepStage::kOwnRid); }
  static CardActor* second() { return card(LockStepStage::kOtherRid); }

  static Ptr<ReqMapItem> point(PointType type, int id, const Vector3& fromFirst) {
    static int lastUid = 500;
    const auto made = make<ReqMapItem>();
    made->m_pointType = static_cast<int>(type);
    made->m_id = id, made->m_uid = ++lastUid;
    made->m_level = made->m_pass = made->m_batch = 1;
    made->m_areaRedius = 12, made->m_visionField = 14, made->m_chaseField = 40;
    made->m_position = make<ReqVector3>(first()->GetLogicPosition().vec3() + fromFirst);
    made->m_rotation = make<ReqVector3>(0, 180, 0);
    made->m_scale = make<ReqVector3>(Vector3::one);
    return made;
  }
  SceneActor* call(int id, const Vector3& fromFirst, int camp = 0) {
    const auto place = point(PointType::PT_Monster, id, fromFirst);
    place->m_camp = camp;
    SceneActor* monster = GameActorMgrHelper::Instance()->InitNewMonster(place);
    monsters.add(monster);
    return monster;
  }
  /// In the place of the monster's own tree.
  static void give(SceneActor* monster, const std::string& root) {
    static int lastKey = 9000;
    const int key = ++lastKey;
    TreeRuntime& runtime = TreeRuntime::get();
    runtime.preload(TreeTemplate::read(parseYaml("tree: test\nroot: " + root, "test")), key, false);
    BrBehaviorTree& agent = *AiWorld::AgentOf(monster);
    runtime.disable(agent);
    agent.treeKey = monster->behaviorComponent->AINumber = key;
    monster->behaviorComponent->OnStartBehavior();
  }

  /// As the server's frame brings it.
  static void act(int64_t rid, LockStepActionType type, const LockStepData& wish) {
    LockStepAction& action = *LockStepManager::Instance()->GetAction(type);
    const Ptr<FrameSyncItem> item = action.GetActionString(wish, type)->frameSync;
    item->rid = rid;
    action.RefreshAction({LockStepStage::ranFrame(), item}, LockStepStage::ranFrame());
  }
  static void run(int64_t rid) {
    act(rid, LockStepActionType::ePlayer_MoveDir,
        LockStepMoveDirData(Vector3::forward, card(rid)->GetLogicPosition().vec3(), true));
  }
  static void stop(int64_t rid) { act(rid, LockStepActionType::ePlayer_MoveDir, LockStepMoveDirData::Stop()); }

  void Look(const VInt&) {
    const int frame = LockStepStage::ranFrame();
    if (frame < kBegin) return;
    if (play) play(*this, frame - kBegin);
    std::string& line = seen[frame];
    List<LifePtr<SceneActor>> actors = monsters;
    for (CardActor* one : BattleTeamMgr::Instance()->GetAllPlayerMainCards()) actors.add(one);
    for (const LifePtr<SceneActor>& actor : actors) {
      if (!actor) continue;
      const VInt3 place = actor->GetLogicPosition();
      const bool isWalkingCard = actor->m_isPlayer() && actor->StateType == ActorStateType::Move;
      line += concat(actor->m_uniqueID, " at ", place.x.i, ",", place.y.i, ",", place.z.i, " in ",
                     isWalkingCard ? ActorStateType::Idle : actor->StateType, " with ", actor->CurrentHP().i, " buffs ",
                     actor->buffComponent ? actor->buffComponent->BuffList().count() : 0, "\n");
    }
    line += concat(notes, " draws ", RandomMgr::Instance()->GetRandomSeed());
  }

  static constexpr int kBegin = 40;
  LockStepStage& client;
  std::function<void(Side&, int)> play;
  List<LifePtr<SceneActor>> monsters;
  /// What else must be alike.
  std::string notes;
  std::map<int, std::string> seen;
};

struct Battle {
  const char* name;
  int map;
  /// In the logic of each frame from the beginning on, by both clients.
  std::function<void(Side&, int frame)> play;
  int frames = 170;
  /// Rows by their table.
  std::map<std::string, std::string> rows = {};
  /// Runs after the login.
  const char* script = "";
};
void PrintTo(const Battle& battle, std::ostream* out) { *out << battle.name; }

std::map<int, std::string> watch(const Battle& battle, bool isSecond) {
  LockStepStage client;
  client.map = battle.map;
  client.isSecondPlayer = isSecond;
  if (isSecond) client.allowAutoBattle();
  for (const auto& [table, rows] : battle.rows) client.addRows(table, rows);
  client.logIn();
  client.script(battle.script);
  client.connect();
  client.server.relays = false;
  client.framesPerSecond = isSecond ? 12 : 30;
  const auto side = make<Side>(client);
  side->play = battle.play;
  SystemManager::Instance()->RegisterUpdateLogic(bind(side.raw(), &Side::Look));
  client.admitPlayers();
  client.tick(Side::kBegin + battle.frames);
  SystemManager::Instance()->UnRegisterUpdateLogic(bind(side.raw(), &Side::Look));
  return side->seen;
}

class BothSides : public testing::TestWithParam<Battle> {};

TEST_P(BothSides, SeeTheSameFight) {
  const auto truth = watch(GetParam(), false), other = watch(GetParam(), true);
  for (int frame = Side::kBegin; frame < Side::kBegin + GetParam().frames - 5; ++frame) {
    ASSERT_TRUE(truth.contains(frame) && other.contains(frame)) << frame;
    ASSERT_EQ(truth.at(frame), other.at(frame)) << "frame " << frame;
  }
}

constexpr int kDuel = LockStepStage::kArena, kTeam = LockStepStage::kTeamBattle, kBossRoom = 6;
constexpr int kSoldier = LockStepStage::kSoldier, kArmoured = 203;

/// By then a monster has its agent.
constexpr int kAwake = 90;

/// A soldier who does that, and has sign 3 when he has succeeded.
std::function<void(Side&, int)> soldierTries(const std::string& task) {
  return [=](Side& side, int frame) {
    if (frame == 0) side.call(kSoldier, {0, 0, 4});
    if (frame < kAwake) return;
    SceneActor* soldier = side.monsters[0].get();
    if (frame == kAwake)
      side.give(soldier, concat("{Sequence: {children: [", task, ", {AddSign: {addSign: 3, stayTime: -1}}, Idle]}}"));
    side.notes = concat("sign ", AiWorld::AgentOf(soldier)->BehaviorSignFunc().CurrentAISign().contains(3));
  };
}

using Kind = SceneTriggerExecuteType;
using Cue = SceneTriggerConditionType;

void addTrigger(Kind kind, List<int> numbers, List<std::string> texts, Cue cue, List<int> limits,
                const std::string& name = "") {
  static int lastID = 9000;
  const auto row = make<ResSceneTrigger>();
  row->ID = ++lastID;
  row->type = static_cast<int>(kind);
  row->numParam = std::move(numbers);
  row->strParam = std::move(texts);
  row->m_RemoveType = 1;
  const auto condition = make<TriggerCondition>();
  condition->type = static_cast<int>(cue);
  condition->NumParam = std::move(limits);
  condition->StrParam.add(name);
  row->condition = {condition};
  Ptr<SceneTriggerComponent>& triggers = CacheLuaVariable::Shared().m_triggerComponent;
  if (!triggers) {
    const SharedLogic::ForTheView outsideOfTicks;
    triggers = MapDatas::Instance()->AddSceneTriggerComponent(true);
    triggers->Enter();
  }
  const auto place = Side::point(PointType::SceneTriggerId, kSoldier, {0, 0, 4});
  place->m_pass = place->m_batch = -1;
  triggers->AddSceneTrigger(row, place, 0);
}

/// With a trigger of that kind, which waits for nothing.
void trigger(Kind kind, List<int> numbers, List<std::string> texts) {
  addTrigger(kind, std::move(numbers), std::move(texts), Cue::CheckCollider, {777});
  EventSys::AddEventNow(EEventType::SceneTrigger_Collider, box(777), box(Side::first()->m_SerialID));
}

/// Then two soldiers come.
void await(Cue cue, List<int> limits, const std::string& name = "") {
  addTrigger(Kind::CreateMonster, {kSoldier, 2, 3000}, {}, cue, std::move(limits), name);
}
std::string soldiers() { return concat(GameActorMgr::Instance()->GetActorsByMonsterID(kSoldier).count(), " soldiers"); }

/// Part of the scene, and hidden on the second client.
void buildGate(Side& side) {
  const SharedLogic::ForTheView outsideOfTicks;
  const auto gate = SceneObject::create("gate", SceneObject::create("gates")->transform());
  gate->setTag("gate9");
  const Ptr<Animator> own = Side::first()->gameObject()->componentInChildren<Animator>(true);
  gate->addComponent<Animator>()->setController(own->controller());
  gate->transform()->parent()->object()->setActive(!side.isSecond());
}

/// Two soldiers are there, and two come when the gate is open. The second player has had his talk with somebody before
/// it; the map may open one for all.
std::function<void(Side&, int)> wayInByTalk(bool isOfTheMap) {
  return [=](Side& side, int frame) {
    constexpr int kTalk = 7, kBell = 9, kRings = 60, kOver = 150;
    if (frame == 5) buildGate(side);
    if (frame == 8) await(Cue::SceneTrigger_ScenePlayFinish, {}, "victory");
    if (frame == 9 && isOfTheMap) addTrigger(Kind::ScenePlotTrigger, {kTalk}, {}, Cue::CheckCollider, {kBell});
    if (frame == 10) trigger(Kind::EnterDungeonByTalkTrigger, {kTalk, 0, 0}, {"victory", "", "gate9"});
    if (frame == 15 && side.isSecond()) EventSys::AddEventNow(EEventType::NPC_TALK_FINISH, box(kTalk));
    if (frame == kRings) EventSys::AddEventNow(EEventType::SceneTrigger_Collider, box(kBell), box(1));
    side.notes = soldiers();
    if (frame == kRings && isOfTheMap) EXPECT_EQ(side.notes, "2 soldiers");
    if (frame == kOver) EXPECT_EQ(side.notes, "4 soldiers");
  };
}

std::string nameOf(SceneActor* actor) { return actor ? concat(" ", actor->m_uniqueID) : " nobody"; }

/// Deeds of the second player that his own client alone knows of.
template <class Deeds>
void onHisClient(const Side& side, Deeds deeds) {
  const SharedLogic::ForTheView onlyHere;
  if (side.isSecond()) deeds(*Side::second());
}

constexpr int64_t kSecond = LockStepStage::kOtherRid;
constexpr int kBuff = 9501;
/// Ten more points of attack, always or under that condition.
std::map<std::string, std::string> strengthWhen(const std::string& condition) {
  return {{"ResBuffList", concat("- {ID: ", kBuff, ", buffEffect: [", kBuff, "], effectRate: 1000, effecttarget: [1], ",
                                 "Lasttime: -1, condition: [", condition, "]}")},
          {"ResBuffEffectList", concat("- {ID: ", kBuff, ", effectKind: 47, effectChangeType: 1, effectType: [2], ",
                                       "effectValue: [10], duration: -1}")}};
}

/// The second player asks for a sprint, gets it in frame 20 and stops in 40. On his own client he has let go of the
/// stick before.
std::function<void(Side&, int)> sprintUntil(int letsGo) {
  return [=](Side& side, int frame) {
    if (frame == 0) Side::second()->HandleAddTargetBuff({.m_targetActor = Side::second(), .m_buffId = kBuff});
    if (frame == 5) Side::run(kSecond);
    onHisClient(side, [&](CardActor& card) {
      if (frame >= 5 && frame < letsGo) card.m_ActorController->Move(VInt3::forward);
      if (frame == letsGo) card.TryChangeState(IdleEvent::Default());
    });
    if (frame == 20)
      Side::act(kSecond, LockStepActionType::eMonster_Generate,
                LockStepMonsterGenerateData::FullSpeedRun(kSecond, Side::second()->m_cardID));
    if (frame == 40) Side::stop(kSecond);
    side.notes = concat("attack ", Side::second()->GetCreatureData()->m_physicalAttack().i);
  };
}

const Battle kBattles[] = {
    {"ABuffAtTheBeginOfASprint", kTeam, sprintUntil(15), 60, strengthWhen("{type: 21, value: ['1']}")},
    {"ABuffAtTheEndOfASprint", kTeam, sprintUntil(30), 60, strengthWhen("{type: 22, value: ['1']}")},
    {"AGuardInWhichAutoBattleEnds", kTeam,
     [](Side& side, int frame) {
       onHisClient(side, [&](CardActor&) {
         if (frame == 5) AutoBattleSys::Instance()->ChangeAutoBattleState(true);
         if (frame == 20) AutoBattleSys::Instance()->ChangeAutoBattleState(false);
       });
       if (frame == 10) Side::act(kSecond, LockStepActionType::ePlayer_Block, LockStepBlockData(Vector3::zero, true));
     },
     40},
    {"AGuardThatAShotOfTheMapEnds", kTeam,
     [](Side& side, int frame) {
       if (frame == 10) side.act(kSecond, LockStepActionType::ePlayer_Block, LockStepBlockData(Vector3::zero, true));
       if (frame == 20) trigger(Kind::DungeonMoveMainCameraTrigger, {5, 1, 0}, {"", "", ""});
     },
     40},
    {"ACompanionWhomItsPlayerLooksAt",
     kDuel,
     [](Side& side, int frame) {
       CardActor* companion = BattleTeamMgr::Instance()->GetFightCards(kSecond)[1];
       if (frame == 0) side.monsters.add(companion);
       onHisClient(side, [&](CardActor&) {
         if (frame == 30)
           EventSys::AddEventNow(EEventType::UI_Msg_ChangeCameraFollowTarget, box(companion->m_cardID), box(true));
       });
       side.notes = concat("thinks ", companion->UsingAI1());
     },
     150,
     {},
     "function MapManager.IsNumericalPeakednessBattle() return true end"},
    {"APlayerWhoIsBackAndCatchesUp", kTeam,
     [](Side& side, int frame) {
       if (frame == 5) ActorBehaviorTools::PlayerEnableOffLineHosting(kSecond, true);
       onHisClient(side, [&](CardActor&) {
         if (frame == 70) EventSys::AddEventNow(EEventType::UI_Msg_Attack, box(false), box("A"));
         if (frame >= 80) WidgetTouch::Shared().On_JoystickMove(true, Vector2(0, 1));
       });
     },
     120},
    {"APlayerWhoLeavesOnTheRun", kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 4});
       if (frame == 5) Side::run(kSecond);
       if (frame == 30) LockStepManager::Instance()->m_battleField->PlayerQuit(kSecond);
     }},
    {"WhatAutoBattleDoesBesidesPressingKeys", kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 4});
       if (frame < kAwake) return;
       onHisClient(side, [&](CardActor& card) {
         if (frame != kAwake) return;
         AutoBattleSys::Instance()->ChangeAutoBattleState(true);
         Side::give(&card, concat("{Sequence: {children: [{AddOrRemoveBuff: {IsAdd: true, buffID: ", kBuff,
                                  "}}, {BroadcastSign: {scopeType: Circle, targetType: BTT_AllCreature, sign: 3, "
                                  "existTime: 9000, paramX: 9000}}, HasReturnActivePos, FollowCardEnter]}}"));
       });
       side.notes =
           concat("sign ", AiWorld::AgentOf(side.monsters[0].get())->BehaviorSignFunc().CurrentAISign().contains(3));
     },
     120, strengthWhen("")},
    {"AGestureDuringAStagger", kTeam,
     [](Side& side, int frame) {
       if (frame == 10)
         AttackInfoHandle::DoSkillDamage(Side::first()->moveComponent.get(), Side::second()->moveComponent.get(),
                                         Side::second()->GetLogicPosition(),
                                         CAttackedInfo::OfDamageRow(10101, Side::first()->attributeComponent.get()));
       onHisClient(side, [&](CardActor&) {
         if (frame == 16) EventSys::AddEventNow(EEventType::HeroPlayAnim, box("victory"));
       });
     },
     80},
    {"PlacesInTheBossRoom", kBossRoom, nullptr, 20},
    {"SidesInTheBossRoom", kBossRoom,
     [](Side& side, int frame) {
       if (frame == 5) EventSys::AddEventNow(EEventType::OnPVPBattleStart, box(0), box(VInt(100)));
       if (frame == 10)
         CardCompeteTeamMgr::Instance()->OnAttackAction(LockStepStage::kOwnRid, LockStepStage::kOtherRid);
       side.notes = concat("camps ", static_cast<int>(Side::first()->attrCompCamp()),
                           static_cast<int>(Side::second()->attrCompCamp()));
     },
     40},
    {"HowFarMonstersSee", kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 4});
       if (frame > kAwake) side.notes = AiWorld::AgentOf(side.monsters[0].get())->m_maxActiveDis().ToString();
     }},
    {"MonstersWhileOnePlayerPauses", kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 8});
       if (frame == 30 && side.isSecond()) EventSys::AddEventNow(EEventType::GamePause, box(true));
     }},
    {"ATalkThatOnePlayerReadsFaster", kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 4})->SetAIEnable(false);
       if (frame == 10) trigger(Kind::ScenePlotTrigger, {7}, {});
       if (frame == 40 && side.isSecond()) EventSys::AddEventNow(EEventType::NPC_TALK_FINISH, box("7"));
       if (frame == 50) side.monsters[0]->CastSkill(SkillKey::SkillKeyA);
     },
     60},
    {"ATalkAndAMovieThatOnePlayerEndsSooner", kTeam,
     [](Side& side, int frame) {
       if (frame == 5) await(static_cast<Cue>(10019), {7});
       if (frame == 5) await(Cue::SceneTrigger_MoviePlay_Finish, {}, "intro");
       if (frame == 10) trigger(Kind::ScenePlotTrigger, {7}, {});
       if (frame == 10) trigger(Kind::PlayMovieTrigger, {}, {"intro"});
       if (frame == (side.isSecond() ? 20 : 40)) EventSys::AddEventNow(EEventType::NPC_TALK_FINISH, box(7));
       if (frame == (side.isSecond() ? 25 : 30))
         EventSys::AddEventNow(EEventType::SceneTrigger_MoviePlay_Finish, box("intro"));
       side.notes = soldiers();
     },
     60},
    {"AResultThatOnePlayerHoldsUp", kTeam,
     [](Side& side, int frame) {
       if (frame == 5) trigger(Kind::SceneFinishTrigger, {0, 1}, {});
       if (frame == 10 && side.isSecond()) EventSys::AddEventNow(EEventType::Pause_SceneFinishTimerCutdown);
       if (frame > 10) side.notes = concat("to come ", CacheLuaVariable::Shared().m_triggerComponent->AwaitsVictory());
     },
     100},
    {"AShowOfAMonsterThatOneClientIsLoading", kTeam,
     [](Side& side, int frame) {
       if (frame == 0) Request::setLeastFrames(side.isSecond() ? 20 : 1);
       if (frame == 4) await(Cue::SceneTrigger_MonsterPlayFinish, {}, "victory");
       if (frame == 11) side.call(205, {0, 0, 4})->SetAIEnable(false);
       if (frame == 20) trigger(Kind::MonsterPlayAnimTrigger, {0, 205}, {"victory"});
       side.notes = soldiers();
     },
     150},
    {"AGateThatOneClientDoesNotShow", kTeam,
     [](Side& side, int frame) {
       if (frame == 5) buildGate(side);
       if (frame == 8) await(Cue::SceneTrigger_ScenePlayFinish, {}, "victory");
       if (frame == 10) trigger(Kind::ScenePlayAnimTrigger, {0}, {"victory", "", "gate9"});
       side.notes = soldiers();
     },
     120},
    {"AWayInByTheTalkOfOnePlayer", kTeam, wayInByTalk(false), 160},
    {"AWayInByATalkForAll", kTeam, wayInByTalk(true), 160},
    {"WhoIsSafeAfterTheVictory", kDuel,
     [](Side& side, int frame) {
       if (frame == 30) trigger(Kind::StopMonsterDamageTrigger, {0}, {});
       if (frame == 35) EventSys::AddEvent(EEventType::SceneFinish, box(0));
       side.notes = concat("safe ", Side::first()->attributeComponent->IgnoreDamage,
                           Side::second()->attributeComponent->IgnoreDamage);
     },
     50},
    {"ATaskOfOnePlayer",
     kTeam,
     [](Side& side, int frame) {
       if (frame == 5) await(Cue::CheckCollider, {9});
       if (frame == 10 && side.isSecond()) EventSys::AddEventNow(EEventType::AddSceneTrigger, box(9301), box(5));
       if (frame == 20)
         EventSys::AddEventNow(EEventType::SceneTrigger_Collider, box(9), box(Side::first()->m_SerialID));
       side.notes = concat("safe ", Side::first()->attributeComponent->IgnoreDamage);
     },
     40,
     {{"ResSceneTriggerList",
       "- {ID: 9301, name: task, type: 82, numParam: [0], m_RemoveType: 1, Difficulty: \"\", isComplete: 1, condition: "
       "[{type: 2, NumParam: [9]}]}"}}},
    {"WhatTheGuideOfOnePlayerCounts",
     kTeam,
     [](Side& side, int frame) {
       for (int i = 0; frame == 0 && i < 2; ++i) side.call(kSoldier, {2.f * i, 0, 4})->SetAIEnable(false);
       if (frame == 10 && side.isSecond()) EventSys::AddEventNow(EEventType::AddSceneTrigger, box(9302), box(5));
       if (frame == 20) EventSys::AddEventNow(EEventType::SceneMonsterDeath, side.monsters[0]);
       if (frame == 30) await(Cue::CheckKillNumMonster, {0, 2});
       if (frame == 40) EventSys::AddEventNow(EEventType::SceneMonsterDeath, side.monsters[1]);
       side.notes = soldiers();
     },
     60,
     {{"ResSceneTriggerList",
       "- {ID: 9302, name: guide, type: 48, strParam: [x], m_RemoveType: 1, Difficulty: \"\", isComplete: 1, condition: "
       "[{type: 39, NumParam: [0, 9]}]}"}}},
    {"AFallInAPeakBattle",
     kDuel,
     [](Side&, int frame) {
       if (frame == 10) Side::second()->TryChangeState(DeadEvent::Forced(Side::first()));
     },
     30,
     {},
     "function MapManager.IsNumericalPeakednessBattle() return true end"},
    {"AnAnimationThatHoldsATree", kTeam, soldierTries("{PlayAnimator: {ActionName: attack1}}")},
    {"TheBodyOfAnUnarmedMonster",
     kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(9201, {0, 0, 4});
       if (frame == 2) side.monsters[0]->GetCreatureData()->SetCurrentHP(0);
       if (side.isSecond() && side.monsters[0]) side.monsters[0]->SetAcotrForceHide(true);
     },
     120,
     {{"ResMonsterList",
       "- {ID: 9201, name: Unarmed, monsterAttrID: 201, monsterModelResourcesID: 201, quality: 1, monsterBattleID: "
       "201, "
       "aiNumber: [201]}"}}},
    {"APointOfACamp", kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 4}, 1);
     }},
    {"WhoLocksThePlayer", kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 4})->SetAIEnable(false);
       if (frame == 0) side.monsters[0]->GetMonsterData()->m_lockType = 1;
       if (frame > 30) side.notes = nameOf(side.monsters[0]->behaviorComponent->RefreshTarget(false));
     },
     60},
    {"WhoTurnsOnHisAttacker", kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 4})->GetMonsterData()->m_lockType = 4;
       if (frame < kAwake) return;
       BrBehaviorTree* agent = AiWorld::AgentOf(side.monsters[0].get());
       if (frame == kAwake) agent->HandleAttacked(Side::second(), 1, 1, true);
       side.notes = nameOf(agent->m_target());
     }},
    {"ATreeThatNamesTheHero", kTeam, soldierTries("{SearchTarget: {m_targetType: SelfHero}}")},
    {"ATreeThatAsksForACamp", kDuel,
     soldierTries("{CheckCampActorNum: {campType: GreenCamp, number: 1, operation: EqualTo}}")},
    {"AMonsterThatChangesSides", kDuel,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kArmoured, {0, 0, 4});
       if (frame == 30) trigger(Kind::ChangeMonsterTeamTrigger, {1, kArmoured}, {});
       if (frame == 60) side.monsters[0]->PABodyComponent->UpdateHurtPABodyValue(100, false, false, nullptr);
       side.notes = concat("armour ", side.monsters[0]->GetMonsterData()->m_currentPABodyValue().i);
     }},
    {"ARoutOfEverybodyButThePlayersOwn", kDuel,
     [](Side& side, int frame) {
       for (int camp = 0; frame == 0 && camp < 3; ++camp) side.call(kSoldier, {camp * 2.f, 0, 4}, camp);
       if (frame == 30) trigger(Kind::MonsterDispersedTrtigger, {0}, {});
       side.notes = "all";
       for (SceneActor* actor : GameActorMgr::Instance()->GetAllActors()) side.notes += nameOf(actor);
     },
     60},
    {"ASoldierInAWheelWar",
     kDuel,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 4});
     },
     130,
     {},
     "local kinds, elsewhere = require('Maps').kinds, {99}; "
     "kinds.WHEELWAR, kinds.PVP1V1, kinds.BATTLEPVP = kinds.PVP1V1, elsewhere, elsewhere; "
     "function BattleFieldSys.GetPvpCampByRid(_, rid) return rid - 1000 end"},
    {"ASpyWhoIsFound", kDuel,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 4})->SetPointType(PointType::PT_Table_NPC);
       if (frame == 0) side.monsters[0]->GetMonsterData()->m_type = MonsterTypeEnum::Spy;
       if (frame == kAwake) AiWorld::AgentOf(side.monsters[0].get())->HandleAttacked(Side::second(), 1, 1, true);
       side.notes = concat("an enemy ", GameActorMgr::Instance()->CheckIsEnemy(Side::first(), side.monsters[0].get()));
     }},
    {"WhomAnAttackerOfNoSideHurts", kDuel,
     [](Side& side, int frame) {
       if (frame == 0) side.call(kSoldier, {0, 0, 1.2f})->SetAIEnable(false);
       if (frame == 30) side.monsters[0]->SetAttrCompCamp(CampType::BlueCamp);
       if (frame >= 40) side.monsters[0]->CastSkill("1");
     }},
    {"ADropWithoutBuffs",
     kTeam,
     [](Side& side, int frame) {
       if (frame == 0) side.call(9401, {0, 0, 4});
     },
     120,
     {{"ResMonsterList",
       "- {ID: 9401, name: Coins, monsterAttrID: 401, monsterModelResourcesID: 401, quality: 1, hurtType: 1, "
       "monsterOutputID: 9401}"},
      {"ResMonsterOutputList",
       "- {ID: 9401, dropCollectType: 1, banPickTime: 500, disappearStartTime: 20, disappearEndTime: 30, dropItem: "
       "[{}]}"}}},
};

INSTANTIATE_TEST_SUITE_P(Content, BothSides, testing::ValuesIn(kBattles),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace brelm
