/*
 * Fires trigger rows of the various kinds in a running stage and checks what becomes of the level,
 * the actors, the camera and the events heard. The table of cases goes through check(), which adds
 * one row, rings the bell for it and polls the case's outcome; the other tests build sequences by
 * hand where two triggers or two visits meet. The soldier and the gate are shared through the
 * fixture, and outcomes read them when polled, not when the table is built. enter() comes first,
 * since the gate is placed from the hero, and the gate must stand before the staging rows run.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/animation/AnimatorMoveControllers.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/BattleStage.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/triggers/kinds/TriggerKinds.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "core/time/TimeScaleSys.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "map/props/kinds/SceneDoor.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "view/audio/AudioSys.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

struct TriggerKindsTest : testing::Test, BattleStage {
  using On = EEventType;
  using Level = ELevelStateType;
  using Test = std::function<bool()>;
  // The buff that the buff rows name and that soldierHasBuff() looks for, so the two have to stay
  // the same.
  static constexpr int kBuff = 9001;

  /// A row, and what must come to hold within a few seconds of its firing. Where that is left out, what the kind does
  /// is for ears and windows alone, and it must only fire without an error.
  struct Case {
    Kind kind;
    List<int> numbers = {};
    List<std::string> texts = {};
    Test outcome = {};
    /// It has the trigger's point, and has a soldier to work on.
    std::function<void(ReqMapItem&)> before = {};
  };

  // The predicate outlives this call, so it holds copies of the event and the parameters. The ear
  // is asked anew at each poll.
  Test said(On event, std::string parameters = "") {
    return [=, this] { return ear->has(event, parameters); };
  }
  static Test level(Level state) {
    return [=] { return Fight::Level() == state; };
  }
  static Test in(std::string state) {
    return [=] { return dungeonState() == state; };
  }
  // The count must match exactly, but one poll that finds it is enough: monsters that come later
  // do not fail the row.
  static Test alive(int monsterID, int count) {
    return [=] { return Fight::Monsters(monsterID).count() == count; };
  }
  // Returns a predicate, not the answer, which is why combined outcomes write soldierHasBuff()().
  // It goes through this because check() puts a new soldier in place for each case.
  Test soldierHasBuff() {
    return [this] { return bool(soldier->buffComponent->GetCurBuffById(kBuff)); };
  }
  static bool heroHasInput() { return !hero()->m_ActorController->m_disableInput; }
  static Vector3 camera() { return SceneObject::find("MainCameraGB")->transform()->position(); }
  /// Adds another row that waits for the bell.
  auto with(Kind kind, List<int> numbers, List<std::string> texts = {}, int delay = 0) {
    // Fits the before field of a case. The point it is handed stays unused, so the extra row is
    // added without that point, and the copies keep the row's contents alive until the case is
    // run.
    return [=, this](ReqMapItem&) {
      const auto other = row(kind, numbers, texts);
      other->delayTriggerTime = delay;
      add(other);
    };
  }

  /// A model with animations, tagged "prop" under its parent.
  void buildGate() {
    const auto yard = SceneObject::create("Yard");
    yard->setTag("prop");
    // The yard stands 9 ahead of the hero, so a hero must exist by now.
    yard->transform()->setPosition(hero()->GetPosition() + Vector3(0, 0, 9));
    // The synchronous form matters: the callback has to have set gate before the next statement
    // uses it.
    ResourceMgr::CreateInstanceSync("Assets/Morva/Resources/Prefab/monster/soldier.prefab",
                                    [&](const Ptr<InstanceObject>& made, EventArg) { gate = made->m_GameObject; });
    // Rows find the model by this name together with the parent's tag, as in {"Gate1", "prop"}.
    // Renaming either one cuts the rows off from it.
    gate->setName("Gate1");
    gate->transform()->setParent(yard->transform(), false);
  }

  // Adds the row at a point of its own and rings at once, without letting time pass. A test can
  // therefore look at the immediate effect before it calls run().
  void fire(Kind kind, List<int> numbers, List<std::string> texts = {}) {
    add(row(kind, numbers, texts), point());
    ring();
  }
  /// It makes his entrance when that is fired, until that is ended.
  void prepareBoss() { triggers().m_bosslist[kBoss] = spawn(kBoss, {0, 0, 8}); }

  // Takes the cases in the order given and does not put the level, the hero or the gate back
  // itself, so what one row leaves behind can be what the next one starts from. Expectations do
  // not stop the loop, and a failed case is followed by the rest.
  void check(const List<Case>& cases) {
    for (const Case& one : cases) {
      SCOPED_TRACE(concat("kind ", static_cast<int>(one.kind)));
      sweep();
      // A new soldier for each case, set before the case's own preparation because some of those
      // move him.
      soldier = spawn(kSoldier, {2, 0, 3});
      const auto at = point();
      const auto fired = row(one.kind, one.numbers, one.texts);
      // Runs before the row is added, so a changed id, type or list of numbers is already in the
      // point when the row is tied to it.
      if (one.before) one.before(*at);
      add(fired, at);
      // Forgetting comes after the preparation and right before the bell, so events raised while
      // setting up cannot pass for the row's effect.
      ear->forget();
      // An outcome that is true before the firing would prove nothing. This call also polls
      // outcomes that keep state, so they must cope with being asked once too early.
      EXPECT_FALSE(one.outcome && one.outcome()) << "it holds already";
      ring(soldier);
      // Counted before time passes, so the row must fire on the bell itself, and once; rings that
      // an outcome adds while polling come later.
      EXPECT_EQ(firings(fired), 1);
      EXPECT_TRUE(!one.outcome || runUntil(one.outcome, 12));
      // Gives late errors a moment to show up. For rows without an outcome this is all the time
      // they get.
      run(0.1);
      EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
      // A set, so a kind with several rows counts once when the test compares it with the number
      // of kinds.
      tried.insert(one.kind);
    }
  }

  // The outcomes run after this method has returned. Those that use a local helper such as data
  // therefore capture by copy, while the ones written with [&] may touch members only.
  List<Case> ofMonsters() {
    // Gives the data of whoever is the soldier at the time of the poll, by reference and without a
    // copy.
    const auto data = [this]() -> MonsterData& { return *soldier->GetMonsterData(); };
    // Adds a second row that waits for a kill instead of the bell. Its "7 false" is what the first
    // row's outcome listens for, so the case passes only if removing the monsters sets off the
    // other trigger.
    const auto whenNobodyIsLeft = [this](ReqMapItem&) {
      const auto next = row(Kind::ClearMapGlitterTrigger, {7});
      next->condition = {when(Cue::SceneTrigger_Kill_Monster, {0})};
      add(next);
    };
    // Some results are put together from numbers and texts. The patrol row has the number 9 and
    // the text with 5, x and 7, and must end as {9, 5, 7}: the x is dropped and the number stays
    // in front. The timed boss buff counts from 2 and is announced three times, for 2, 1 and 0.
    return {
        {Kind::DestoryMonsterTrigger, {0, 0, kSoldier}, {}, said(On::MiniMapGlitter, "7 false"), whenNobodyIsLeft},
        {Kind::DestoryMonsterTrigger, {1, 0, 0}, {}, [&] { return !soldier && ear->has(On::ClearMonsterByID, "0"); }},
        {Kind::MonsterStateTrigger,
         {1, 0, kSoldier},
         {},
         [&] { return soldier->StateType == ActorStateType::UnControl; }},
        {Kind::SceneMonsterCollideDeath,
         {},
         {},
         [&] { return soldier->StateType == ActorStateType::Dead && ear->has(On::UpdateHuiXingJF, "1"); }},
        {Kind::MonsterReturn},
        {Kind::ChangeMonsterToStandByTrigger,
         {kSoldier},
         {},
         [&] { return soldier->attrCompCamp() == CampType::WhiteCamp; }},
        {Kind::ChangeMonsterTeamTrigger, {1, kSoldier}, {}, [&] { return !Fight::Actors().CheckIsEnemy(soldier); }},
        {Kind::MonsterDispersedTrtigger, {0}, {}, [&] { return soldier->StateType == ActorStateType::Collapse; }},
        {Kind::ChangePatrolParamTrigger,
         {3, 0, 9, kSoldier},
         {"5，x，7"},
         [=] { return data().m_patrolParam == List<int>{9, 5, 7}; },
         [&](ReqMapItem&) { ActorViewSightContainer::Shared().m_pauseRefreshView = false; }},
        {Kind::ChangeMonsterToFollowTrigger,
         {kSoldier, 1, 20, 30},
         {},
         [=] { return data().m_followType && data().m_followParam == List<int>{20, 30}; }},
        {Kind::ChangeIngoreHard, {kSoldier}, {}, [&] { return soldier->attributeComponent->IngoreHard; }},
        {Kind::ChangeVehicleCcntrolTypeTrigger,
         {kSoldier, 2, 3, 0},
         {},
         [=] { return data().m_controller == DriverType::Player; }},
        {Kind::MoveNpcPositionTrigger,
         {0, kSoldier},
         {"", "12.5,60"},
         [&] { return soldier->GetLogicPosition().x == VInt(12.5f); }},
        {Kind::ActorMeshTrigger, {0, 1, kSoldier}, {}, [&] { return soldier->IsShield(); }},
        {Kind::ShowActorView, {kSoldier, 5000, 100}},
        {Kind::EnableTalkNPCTrigger, {0, 1}},
        {Kind::MonsterPlayAnimTrigger,
         {0, kSoldier},
         {"attack1"},
         said(On::SceneTrigger_MonsterPlayAnim_Finish, "attack1 201")},
        {Kind::MonsterPlayAnimTrigger,
         {1, kSoldier, 10, 1},
         {"roll,run,idle", "18,1,59", "14,1,62"},
         [&] {
           // The row names two places, with x 18 and then 14, so an x below 15 tells the second
           // from the first. The AI has to be on again as well, which shows that the whole show is
           // over and not just the last step.
           return ear->has(On::UI_Msg_ChibiResetUI, "true") && Fight::Actors().EnableAI &&
                  soldier->GetPosition().x < 15;
         }},
        {Kind::ChangeBuffTrigger, {1, kSoldier, kBuff}, {}, soldierHasBuff()},
        {Kind::BossAddBuffTimerTrigger,
         {2, kBuff},
         {"201"},
         [&] { return soldierHasBuff()() && heard(On::UI_Msg_BossAddBuffCountDown).count() == 3; }},
        {Kind::BaiHuaAddBuffToBossTrigger,
         {1, kBuff},
         {"201"},
         soldierHasBuff(),
         [&](ReqMapItem&) { triggers().AfterFrames(2, [] { EventSys::AddEvent(On::EnterNextGuanKa); }); }},
    };
  }

  List<Case> ofSpawning() {
    // Seven archers are ordered and seven different places are demanded. Two archers on one spot
    // collapse into one entry of the set and leave it at six, and an archer that is missing does
    // the same.
    const auto areApart = [] {
      std::set<std::pair<int64_t, int64_t>> places;
      for (const SceneActor* archer : Fight::Monsters(kArcher))
        places.emplace(archer->GetLogicPosition().x.L(), archer->GetLogicPosition().z.L());
      return places.size() == 7;
    };
    // The row's own numbers name no monster, so the point has to say whom to make.
    const auto ofArchers = [](ReqMapItem& at) { at.m_id = kArcher; };
    // Fills in what the gathering row reads from its point instead of from its numbers. The goal
    // lies 2 ahead of the hero.
    const auto gathering = [](ReqMapItem& at) {
      at.m_id = kArcher;
      at.m_pointType = static_cast<int>(PointType::PT_Rendezvous_NotPassDoor);
      at.m_customInts = {2, 7, 3};
      at.m_rendezvouToPos = make<ReqVector3>(hero()->GetPosition() + Vector3(0, 0, 2));
    };
    // The gathering row needs several rings. Its outcome rings again at each poll until six
    // archers stand there, and the comma expression makes that branch false. The check on
    // firingsOfLast() keeps it quiet during the early poll in check(), when the ear has just
    // forgotten and the count is zero.
    return {
        {Kind::CreateMonster, {kArcher, 7, 3000}, {}, areApart},
        {Kind::CreateMonsterMaxNumTrigger, {kSoldier, 3, 3000}, {}, alive(kSoldier, 3)},
        {Kind::StormCreateMonsterTrigger, {1, 2, 1, kArcher, 3000}, {}, alive(kArcher, 2)},
        {Kind::UpdateInitMonster, {2, 500}, {}, alive(kArcher, 4), ofArchers},
        {Kind::SceneRendezvousTrigger,
         {},
         {},
         [&] { return alive(kArcher, 6)() || (firingsOfLast() > 0 && (ring(), false)); },
         gathering},
        {Kind::CreateBoxTrigger, {1}, {}, alive(kArcher, 1)},
        {Kind::LoopCreateMonsterTrigger, {}, {}, said(On::SlPVETeamMonsterBatch)},
        {Kind::CreateRangeBuffTrigger, {1}, {"401", "0,0,0", "20,1,65"}, alive(401, 1)},
        {Kind::ScenePreloadMonsterTrigger, {kArcher}, {}, [] { return bool(triggers().GetSceneCreature(kArcher)); }},
    };
  }
  // Counts the executions heard since the ear last forgot, whichever row they belong to.
  int firingsOfLast() const { return heard(On::SceneTriggerExecute).count(); }

  List<Case> ofStaging() {
    const auto isCameraHome = said(On::DungeonMoveMainCameraEnd, "-1 -1");
    // The talk ends two frames later because preparations run before the bell: the row must have
    // fired and be waiting by then. The 8 is the talk that the rows name.
    const auto talk = [](ReqMapItem&) {
      triggers().AfterFrames(2, [] { EventSys::AddEvent(On::NPC_TALK_FINISH, box(8)); });
    };
    // Delayed for the same reason as the talk. The 3 matches the first number of the
    // EnterDungeonTrigger row, and the zero is boxed as a 64-bit value on purpose of its type.
    const auto walkUp = [](ReqMapItem&) {
      triggers().AfterFrames(2, [] { EventSys::AddEvent(On::SceneTrigger_Collider, box(3), box(int64_t{0})); });
    };
    // The three conditions have to hold at the same poll, so a level that is normal while the
    // camera is still away does not count.
    const auto entranceIsOver = [=, this] {
      return isCameraHome() && ear->has(On::EnterDungeonWaitBattle, "1") && Fight::Level() == Level::Level_Normal;
    };
    // Whoever holds the level, and in whatever order they let go.
    const auto isHeldAndFreed = [wasHeld = false]() mutable {
      // The level is usually normal before the firing too, so the wait must have been seen first.
      // The flag remembers it across polls, and each row holds its own copy of the lambda, which
      // starts at false.
      return (wasHeld |= Fight::Level() == Level::Level_Wait) && Fight::Level() == Level::Level_Normal;
    };
    // Puts three holders on the level beside the row under test: two more camera moves of
    // different length and a talk. with() returns a function, hence the direct call with the
    // point.
    const auto holdAndResume = [=, this](ReqMapItem& at) {
      with(Kind::DungeonMoveMainCameraTrigger, {5, 0, 0}, {"", "", "2,0.3"})(at);
      with(Kind::DungeonMoveMainCameraTrigger, {5, 0, 0}, {"", "", "1"})(at);
      talk(at);
    };
    const auto bossCopy = [this](ReqMapItem&) { prepareBoss(); };
    const auto isBossComing = [] { return SceneActorShowCtrlSys::Instance()->GetIsBossComingState(); };
    // The order of these rows counts. PlayerReturnRootTrigger expects a hero who hangs below the
    // gate without input, which is how PlayerParentNodeTrigger leaves him; alone it would hold
    // already. SceneActiveTrigger switches the gate off, so the rows that name the gate stand
    // before it.
    return {
        {Kind::DungeonMoveMainCameraTrigger,
         {0, 1, 1},
         {"Gate1", "prop", ""},
         [&] {
           // The end event does not tell where the camera went, so its x must also lie 9 below the
           // gate's, give or take 0.2.
           return !heard(On::DungeonMoveMainCameraEnd).empty() &&
                  std::abs(camera().x - (gate->transform()->position().x - 9)) < 0.2f;
         }},
        {Kind::DungeonMoveMainCameraTrigger, {5, 0, 0}, {"", "", "1"}, isHeldAndFreed, holdAndResume},
        {Kind::ScenePlotTrigger, {8}, {}, isHeldAndFreed, holdAndResume},
        {Kind::EnterDungeonTrigger, {3, 8, 8}, {"attack1", "Gate1", "prop"}, entranceIsOver, walkUp},
        {Kind::EnterDungeonByTalkTrigger, {8, 0, 0}, {"attack2", "Gate1", "prop"}, entranceIsOver, talk},
        {Kind::ScenePlayAnimTrigger,
         {1},
         {"attack3", "Gate1", "prop"},
         said(On::SceneTrigger_ScenPlayAnim_Finish, "*")},
        {Kind::ScenePlotTrigger,
         {8},
         {},
         [&] {
           // The talk must have paused the game and finished under its own number, and the level
           // must be free again afterwards.
           return ear->has(On::GamePause, "true") && ear->has(On::SceneTrigger_FinishTalk, "8") &&
                  Fight::Level() == Level::Level_Normal;
         },
         talk},
        {Kind::CameraAnimTrigger, {10, 0}, {"sweep"}, said(On::SkillCameraAnim, "sweep")},
        {Kind::CameraFxTrigger, {500}, {"fx_spark"}},
        {Kind::CameraSetParentTrigger, {}, {"", ""}},
        {Kind::BossComePrepareTrigger,
         {300, kBoss, 0},
         {"victory"},
         [=, this] {
           // Looked at in the middle of the entrance: the AI and the hero's input are both off
           // while the boss is coming.
           return isBossComing() && !Fight::Actors().EnableAI && !heroHasInput() && ear->has(On::BossComing, "true");
         },
         bossCopy},
        {Kind::BossComingEndTrigger, {0, kBoss}, {}, [] { return heroHasInput() && alive(kBoss, 0)(); }, bossCopy},
        {Kind::BulletTimeTrigger,
         {300, 500},
         {},
         [wasSlow = false]() mutable {
           // The row's 500 is a scale in thousandths, so time must first run at 0.5 and later at
           // one again. The two cannot be true in a single poll, which is why the slow phase is
           // remembered.
           return (wasSlow |= TimeScaleSys::PublcTimeScale() == VInt(0.5f)) &&
                  TimeScaleSys::PublcTimeScale() == VInt::One;
         }},
        {Kind::PlayerParentNodeTrigger,
         {0},
         {"prop", "Gate1"},
         [&] { return !heroHasInput() && hero()->viewComponent->parent() == gate->transform(); }},
        {Kind::PlayerReturnRootTrigger,
         {1, 0, 0},
         {},
         [&] { return heroHasInput() && hero()->viewComponent->parent() != gate->transform(); }},
        {Kind::SceneActiveTrigger,
         {0, 1, 0},
         {"prop", "Gate1,None"},
         [&] { return !gate->activeSelf() && ear->has(On::SetSceneObjectActive, "false *"); }},
        {Kind::HideOrShowPlayWindowTrigger, {0}, {}, said(On::UI_Msg_HideOrShowPlayUI, "true")},
        {Kind::ShowProtectFriendTrigger,
         {1, kSoldier, 20},
         {"50,20", "sad,afraid"},
         said(On::UI_Msg_ShowProtectFriendView, "true *")},
        {Kind::ClearMapGlitterTrigger, {4, 5}, {}, said(On::MiniMapGlitter, "5 false")},
        {Kind::PrepareBeginScenario, {4, 0}, {}, said(On::EnableControllerInput, "false")},
        {Kind::PrepareBeginScenario,
         {1, 5},
         {"chest"},
         [] {
           // Looks at the direct children of the hero's model. A prefix is enough, so an addition
           // to the instance's name does no harm.
           return std::ranges::any_of(hero()->viewComponent->ActorTransform()->children(),
                                      [](const auto& child) { return child->object()->name().starts_with("chest"); });
         }},
        {Kind::PlayerClearAttack, {}, {}, said(On::CameraReset)},
        {Kind::PlayMovieTrigger, {}, {"intro"}, said(On::PlayMovie, "2 intro")},
        {Kind::PlayerShowTaskGuideTrigger, {1, 0}, {"1"}},
        {Kind::PlayerHideWeaponTrigger, {0}},
        {Kind::ClearHeroAttackTrigger},
        {Kind::MonsterWarningTrigger, {1, kBoss}},
        {Kind::BaoFengProgressTrigger, {}, {"1"}},
        {Kind::PlayBgMusicTrigger, {}, {"march"}},
        {Kind::PlayFightBossAudio,
         {kSoldier, 7},
         {"fort"},
         [] { return AudioSys::Instance()->GetCurrentMusic() == "fort"; },
         [this](ReqMapItem&) {
           // Six ahead is inside the 7 that the row gives with the monster.
           soldier->SetLogicPosition(hero()->GetLogicPosition() + VInt3::forward * VInt(6), true);
         }},
        {Kind::PlayAudioEffectTrigger, {1}, {"wind"}},
        {Kind::StopAudioEffectTrigger},
        {Kind::PlayVoiceTrigger, {}, {"hail"}},
        {Kind::CallBallistaTrigger},
        {Kind::SceneShipMoveTrigger},
        {Kind::SceneMarkEndTrigger, {1}},
    };
  }

  List<Case> ofLevels() {
    // Compares everything heard of the event, in order, so a skipped or doubled second fails.
    // AddTimeTrigger with {2, 1} must give "2 1", "1 1" and "0 1": the first number runs down to
    // zero and the second goes along unchanged.
    const auto counted = [this](On event, List<std::string> seconds) {
      return [=, this] { return heard(event) == seconds; };
    };
    // Rows that need a certain level set it in their preparation, because the ones before leave it
    // changed. SceneLevel_Normal, for one, would hold already without the stand-by set first.
    return {
        {Kind::SceneLevel_MonsterStandBy, {}, {}, level(Level::Level_MonsterStandBy)},
        {Kind::SceneLevel_Normal,
         {1},
         {},
         level(Level::Level_Normal),
         [](ReqMapItem&) { Fight::SetLevel(Level::Level_MonsterStandBy); }},
        {Kind::StopMonsterDamageTrigger, {1, 0}, {}, said(On::AIEnable, "false")},
        {Kind::StopMonsterDamageTrigger,
         {},
         {},
         [] { return Fight::Level() == Level::Level_WaitAccount && hero()->attributeComponent->IgnoreDamage; }},
        {Kind::AddTimeTrigger, {2, 1}, {}, counted(On::FightTimeTrigger_UI, {"2 1", "1 1", "0 1"})},
        {Kind::SlPVEStartNextLayerTrigger,
         {},
         {},
         counted(On::UI_Msg_SlTeamPVECountDown, {"5", "4", "3", "2", "1", "0"})},
        {Kind::SceneFinishTrigger,
         {1, 2},
         {},
         [=, this] {
           // counted() makes a predicate, which is called on the spot here to join it with the
           // other event.
           return ear->has(On::SceneFinish, "1") && counted(On::UI_Msg_SceneFinishTimerCutdown, {"2", "1", "0"})();
         }},
        {Kind::SceneFinishTrigger,
         {1},
         {},
         said(On::SceneFinish, "1"),
         [](ReqMapItem&) { Fight::SetLevel(Level::Level_WaitAccount); }},
    };
  }

  /// In the fort, whose own triggers are taken away for it.
  List<Case> ofMoves() {
    // The door is looked up at each poll, and it counts as open once the closed fence below it is
    // switched off.
    const auto isFirstDoorOpen = [] {
      return !Fight::Props<SceneDoor>(PointType::PT_Door)[0]
                  ->gameObject()
                  ->transform()
                  ->find("Fx_Fence_close")
                  ->object()
                  ->activeSelf();
    };
    // The rows form one walk through the states: 2, 3 and 4 come one after another, then the skip
    // goes to the 5 it names. A row that is moved or dropped changes the start of those behind it.
    // The last one sets pass to 3 first and must arrive at "3,2".
    return {
        {Kind::ClearDoorTrigger, {0, 0, 101}, {}, isFirstDoorOpen},
        {Kind::NextStateTrigger, {}, {}, in("2,1")},
        {Kind::NextStateTimerTrigger,
         {1, 1},
         {"soon"},
         [this] { return in("3,1")() && ear->has(On::UI_Msg_NextWaveCountDown, "1 soon"); }},
        {Kind::SceneHuixingRefresh, {1}, {}, in("4,1")},
        {Kind::SceneSkipStateTrigger, {5, 1}, {}, in("5,1")},
        {Kind::PlayerInSceneOverTrigger, {}, {}, in("3,2"), [](ReqMapItem&) { Fight::State()->pass = 3; }},
    };
  }

  // Turns empty when the actor is destroyed, which the row that removes the monsters waits for
  // with !soldier.
  LifePtr<SceneActor> soldier;
  // Set by buildGate(); the outcomes that read its position or state do not check it for null.
  Ptr<SceneObject> gate;
  std::set<Kind> tried;
};

TEST_F(TriggerKindsTest, EachDoesWhatItsRowSays) {
  enter();
  // Both script functions are replaced before the first row fires, so whoever asks them during the
  // cases gets these fixed answers.
  script(R"(
    function TeamPVESys.GetCurBoxID() return 202 end
    function TeamPVESys.GetCurBatch() return 0 end)");
  // After enter(), since the yard is placed from the hero.
  buildGate();
  check(ofMonsters());
  check(ofSpawning());
  check(ofStaging());
  check(ofLevels());
  enter(kDungeon);
  // Has to follow the second enter(), because it works on the map that is current then.
  for (const auto& item : MapDatas::Instance()->GetCurrentReqMap()->m_mapItemList) item->m_isTrigger = false;
  check(ofMoves());
  // A kind that is added without a row in one of the lists makes this fail.
  EXPECT_EQ(tried.size(), TriggerKind::All().size());
}

TEST_F(TriggerKindsTest, EachVisitCountsAnewAndFindsTheGatesClosed) {
  // The rows must be in place before the visit begins.
  addRows("ResConditionTriggerList",
          "- {ID: 1, eventType: 2, eventTypeParam: 16, effectRate: 100, conditionType: 19, conditionParam: [9, 1]}");
  enter();
  buildGate();
  // One of the scene, which stays: what is lent goes with the visit.
  gate->setName("lent");
  // The original has given up its name just before, so "Gate1" now finds the clone and nothing
  // else.
  gate = gate->clone(gate->transform()->parent());
  gate->setName("Gate1");
  // Held across both visits, so the second round looks at the very animator that the first one set
  // going.
  const Ptr<Animator> ofGate = gate->componentInChildren<Animator>(true);
  CFightInfoSys& counts = *CFightInfoSys::Instance();
  // The second round is the real test: it starts with the checks for a fresh state after the first
  // has raised the counts and left the gate in the middle of a clip.
  for (int visit = 1; visit <= 2; ++visit) {
    SCOPED_TRACE(visit);
    EXPECT_TRUE(ofGate->enabled() && ofGate->currentState().isName("idle"));
    // The four counts are added up, so one that is left over from the last visit is enough to
    // fail.
    EXPECT_EQ(counts.GetPassCastSkillTimes(55) + counts.GetPassGuardCount() +
                  counts.GetPlayerKillMonsterQualityCount(4) + counts.GetPassDamageBlockSuccessTimes(0),
              0);
    counts.HandlePassCastSkillTimes(55), counts.HandlePassGuardCount(), counts.AddPlayerKillMonsterQualityCount(4);
    counts.HandlePassDamageBlockSuccessTimes(hero(), 66);
    EventSys::AddEventNow(On::UI_Msg_KillMonsterAdd, box(1));
    // The ear is not told to forget between the visits, so the bubbles add up: one in the first
    // round and two in the second.
    EXPECT_EQ(heard(On::PlotBubble).count(), visit);
    // Stopped after 0.2 by the next enter(), so the clip is still under way when the visit ends.
    fire(Kind::ScenePlayAnimTrigger, {1}, {"attack3", "Gate1", "prop"});
    run(0.2);
    enter();
  }
}

TEST_F(TriggerKindsTest, ABossesTitleDoesNotOutlastHisEntranceAndNobodyActsDuringIt) {
  enter();
  spawn(kArcher, {3, 0, 5});
  // Writes a place as the text that a row takes, 5 ahead of the hero and x to the side.
  const auto place = [](float x) {
    const Vector3 at = hero()->GetPosition() + Vector3(x, 0, 5);
    return concat(at.x, ",", at.y, ",", at.z);
  };
  // This show is still running when the boss comes. Its end normally switches the AI back on, as
  // the table's row for it demands, and here that must not happen.
  fire(Kind::MonsterPlayAnimTrigger, {1, kArcher, 10, 0}, {"attack1,attack2,attack3", place(3), place(-3)});
  run(0.3);
  prepareBoss();
  fire(Kind::BossComePrepareTrigger, {2000, kBoss, 0}, {"victory"});
  // Less than the 2000 of the entrance, so the boss is still coming at the check below.
  run(1.5);
  EXPECT_FALSE(Fight::Actors().EnableAI) << "somebody has landed meanwhile";
  fire(Kind::BossComingEndTrigger, {0, kBoss});
  // Together with the 1.5 before, this goes past the 2 at which the title would be due. One
  // "false" and no "true" shows that ending the entrance early took the title with it.
  run(1);
  EXPECT_THAT(heard(On::BossComing), testing::ElementsAre("false"));
}

TEST_F(TriggerKindsTest, AShotAfterATalkBeginsWhereItsRowSays) {
  constexpr int kElder = 204;
  enter();
  buildGate();
  const Ptr<Transform> talk = SceneObject::create()->transform();
  talk->setPosition(hero()->GetPosition() + Vector3(-6, 2, -6));
  // Gives the camera to a talk first, away from the hero, so the shot starts from a camera that
  // something else has moved.
  FollowCamera::Shared().m_currentTrans->object()->component<FollowCamera>()->SetCameraPos(
      talk, kElder, spawn(kElder, {0, 0, 3}), false, 0, 3);
  run(0.2);
  FollowCamera::Shared().m_isNpcShow = false;
  fire(Kind::DungeonMoveMainCameraTrigger, {0, 0, 1, 0, 5000}, {"Gate1", "prop", ""});
  // No time passes after the firing, so this is where the shot begins: 14 below the gate's x,
  // while the table's camera row arrives at 9 below.
  EXPECT_NEAR(camera().x, gate->transform()->position().x - 14, 0.2);
}

TEST_F(TriggerKindsTest, AnEntranceThatRanTwiceLeavesTheCameraAlone) {
  enter();
  buildGate();
  const auto entrance = row(Kind::EnterDungeonByTalkTrigger, {8, 0, 0}, {"attack2", "Gate1", "prop"});
  // The row has to stay after it has fired, since the loop rings for it twice.
  entrance->m_RemoveType = -1;
  add(entrance);
  for (int i = 0; i < 2; ++i) {
    // Otherwise the event from the first round would end the wait of the second at once.
    ear->forget();
    ring();
    EventSys::AddEventNow(On::NPC_TALK_FINISH, box(8));
    ASSERT_TRUE(runUntil(said(On::EnterDungeonWaitBattle, "1")));
  }
  ear->forget();
  // The same clip is reported as finished once more, with no entrance under way. Had one of the
  // two rounds left its listener behind, the camera would be sent off and the end of that move
  // would be heard.
  EventSys::AddEventNow(On::SceneTrigger_ScenPlayAnim_Finish,
                        toValue(List<std::string>{"attack2", "Gate1", "prop"}).object());
  run(3);
  EXPECT_THAT(heard(On::DungeonMoveMainCameraEnd), testing::IsEmpty());
}

TEST_F(TriggerKindsTest, TheBossWhoIsNearIsHeardAndThenTheScene) {
  enter();
  const auto music = [] { return AudioSys::Instance()->GetCurrentMusic(); };
  // Sets the boss straight ahead of the hero at the given distance.
  const auto bring = [](SceneActor* boss, float ahead) {
    boss->SetLogicPosition(hero()->GetLogicPosition() + VInt3::forward * VInt(ahead), true);
  };
  // The music is tied to a distance of 8: below, 5 counts as near and 11 as far. It does not ring,
  // so that one bell starts both rows.
  const auto bossMusic = [this](int monsterID, const char* piece) {
    add(row(Kind::PlayFightBossAudio, {monsterID, 8}, {piece}), point());
  };
  bossMusic(kBoss, "scenebgm/city"), bossMusic(kSoldier, "scenebgm/login");
  ring();
  run(0.2);
  SceneActor *chief = spawn(kBoss, {0, 0, 11}), *other = spawn(kSoldier, {0, 0, 11.5f});
  fire(Kind::PlayBgMusicTrigger, {}, {"scenebgm/fort"});
  run(0.2);
  EXPECT_EQ(music(), "scenebgm/fort") << "both are far";

  // The first to come near keeps the music when the second joins him, and hands it over when he
  // leaves.
  bring(chief, 5), run(0.2);
  bring(other, 5), run(0.2);
  EXPECT_EQ(music(), "scenebgm/city");
  bring(chief, 11), run(0.2);
  EXPECT_EQ(music(), "scenebgm/login");
  // The scene's new piece does not break into the boss's music but is kept: it is this one, not
  // the earlier fort, that plays at the end.
  fire(Kind::PlayBgMusicTrigger, {}, {"scenebgm/yard"});
  run(0.2);
  EXPECT_EQ(music(), "scenebgm/login");
  // The chief is far already, so it is the removal of the other that gives the music back to the
  // scene.
  for (SceneActor* boss : {chief, other}) Fight::Creator().Destroy(boss->m_SerialID, true);
  run(0.2);
  EXPECT_EQ(music(), "scenebgm/yard");
}

TEST_F(TriggerKindsTest, WhoFallsOrIsReplacedInAShowIsWholeWhenHeComesBack) {
  enter();
  buildGate();
  // Swaps the card in without delay and waits until it is the hero, so what follows acts on the
  // new one.
  const auto bringIn = [this](const CardActor* card) {
    const int64_t me = Fight::LocalRid();
    teams().StartReviveCard(me, teams().GetCardIdx(me, card->m_cardID), 0, VInt3::zero, VInt3::zero);
    EXPECT_TRUE(runUntil([=] { return hero() == card; }));
  };
  CardActor *leader = hero(), *other = teams().GetCardByCardID(kHalberdier);
  // Both rounds begin with the leader in charge, because each ends by bringing him back.
  for (const bool falls : {true, false}) {
    SCOPED_TRACE(falls ? "falls" : "is replaced");
    fire(Kind::PlayerParentNodeTrigger, {0}, {"prop", "Gate1"});
    fire(Kind::PlayerHideWeaponTrigger, {0});
    fire(Kind::ActorMeshTrigger, {0, 0, 0});
    EXPECT_TRUE(leader->IsShield());
    if (falls) slay(leader);
    // After a fall the game brings in the next card itself, so the test merely waits for a living
    // hero who is not the leader. Both branches are void, which drops the result of the wait.
    falls ? void(runUntil([=] { return hero() != leader && Fight::IsAlive(hero()); })) : bringIn(other);
    // The three effects are undone while somebody else is the hero. The leader is away at that
    // moment and must nevertheless come back with input, mesh, weapon and his own parent.
    fire(Kind::PlayerReturnRootTrigger, {0, 0, 0});
    fire(Kind::PlayerHideWeaponTrigger, {1});
    fire(Kind::ActorMeshTrigger, {1, 1, 0});

    bringIn(leader);
    EXPECT_TRUE(heroHasInput());
    EXPECT_FALSE(leader->IsShield());
    EXPECT_TRUE(leader->weaponControllerComponent->IsShowWeapon());
    EXPECT_NE(leader->viewComponent->parent(), gate->transform());
    run(1);
  }
}

TEST_F(TriggerKindsTest, ClipsCarryAMonsterOnlyDuringItsShow) {
  enter();
  soldier = spawn(kSoldier, {0, 0, 2});
  // While this component is on the model, the clip's movement goes through the game logic.
  const auto isCarriedByLogic = [this] {
    return bool(soldier->gameObject()->component<ActorAnimatorMoveController>());
  };
  fire(Kind::MonsterPlayAnimTrigger, {0, kSoldier}, {"attack1"});
  // Checked without letting time pass: the component must be gone as soon as the show starts, and
  // be back once its end has been announced.
  EXPECT_FALSE(isCarriedByLogic());
  ASSERT_TRUE(runUntil(said(On::SceneTrigger_MonsterPlayAnim_Finish, "attack1 201")));
  EXPECT_TRUE(isCarriedByLogic());
}

}  // namespace

}  // namespace brelm
