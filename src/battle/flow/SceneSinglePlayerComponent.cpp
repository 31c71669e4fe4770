#include "battle/flow/SceneSinglePlayerComponent.h"
#include "actors/states/PoseStates.h"
#include "actors/states/StateEvents.h"
#include "battle/Fight.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/FlowTriggers.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "core/time/TimerSys.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/BossCalls.h"
#include "map/MapPoint.h"
#include "map/props/kinds/SceneDoor.h"
#include "resources/preload/PreLoadJob.h"
#include "schema/tables/battle_modes.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

constexpr int kLoopPass = 10;
constexpr int kFinishVictory = 0, kFinishFailure = 1, kDungeonQuit = 3;
constexpr char kTriggerObjectTag[] = "scene_trigger_2";

constexpr std::pair<FightType, EEventType> kFailureEvents[] = {
    {FightType::TYPE_Fuben, EEventType::Dungeon_End},
    {FightType::TYPE_DropTreasure, EEventType::Dungeon_End},
    {FightType::TYPE_RakaiMettle, EEventType::Dungeon_End},
    {FightType::TYPE_Greatsecret, EEventType::ChallengeEnd},
    {FightType::TYPE_ExperienceFight, EEventType::ExperienceFight_End},
    {FightType::TYPE_SevenDay, EEventType::SEVENDAY_FINISH},
};

bool isAnyHeroInCombinedSkill() { return std::ranges::any_of(Staging::Heroes(), Fight::IsInCombineSkill); }

/// He rolls up, or has fallen and the next card takes over.
bool mayPoseLater(const SceneActor& hero) {
  const auto* card = dynamic_cast<const CardActor*>(&hero);
  const auto* team = BattleTeamMgr::Instance()->GetTeamData(card ? card->Rid() : Fight::LocalRid()).get();
  return !team || std::ranges::any_of(team->FightCards(), &Fight::HasHealth);
}

// These two belong to no component: once a dungeon has been entered they stay.

void refreshSafetyArea(EventArg, EventArg) { CacheLuaVariable::IsInSaftyAreaChange(); }

void restartAtNextStage(EventArg, EventArg) {
  const auto& triggers = Fight::Map().m_triggerComponent;
  if (!triggers) return Log::error(" not find SceneTriggerComponent");
  const auto* waiting =
      triggers->GetSceneTrigger().get(static_cast<int>(SceneTriggerConditionType::SceneTrigger_Kill_Monster));
  if (!waiting) return Log::error(" baihua not find SceneTriggerConditionType --> SceneTrigger_Kill_Monster");
  for (const Ptr<BaseSceneTrigger>& trigger : *waiting) {
    if (const auto mover = as<SceneNextStateTrigger>(trigger)) return mover->SetStateExecute();
  }
}

}  // namespace

// ---- Entering and leaving

void SceneSinglePlayerComponent::PreEnter() {
  if (CacheSceneGameObj) ReplaceTriggerObj();
  SceneStagedComponent::PreEnter();
  m_refreshMonster.clear();
}

void SceneSinglePlayerComponent::EnterLogic() { EnterDungeon(false); }

void SceneSinglePlayerComponent::QuickEnter() { EnterDungeon(true); }

void SceneSinglePlayerComponent::EnterDungeon(bool isQuick) {
  CancelWaits();
  m_outcome = Outcome::Open;
  m_lateResult.reset();
  EventSys::AddHandler(EEventType::EnterDungeonWaitBattle, &refreshSafetyArea);
  EventSys::AddHandler(EEventType::SceneFinish, bind(this, &SceneSinglePlayerComponent::HandleSceneFinish));
  EventSys::AddHandler(EEventType::ScenePassDoor, bind(this, &SceneSinglePlayerComponent::HandlePassADoor));
  EventSys::AddHandler(EEventType::Dungeon_End, bind(this, &SceneSinglePlayerComponent::HandleSceneQuit));
  BeginEntry();
  isQuick ? QuickInitGameScene() : StartLoading();
  InitDoors();
  StartTicking();
  if (isOnMap(MapKind::BAIHUA))
    EventSys::AddHandler(EEventType::UI_Msg_BaiHuaReStartEnterNextState, &restartAtNextStage);
}

Routine SceneSinglePlayerComponent::InitGameSceneCor() {
  m_loadProgress = 0.01f;
  co_yield nextFrame;
  for (const Ptr<PreLoadJob> job = Preload(); !job->IsFinish();) {
    m_loadProgress = 0.95f * job->Progress() + 0.01f;
    co_yield nextFrame;
  }
  m_loadProgress = 0.96f;
  co_yield nextFrame;
  m_loadProgress = 0.98f;
  co_yield nextFrame;
  CalulateMonsterNum();
  m_isLoadedPlayer = false;
  while (!Fight::IsLockStep() && !Fight::Actors().IsCreatedPlayer()) co_yield nextFrame;
  FinishLoading();
  if (!CacheSceneGameObj) ReplaceTriggerObj();
}

void SceneSinglePlayerComponent::QuickInitGameScene() {
  CalulateMonsterNum();
  m_isLoadedPlayer = false;
  EventSys::AddEvent(EEventType::ChangeStateFinish);
}

void SceneSinglePlayerComponent::CalulateMonsterNum() {
  using enum PointType;
  m_curLevelMonsterList.clear();
  const Ptr<ReqMap> map = m_reqmap();
  if (!map) return;
  for (const Ptr<ReqMapItem>& item : map->m_mapItemList) {
    const PointType type = typeOf(*item);
    if (type == PT_Monster || type == PT_Broken || type == PT_HideMonster) ++m_curLevelMonsterList[item->m_id];
  }
}

void SceneSinglePlayerComponent::UpdateLogic(const VInt&) {
  GoOnAfterRevival();
  if (m_awaitedState && !isAnyHeroInCombinedSkill()) MoveTo(m_stateList[IndexOfState(*m_awaitedState)]);
  if (!TakeStart()) return;
  CheckGameState();
  EventSys::AddEventNow(EEventType::ChangeYunJingTarget);
  EventSys::AddEvent(EEventType::cameraActorBack, box(true));
  CFightInfoSys::Instance()->FightInitOver();
  EventSys::AddEvent(EEventType::SceneTrigger_InitSceneOver);
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(true));
}

void SceneSinglePlayerComponent::Leave() {
  Detach();
  CancelWaits();
  m_doors.clear();
  ClearCacheTriggerObjs();
}

void SceneSinglePlayerComponent::CancelWaits() {
  m_awaitedState = nullptr;
  const auto& timers = TimerSys::InstanceIfExists();
  if (!timers) return;
  timers->RemoveFrameEvtByLeftFrame(std::exchange(m_stateRetry, 0));
  timers->RemoveFrameEvtByLeftFrame(std::exchange(m_poseRetry, 0));
  timers->RemoveWaitUntilEvent(std::exchange(m_victoryWait, 0));
}

// ---- States

void SceneSinglePlayerComponent::CheckGameState() {
  if (isOnMap(MapKind::WHEELWAR)) return Fight::SetLevel(ELevelStateType::Level_Normal);
  if (IndexOfState(*m_state) < 0) return;
  if (isAnyHeroInCombinedSkill()) {
    TimerSys::Instance()->RemoveFrameEvtByLeftFrame(m_stateRetry);
    m_stateRetry = TimerSys::Instance()->AddFrameEvtByLeftFrame(weakly(this, [this](int) { CheckGameState(); }), 1);
    return;
  }
  // In the mystery realm a pass may have doors and monsters both.
  if (OpenDoors() && Fight::Type() != FightType::TYPE_TeamPVEMijing) return StandByOrFight();
  BeginFight();
}

void SceneSinglePlayerComponent::NextState() {
  const int next = IndexOfState(*m_state) + 1;
  const bool comesToLoopPass = next < m_stateList.count() && m_stateList[next].pass == kLoopPass;
  if (comesToLoopPass || !IsLooping()) return SceneStagedComponent::NextState();

  SceneBaseMonsterComponent::NextState();
  const int loop = IndexOfState({kLoopPass, 1});
  if (loop < 0)
    return Log::error(concat("pass ", m_state->pass, ", batch ", m_state->batch, " loops, but the map has no pass ",
                             kLoopPass, ", batch 1"));
  m_refreshMonster.clear();
  MoveTo(m_stateList[loop]);
}

void SceneSinglePlayerComponent::SkipState(int pass, int batch) {
  const auto target = make<GamePassState>(pass, batch);
  if (*target < *m_state)
    return Log::error(concat("不能跳到这个批次,当前批次大于要跳的批次 pass : ", pass, "  batch : ", batch,
                             "  curPass : ", m_state->pass, "  curBatch : ", m_state->batch));
  const int index = IndexOfState(*target);
  if (index < 0) return Log::error(concat("mapFile中没有配置这个批次 pass : ", pass, "  batch : ", batch));
  MoveTo(m_stateList[index]);
}

void SceneSinglePlayerComponent::MoveTo(const Stage& stage) {
  if (!isAnyHeroInCombinedSkill()) {
    m_awaitedState = nullptr;
    return SceneStagedComponent::MoveTo(stage);
  }
  // What is asked for meanwhile counts from the same state: the farthest is meant.
  const auto target = make<GamePassState>(stage.pass, stage.batch);
  if (!m_awaitedState || *m_awaitedState < *target) m_awaitedState = target;
}

void SceneSinglePlayerComponent::AnnounceMove() {
  EventSys::AddEvent(EEventType::SceneMoveToNextState, m_state);
  EventSys::AddEvent(EEventType::SceneNextMonsterFinish, box(m_state->pass), box(m_state->batch));
  EventSys::AddEventNow(EEventType::Log_ToNextState, box(m_state->pass), box(m_state->batch));
}

void SceneSinglePlayerComponent::HandlePassADoor(EventArg pass, EventArg) {
  const auto number = argNumber(pass);
  const auto* doors = number ? m_doors.get(static_cast<int>(*number)) : nullptr;
  if (!doors) return;
  const bool waitsForAnother = std::ranges::any_of(*doors, [&](const Ptr<SceneDoor>& door) {
    return !door->isPassed() && door->reqItem()->m_batch == m_state->batch;
  });
  if (!waitsForAnother) NextState();
}

// ---- Monsters

SceneSinglePlayerComponent::MapItems SceneSinglePlayerComponent::DrawMonsters(const Ptr<GamePassState>& target) {
  SetMonsterRandomList();
  const MapItems items = GetRandomBossItems(target);
  GetRandomBossItems(m_state);
  return items;
}

void SceneSinglePlayerComponent::SetMonsterRandomList() {
  if (!isOnMap(MapKind::BAIHUA)) return m_bossRandomIDlist.clear();
  const auto challenge = CSCallLua::GetCurBaiHuaChallengeData();
  if (!challenge || challenge->count() < 2) return;
  const auto row = TableLoader::Instance()->GetEntry<ResBaiHuaList>(BaiHuaID((*challenge)[0], (*challenge)[1]));
  if (!row) return;
  m_bossRandomIDlist.clear();
  for (const auto& monster : row->monster) m_bossRandomIDlist.add(monster->id);
}

bool SceneSinglePlayerComponent::RefreshStateMonster(const GamePassState& state, bool announce) {
  const bool isNew = SceneStagedComponent::RefreshStateMonster(state, announce);
  if (isNew) m_nEnemyCount = GetEnemyCount();
  return isNew;
}

int SceneSinglePlayerComponent::GetEnemyCount() const {
  // Only this client's scripts ask.
  const SharedLogic::ForTheView onlyTold;
  const SceneActor* hero = Fight::Hero();
  return hero ? Fight::Actors().GetEnemys(hero).count() : 0;
}

// ---- The end

bool SceneSinglePlayerComponent::IsDecided() const {
  const auto& triggers = Fight::Map().m_triggerComponent;
  return m_outcome != Outcome::Open || (triggers && triggers->AwaitsVictory());
}

void SceneSinglePlayerComponent::HandleSceneFinish(EventArg code, EventArg) {
  const int result = static_cast<int>(argNumber(code).value_or(kFinishVictory));
  // The battle goes on around the fallen: poison takes the last enemy, or the time is up.
  if (m_outcome == Outcome::Fallen) {
    if (!m_lateResult) m_lateResult = result;
    return;
  }
  CompleteLevel();
  if (m_outcome == Outcome::Failed || (m_outcome == Outcome::Won && result != kFinishVictory)) return;
  result == kFinishVictory ? HandleLevelVictory() : HandleLevelFailure(result);
}

void SceneSinglePlayerComponent::GoOnAfterRevival() {
  if (m_outcome != Outcome::Fallen || BattleTeamMgr::Instance()->CheckIsPlayerCardDeadAll(Fight::LocalRid())) return;
  m_outcome = Outcome::Open;
  if (const auto result = std::exchange(m_lateResult, std::nullopt)) HandleSceneFinish(box(*result), nullptr);
}

void SceneSinglePlayerComponent::HandleLevelFailure(int code) {
  if (code != kFinishFailure) return;
  for (const auto& [type, event] : kFailureEvents) {
    if (type != Fight::Type()) continue;
    m_outcome = Outcome::Failed;
    EventSys::AddEvent(event, box(kFinishFailure));
  }
}

// The hero finishes its blow first. Its victory state tells the scripts when the pose is over.
void SceneSinglePlayerComponent::HandleLevelVictory() {
  m_outcome = Outcome::Won;
  TimerSys::Instance()->RemoveWaitUntilEvent(m_victoryWait);
  m_victoryWait =
      TimerSys::Instance()->AddWaitUntilEvent(weakly(this, &SceneSinglePlayerComponent::ChangeToVitoryState), [] {
        return std::ranges::none_of(Staging::Heroes(),
                                    [](const SceneActor* hero) { return hero->StateType == ActorStateType::Skill; });
      });
}

void SceneSinglePlayerComponent::ChangeToVitoryState(int) {
  bool isSomebodyAwaited = false;
  for (SceneActor* hero : Staging::Heroes()) {
    if (hero->StateType == ActorStateType::Victory) continue;
    hero->TryChangeState(VictoryEvent::Default());
    if (hero->StateType == ActorStateType::Victory) {
      if (Fight::Level() == ELevelStateType::Level_Complete) hero->ClearAttack();
    } else {
      isSomebodyAwaited |= mayPoseLater(*hero);
    }
  }
  if (isSomebodyAwaited) {
    m_poseRetry =
        TimerSys::Instance()->AddFrameEvtByLeftFrame(weakly(this, &SceneSinglePlayerComponent::ChangeToVitoryState), 1);
  } else if (const SceneActor* hero = Staging::Viewer(); hero && hero->StateType != ActorStateType::Victory) {
    // Where none of his cards is left, it is won all the same.
    VictoryState::ReportVictory();
  }
}

void SceneSinglePlayerComponent::HandleSceneQuit(EventArg code, EventArg) {
  if (argNumber(code) != kDungeonQuit) return;
  Fight::SetIgnoreDamage(Fight::Hero(), false);
  EventSys::AddEventNow(EEventType::ClearDamagePop);
}

// ---- The scene's trigger object

Ptr<SceneObject> SceneSinglePlayerComponent::SwapInTriggerObj() {
  const Ptr<SceneObject> used = SceneObject::findByTag(kTriggerObjectTag);
  if (!used || !CacheSceneGameObj) return used;
  const Ptr<SceneObject> fresh = std::exchange(CacheSceneGameObj, nullptr);
  fresh->transform()->setParent(used->transform()->parent(), false);
  fresh->setName(used->name());
  fresh->setTag(used->tag());
  // The old one first: its blocks take their cells off the map as it goes.
  destroyNow(used);
  fresh->setActive(true);
  return fresh;
}

void SceneSinglePlayerComponent::ReplaceTriggerObj() { CacheSceneTrriggerObjs(SwapInTriggerObj()); }

void SceneSinglePlayerComponent::CacheSceneTrriggerObjs(const Ptr<SceneObject>& live) {
  if (!live) return;
  CacheSceneGameObj = live->cloneAsleep();
  CacheSceneGameObj->setTag("Untagged");
  CacheSceneGameObj->setActive(false);
  CacheSceneGameObj->wake();
}

void SceneSinglePlayerComponent::ClearCacheTriggerObjs() {
  SwapInTriggerObj();
  destroy(std::exchange(CacheSceneGameObj, nullptr));
}

}  // namespace brelm
