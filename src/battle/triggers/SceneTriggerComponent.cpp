#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/Fight.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/triggers/LuaKinds.h"
#include "battle/triggers/conditions/ConditionKinds.h"
#include "battle/triggers/kinds/TriggerKinds.h"
#include "battle/triggers/kinds/monsters/BorrowedPoint.h"
#include "battle/triggers/kinds/monsters/SceneRendezvousTrigger.h"
#include "battle/triggers/kinds/staging/CameraTriggers.h"
#include "core/logging/LogTopics.h"
#include "core/systems/SystemManager.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/scene/SceneObject.h"
#include "lua/CLuaSys.h"
#include "lua/calls/Ask.h"
#include "lua/calls/ScenarioCalls.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "schema/map/map_file.h"
#include "schema/tables/scene_triggers.h"

namespace brelm {

namespace {

using ExecuteType = SceneTriggerExecuteType;

/// This row only has a boss's copy prepared.
constexpr int kPreparationOnlyRow = 400500;
constexpr int kDefaultCondition = static_cast<int>(SceneTriggerConditionType::Default);

/// A shared battle has been entered, and none of its frames has run here yet.
bool isBeforeFirstFrame() {
  return Fight::IsLockStep() && LockStep::Current().stage != ENLockStepStage::None && LockStep::ServerFrame() == 0;
}

/// A player has closed his talk or his movie.
bool isEndOfWindow(uint32_t event) {
  constexpr EEventType kEnds[] = {EEventType::NPC_TALK_FINISH, EEventType::SceneTrigger_FinishTalk,
                                  EEventType::SceneTrigger_MoviePlay_Finish};
  return std::ranges::find(kEnds, static_cast<EEventType>(event)) != std::end(kEnds);
}

bool hears(const BaseSceneTrigger& trigger, SceneTriggerComponent::Hearers hearers) {
  using enum SceneTriggerComponent::Hearers;
  return hearers == All ||
         SceneTriggerConfig::MayFollowOwnPlayer(trigger.m_resSceneTrigger()->type) == (hearers == OwnPlayers);
}

}  // namespace

SceneTriggerComponent::SceneTriggerComponent() = default;

SceneTriggerComponent::~SceneTriggerComponent() {
  for (const auto& trigger : m_created) trigger->m_owner = nullptr;
}

// ---- Its life

void SceneTriggerComponent::Init() {
  EventSys::RemoveHander(this);
  for (const ConditionKind& kind : ConditionKind::All())
    AddCondition(static_cast<int>(kind.type), static_cast<uint32_t>(kind.eventID), kind.create());
  InitLua();
  EventSys::AddHandler(EEventType::AddSceneTrigger, bind(this, &SceneTriggerComponent::HandleAddSceneTrigger));
  EventSys::AddHandler(EEventType::DisableSceneTrigger, bind(this, &SceneTriggerComponent::HandleDisableTrigger));
  EventSys::AddHandler(EEventType::ChangeStateFinish, bind(this, &SceneTriggerComponent::HandleStateFinish));
  BaseSceneComponent::Init();
}

void SceneTriggerComponent::AddCondition(int kind, uint32_t event, const Ptr<BaseCondition>& condition) {
  if (const auto replaced = std::exchange(m_eventTriggerConditions[kind], condition)) replaced->Dispose();
  // A kind that the scripts take over no longer hears its former event.
  const auto hear = [this, kind, event, mine = condition.raw()](EventArg param1, EventArg param2) {
    const bool isOnlyHere = Fight::IsLockStep() && isEndOfWindow(event);
    if (m_eventTriggerConditions.valueOr(kind, nullptr).raw() == mine)
      HandleTrigger(kind, param1, param2, {}, isOnlyHere ? Hearers::OwnPlayers : Hearers::All);
  };
  EventSys::AddHandler(event, weakly(this, hear));
  m_conditionEvents[kind] = event;
}

void SceneTriggerComponent::InitLua() {
  CLuaSys::Instance()->RequireFile("LuaSys.SceneTrigger.SceneTriggerType");
  const CSCallLua::Fields kinds(CLuaSys::Instance()->GetGlobalTablePath("SceneTriggerTable"));
  if (const auto triggers = kinds.Table("TriggerTypes"))
    m_luaTriggerTypes = Convert<OrderedMap<int, std::string>>::from(toValue(triggers));
  const auto conditions = kinds.Table("ConditionTypes");
  if (!conditions) return;
  // By number: a table of the scripts has no order that all clients share.
  std::map<int, Ptr<ScriptTable>> entries;
  conditions->each([&](const Value& kind, const Value& entry) {
    entries[Convert<int>::from(kind)] = as<ScriptTable>(entry.object());
  });
  for (const auto& [kind, entry] : entries)
    AddCondition(kind, entry->get<int>("eventType"), LuaCondition::Load(entry->get<std::string>("luaFileName")));
}

void SceneTriggerComponent::Enter() {
  ReleaseTriggerInfo();
  m_isUsing = true;
  m_useTriggerLog = LogTopics::Shared().triggers;
  m_log = {};
  m_triggerParams.clear();
  m_disableTriggers.clear();
  if (!m_bossComeRoot) {
    m_bossComeRoot = SceneObject::create("BossCome");
    m_bossComeRoot->setTag("AutoAdd");
  }
  const Ptr<ReqMap> map = MapDatas::Instance()->GetCurrentReqMap();
  if (!map) return;

  const int difficulty = CSCallLua::ScenarioSys_GetCurrentMapDiff();
  for (const Ptr<ReqMapItem>& item : walk(map->m_mapItemList)) {
    if (item->m_isTrigger) AddPointTrigger(item, difficulty);
  }
  HandleAddWaveTrigger(map->m_editWaveList);
  HandleAddFinishTrigger();
  for (auto& [kind, waiting] : m_sceneTriggers)
    waiting.sort([](const auto& a, const auto& b) { return a->CompareTo(*b) > 0; });

  const auto step = bind(this, &SceneTriggerComponent::UpdateLogic);
  SystemManager::Instance()->UnRegisterUpdateLogic(step);
  SystemManager::Instance()->RegisterUpdateLogic(step);
}

void SceneTriggerComponent::Update() {
  if (!Fight::IsLockStep()) guard([this] { UpdateLogic(Fight::FrameTime()); });
}

void SceneTriggerComponent::UpdateLogic(const VInt& deltaTime) {
  DropEnded();
  const int visit = m_visit;
  for (const auto& trigger : std::exchange(m_untilFirstFrame, {})) {
    if (m_visit == visit) trigger();
  }
  for (const Ptr<BaseSceneTrigger>& trigger : Triggers(m_usingSceneTriggers)) {
    if (m_visit != visit) return;
    if (!m_disableTriggers.contains(trigger->m_config->ID) && !m_tesmpRemoveList.contains(trigger))
      guard([&] { trigger->BaseUpdate(deltaTime); });
  }
  DropEnded();
}

void SceneTriggerComponent::DropEnded() {
  for (const auto& trigger : m_tesmpRemoveList) m_usingSceneTriggers.remove(trigger);
  m_tesmpRemoveList.clear();
}

void SceneTriggerComponent::Leave() {
  if (!std::exchange(m_isUsing, false)) return ReleaseTriggerInfo();
  if (const auto& systems = SystemManager::InstanceIfExists())
    systems->UnRegisterUpdateLogic(bind(this, &SceneTriggerComponent::UpdateLogic));
  DropEnded();
  for (const Ptr<BaseSceneTrigger>& trigger : Triggers(m_usingSceneTriggers)) {
    if (trigger->IsUpdate()) guard([&] { trigger->EndExecute(); });
  }
  m_sceneCreatures.clear();
  m_disableTriggers.clear();
  ClearBossList();
  if (m_bossComeRoot) destroy(std::exchange(m_bossComeRoot, nullptr));
  ReleaseTriggerInfo();

  // Left in the middle of a boss's entrance: the trigger that would end it never comes.
  if (const auto& show = SceneActorShowCtrlSys::InstanceIfExists(); show && show->GetIsBossComingState()) {
    show->SetBossComingState(false);
    Fight::EnableAI(true);
  }
}

void SceneTriggerComponent::Reset() {
  ClearBossList();
  ReleaseTriggerInfo();
}

void SceneTriggerComponent::Release() {
  Leave();
  EventSys::RemoveHander(this);
  for (const auto& [kind, condition] : m_eventTriggerConditions) condition->Dispose();
  m_eventTriggerConditions.clear();
  m_conditionEvents.clear();
  m_triggerParams.clear();
  m_disableTriggers.clear();
}

void SceneTriggerComponent::ReleaseTriggerInfo() {
  ++m_visit;
  for (List<LifePtr<SceneActor>>* heroes : {&m_seated, &m_hidden, &m_disarmed}) heroes->clear();
  m_untilFirstFrame.clear();
  m_sceneTriggers.clear();
  m_usingSceneTriggers.clear();
  m_tesmpRemoveList.clear();
  for (const Ptr<BaseSceneTrigger>& trigger : std::exchange(m_created, {})) {
    guard([&] { trigger->Release(); });
    trigger->StopListening();
    trigger->Dispose();
    trigger->m_owner = nullptr;
  }
  if (const auto& timers = TimerSys::InstanceIfExists()) {
    for (const int timer : m_timers) {
      timers->RemoveTimerEvt(timer);
      timers->RemoveFrameEvtByLeftFrame(timer);
    }
  }
  m_timers.clear();
  for (const auto* conditions : {&m_eventTriggerConditions, &m_ownConditions}) {
    for (const auto& [kind, condition] : *conditions) guard([&] { condition->Release(); });
  }
  m_ownConditions.clear();
  DungeonMoveMainCameraTrigger::OnRelease();
  SceneRendezvousTrigger::ResetCounts();
}

// ---- Adding and removing

bool SceneTriggerComponent::CanTriggerAdd(const Ptr<Row>& row, int difficulty) const {
  if (row->Difficulty.empty()) return true;
  const int group = difficulty <= 2 ? 1 : difficulty <= 4 ? 2 : 3;
  return difficulty <= 5 && Fight::ParseList(row->Difficulty).contains(group);
}

bool SceneTriggerComponent::CanTriggerAdd(const Ptr<Row>& row) const {
  constexpr int kOrdinary = 0, kAlways = 1, kTrial = 2;
  return row->isComplete == kAlways || row->isComplete == (Fight::Map().m_isFuBenTrial ? kTrial : kOrdinary);
}

void SceneTriggerComponent::AddPointTrigger(const Ptr<ReqMapItem>& item, int difficulty) {
  const Ptr<Row> row = Fight::Row<ResSceneTriggerList>(item->m_triggerId);
  if (!row)
    Log::error(
        concat("Point ", item->m_uid, " of the map wants scene trigger ", item->m_triggerId, ", which has no row"));
  if (!row || !CanTriggerAdd(row, difficulty) || !CanTriggerAdd(row)) return;
  if (row->type == static_cast<int>(ExecuteType::BossComePrepareTrigger)) HandleBossComing(*row, item);
  if (row->ID != kPreparationOnlyRow) AddSceneTrigger(row, item, 0);
}

void SceneTriggerComponent::HandleAddSceneTrigger(EventArg id, EventArg taskID) {
  const auto number = argNumber(id);
  const Ptr<Row> row = number ? Fight::Row<ResSceneTriggerList>(*number) : nullptr;
  if (row && SceneTriggerConfig::MayScriptsChange(row->type))
    AddSceneTrigger(row, nullptr, static_cast<int>(argNumber(taskID).value_or(0)));
}

void SceneTriggerComponent::HandleDisableTrigger(EventArg ids, EventArg isDisabled) {
  const std::string* list = argText(ids);
  if (!list) return;
  for (const int id : Fight::ParseList(*list)) {
    const Ptr<Row> row = Fight::Row<ResSceneTriggerList>(id);
    if (!SceneTriggerConfig::MayScriptsChange(row ? row->type : 0)) continue;
    argFlag(isDisabled) == true ? m_disableTriggers.add(id) : m_disableTriggers.remove(id);
  }
}

void SceneTriggerComponent::AddSceneTrigger(const Ptr<Row>& row, const Ptr<ReqMapItem>& item, int taskID) {
  AddSceneTrigger(make<SceneTriggerConfig>(*row, taskID), item);
}

void SceneTriggerComponent::AddSceneTrigger_Lua(int, const Ptr<Row>& row, const Ptr<ReqMapItem>& item, int taskID) {
  AddSceneTrigger(row, item, taskID);
}

void SceneTriggerComponent::AddSceneTrigger_Lua(int, const Ptr<SceneTriggerConfig>& config,
                                                const Ptr<ReqMapItem>& item) {
  AddSceneTrigger(config, item);
}

void SceneTriggerComponent::AddSceneTrigger(const Ptr<SceneTriggerConfig>& config, const Ptr<ReqMapItem>& item) {
  const Ptr<BaseSceneTrigger> trigger = CreateSceneTrigger(config, item);
  if (!trigger) return;
  List<int>& conditions = m_log.Of(item, config->ID).m_conditions;
  conditions.clear();
  for (const auto& condition : config->condition) conditions.add(condition->type);
  for (const int kind : trigger->triggerConditionType()) {
    if (Triggers& waiting = m_sceneTriggers[kind]; waiting.empty() || waiting.back() != trigger) waiting.add(trigger);
  }
}

Ptr<BaseSceneTrigger> SceneTriggerComponent::CreateSceneTrigger(const Ptr<SceneTriggerConfig>& config,
                                                                const Ptr<ReqMapItem>& item) {
  std::string complaint = CheckConditions(*config);
  if (const Ptr<BaseSceneTrigger> trigger = complaint.empty() ? Construct(*config, complaint) : nullptr) {
    trigger->m_owner = this;
    trigger->m_config = config;
    trigger->m_mapItem = item;
    trigger->delayExecuteTime = Fight::Milliseconds(config->delayTriggerTime);
    m_created.add(trigger);
    if (trigger->Prepare()) return trigger;
    complaint = "its parameters or its point do not give its kind what it needs";
  }
  Log::error(concat("Scene trigger ", config->ID, " \"", config->name, "\" of kind ", config->type,
                    " is left out: ", complaint));
  return nullptr;
}

Ptr<BaseSceneTrigger> SceneTriggerComponent::Construct(const SceneTriggerConfig& config, std::string& complaint) const {
  if (const std::string* module = config.IsLuaKind() ? m_luaTriggerTypes.get(config.type) : nullptr)
    return make<LuaSceneTrigger>(*module);
  const TriggerKind* kind = TriggerKind::Find(config.type);
  complaint = kind ? kind->needs.Complain(config.numParam, config.strParam) : "there is no such kind";
  return complaint.empty() ? kind->create() : nullptr;
}

std::string SceneTriggerComponent::CheckConditions(const SceneTriggerConfig& config) const {
  for (const auto& condition : config.condition) {
    if (condition->type == SceneTriggerConditionConfig::kNone) continue;
    const Ptr<BaseCondition> known = m_eventTriggerConditions.valueOr(condition->type, nullptr);
    if (!known) return concat("there is no condition of kind ", condition->type);
    if (as<LuaCondition>(known)) continue;
    const std::string lack =
        ConditionKind::Find(condition->type)->needs.Complain(condition->NumParam, condition->StrParam);
    if (!lack.empty()) return concat("for its condition of kind ", condition->type, " ", lack);
  }
  return "";
}

void SceneTriggerComponent::RemoveTrigger(const Ptr<BaseSceneTrigger>& trigger) {
  RemoveTriggerWithoutUsing(trigger, true);
  trigger->Release();
  m_tesmpRemoveList.add(trigger);
}

void SceneTriggerComponent::RemoveTriggerWithoutUsing(const Ptr<BaseSceneTrigger>& trigger, bool needCheck) {
  if (needCheck && !trigger->CanRemove()) return;
  // The caller's reference may be into one of these lists.
  const Ptr<BaseSceneTrigger> held = trigger;
  for (const int kind : held->triggerConditionType()) {
    if (Triggers* waiting = m_sceneTriggers.get(kind)) waiting->remove(held);
  }
  if (!m_usingSceneTriggers.contains(held)) held->Release();
}

// ---- Firing

void SceneTriggerComponent::HandleStateFinish(EventArg, EventArg) {
  TriggerCondition(kDefaultCondition, nullptr, nullptr);
}

void SceneTriggerComponent::HandleTrigger(int kind, EventArg param1, EventArg param2, VInt delay, Hearers hearers) {
  const Ptr<GamePassState> state = Fight::State();
  if (!state) return;
  if (hearers != Hearers::OwnPlayers && m_eventTriggerConditions.contains(kind))
    m_triggerParams[kind].Record(param1, param2, *state);
  TriggerCondition(kind, param1, param2, delay, hearers);
}

void SceneTriggerComponent::TriggerCondition(int kind, EventArg param1, EventArg param2, VInt delay, Hearers hearers) {
  // Each client loads in its own time. What triggers do, and their timers, must begin in the same frame everywhere.
  if (isBeforeFirstFrame())
    return m_untilFirstFrame.add([=, this] { TriggerCondition(kind, param1, param2, delay, hearers); });
  const Triggers* waiting = m_sceneTriggers.get(kind);
  if (!m_isUsing || !waiting || waiting->empty() || !Fight::State()) return;
  // All are judged by the state in which the event came, although one of them may move the dungeon on.
  const Ptr<GamePassState> state = Fight::State()->Copy();
  const Ptr<SceneTriggerComponent> held(this);
  const int visit = m_visit;
  const Triggers candidates = *waiting;
  for (int i = candidates.count() - 1; i >= 0 && m_visit == visit; --i) {
    if (hears(*candidates[i], hearers) && IsReady(candidates[i], state) &&
        m_sceneTriggers[kind].contains(candidates[i]))
      guard([&] { Test(candidates[i], kind, param1, param2, delay); });
  }
}

bool SceneTriggerComponent::IsReady(const Ptr<BaseSceneTrigger>& trigger, const Ptr<GamePassState>& state) const {
  if (trigger->m_mapItem && !ActiveInCurState(trigger->m_mapItem->GetState(), state, false)) return false;
  return !trigger->m_isExecuting && !m_disableTriggers.contains(trigger->m_config->ID) &&
         !m_usingSceneTriggers.contains(trigger) && !trigger->IsCDTime();
}

Ptr<BaseCondition> SceneTriggerComponent::ConditionFor(const SceneTriggerConfig& config, int type) {
  const Ptr<BaseCondition> condition = m_eventTriggerConditions.valueOr(type, nullptr);
  const bool isOwn = Fight::IsLockStep() && SceneTriggerConfig::MayFollowOwnPlayer(config.type);
  if (!isOwn || !condition || as<LuaCondition>(condition)) return condition;
  Ptr<BaseCondition>& own = m_ownConditions[type];
  if (!own) own = ConditionKind::Find(type)->create();
  return own;
}

void SceneTriggerComponent::Test(const Ptr<BaseSceneTrigger>& trigger, int kind, EventArg param1, EventArg param2,
                                 VInt delay) {
  const Ptr<Object> none;
  const int visit = m_visit;
  bool allHold = true, isEventTaken = false, lastSawEvent = false;
  // Also after one has failed: some of them count.
  for (int i = 0; i < trigger->m_config->condition.count() && m_visit == visit; ++i) {
    const int type = trigger->m_config->condition[i]->type;
    if (type == SceneTriggerConditionConfig::kNone) continue;
    lastSawEvent = type == kind && !std::exchange(isEventTaken, true);
    const Ptr<BaseCondition> condition = ConditionFor(*trigger->m_config, type);
    if (condition && condition->CheckCondition(trigger, lastSawEvent ? param1 : none, lastSawEvent ? param2 : none, i))
      continue;
    allHold = false;
    if (m_useTriggerLog) m_log.Of(trigger->m_mapItem, trigger->m_config->ID).NoteFailure(i);
  }
  if (allHold && m_visit == visit) Fire(trigger, lastSawEvent ? param1 : none, lastSawEvent ? param2 : none, delay);
}

void SceneTriggerComponent::Fire(const Ptr<BaseSceneTrigger>& trigger, EventArg param1, EventArg param2, VInt delay) {
  const SceneTriggerConfig& config = *trigger->m_config;
  const Ptr<ReqMapItem>& item = trigger->m_mapItem;
  if (m_useTriggerLog) m_log.Of(item, config.ID).NoteFiring();
  const bool runsOnce = trigger->CanRemove();
  if (runsOnce && trigger->Excuted()) return;
  ExecuteTrigger(trigger, param1, param2, delay);

  const bool belongsToLoop = item &&
                             (config.Is(ExecuteType::NextStateTrigger) || config.Is(ExecuteType::PlayFightBossAudio)) &&
                             checkIsLoopCreateMonster(item->m_batch, item->m_pass);
  if (trigger->m_owner && (runsOnce ? !belongsToLoop : trigger->CanRemove())) RemoveTriggerWithoutUsing(trigger, false);
}

void SceneTriggerComponent::ExecuteTrigger(const Ptr<BaseSceneTrigger>& trigger, EventArg param1, EventArg param2,
                                           VInt delay) {
  const Ptr<BaseSceneTrigger> held = trigger;
  if (!held->m_owner) return;
  const SceneTriggerConfig& config = *held->m_config;
  if (LockStep::IsLogging()) {
    constexpr int kStackDepth = 15;
    const BaseSceneTrigger& kind = *held;
    LockStep::Log("ExecuteTrigger Type:", readableName(typeid(kind).name()), " id:", config.ID,
                  " intType:", config.type, BrelmTools::GetStackInfo(kStackDepth));
  }
  // The note of an earlier end must not stop this run.
  if (!m_usingSceneTriggers.contains(held))
    m_tesmpRemoveList.removeIf([&](const auto& ended) { return ended == held; });
  held->AddParams(param1, param2);
  bool runsOn = false;
  held->m_isExecuting = true;
  guard([&] { runsOn = held->BaseExecute(delay); });
  held->m_isExecuting = false;
  if (runsOn && held->m_owner && !m_usingSceneTriggers.contains(held)) m_usingSceneTriggers.add(held);
  EventSys::AddEventNow(EEventType::SceneTriggerExecute, box(config.ID));
}

void SceneTriggerComponent::HandleTriggerLog() const {
  if (m_useTriggerLog && Fight::State()) m_log.Write(*Fight::State());
}

// ---- For triggers and conditions

bool SceneTriggerComponent::ActiveInCurState(const Ptr<GamePassState>& triggerState, const Ptr<GamePassState>& curState,
                                             bool canExcuteAfter) {
  constexpr int kAny = -1;
  if (!triggerState || !curState) return false;
  if (canExcuteAfter || Fight::Map().m_currentMapIsOnline) return *triggerState <= *curState;
  if (triggerState->batch == kAny) return triggerState->pass == curState->pass || triggerState->pass == kAny;
  return *triggerState == *curState;
}

bool SceneTriggerComponent::checkIsLoopCreateMonster(int batch, int pass) const {
  if (const auto* libraries = MapDatas::Instance()->GetMapItemListOfType(PointType::PT_MonsterLib)) {
    for (const Ptr<ReqMapItem>& library : *libraries) {
      if (library->m_batch == batch && library->m_pass == pass) return library->m_isLoopCreate;
    }
  }
  return false;
}

bool SceneTriggerComponent::CheckHaveMainCameraTrigger() const {
  constexpr int kOpeningMove = 3;
  for (const auto& [kind, waiting] : m_sceneTriggers) {
    for (const auto& trigger : waiting) {
      if (trigger->m_config->Is(ExecuteType::DungeonMoveMainCameraTrigger) && trigger->Number(3) == kOpeningMove)
        return true;
    }
  }
  return false;
}

bool SceneTriggerComponent::HasTalk(int talk) const {
  const auto opensIt = [talk](const Ptr<BaseSceneTrigger>& trigger) {
    const SceneTriggerConfig& config = *trigger->m_config;
    return (config.Is(ExecuteType::ScenePlotTrigger) || config.type == SceneTriggerConfig::kLuaPlotKind) &&
           trigger->Number(0) == talk;
  };
  return std::ranges::any_of(m_sceneTriggers,
                             [&](const auto& waiting) { return std::ranges::any_of(waiting.second, opensIt); });
}

bool SceneTriggerComponent::AwaitsVictory() const {
  return std::ranges::any_of(m_usingSceneTriggers, [this](const Ptr<BaseSceneTrigger>& trigger) {
    return trigger->m_config->Is(ExecuteType::SceneFinishTrigger) && trigger->Number(0) == 0 && IsWon(*trigger) &&
           !m_disableTriggers.contains(trigger->m_config->ID) && !m_tesmpRemoveList.contains(trigger);
  });
}

/// A long delay is time to hold out in, and to lose, unless the fight has been stopped for the same deed. It is also
/// stopped for a defeat.
bool SceneTriggerComponent::IsWon(const BaseSceneTrigger& victory) const {
  // Of a deed's events some are queued, and come a few frames later.
  constexpr VInt kLongestEpilogue = 10, kOneDeed{0.2f};
  return victory.IsUpdate() || victory.delayExecuteTime <= kLongestEpilogue ||
         (Fight::Level() == ELevelStateType::Level_WaitAccount &&
          VInt::Abs(m_stoppedAt - victory.m_firedAt) <= kOneDeed);
}

void SceneTriggerComponent::NoteStop(const BaseSceneTrigger& stop) {
  if (Fight::Level() != ELevelStateType::Level_WaitAccount) m_stoppedAt = stop.m_firedAt;
}

const List<Ptr<TriggerEventParamData>>& SceneTriggerComponent::GetTriggerParams(int kind) const {
  static const TriggerHistory empty;
  const TriggerHistory* history = m_triggerParams.get(kind);
  return (history ? *history : empty).Events();
}

void SceneTriggerComponent::AddSceneCreature(const Ptr<InstanceObject>& instance, int id) {
  if (m_sceneCreatures.contains(id)) return Log::error(concat("There is a scene creature ", id, " already"));
  const auto creature = m_sceneCreatures[id] = make<SceneTriggerCreature>();
  creature->m_instance = instance;
  creature->m_id = id;
}

Ptr<SceneTriggerComponent::SceneTriggerCreature> SceneTriggerComponent::GetSceneCreature(int id) const {
  return m_sceneCreatures.valueOr(id, nullptr);
}

void SceneTriggerComponent::After(float seconds, const Delegate<void()>& action) {
  m_timers.add(TimerSys::Instance()->AddTimerEventByLeftTime([action](int) { action(); }, seconds, true));
}

void SceneTriggerComponent::AfterFrames(int frames, const Delegate<void()>& action) {
  m_timers.add(TimerSys::Instance()->AddFrameEvtByLeftFrame([action](int) { action(); }, frames));
}

void SceneTriggerComponent::EndForAll(EEventType end, EventArg what) {
  if (!Fight::IsLockStep()) return;
  AfterFrames(1, weakly(this, [this, end, what] {
                for (const auto& [kind, event] : m_conditionEvents) {
                  if (event == static_cast<uint32_t>(end)) HandleTrigger(kind, what, nullptr, {}, Hearers::Battles);
                }
              }));
}

void SceneTriggerComponent::EndTalkForAll(int talk) {
  for (const EEventType end : {EEventType::NPC_TALK_FINISH, EEventType::SceneTrigger_FinishTalk})
    EndForAll(end, box(talk));
}

// ---- The copies of bosses

void SceneTriggerComponent::HandleBossComing(const Row& row, const Ptr<ReqMapItem>& item) {
  if (row.numParam.count() < 2 || m_bosslist.contains(row.numParam[1])) return;
  const int monsterID = item->m_id = row.numParam[1];
  item->m_pointType = static_cast<int>(PointType::PT_BossCome);
  BorrowedPoint::Move(*item, row.strParam.count() > 2 ? row.strParam[2] : "",
                      row.strParam.count() > 1 ? row.strParam[1] : "");
  if (SceneActor* boss = Fight::Creator().InitNewMonster(item, 0, m_bossComeRoot)) {
    boss->SetAIEnable(false);
    m_bosslist[monsterID] = boss;
  }
  item->m_pointType = static_cast<int>(PointType::SceneTriggerId);
}

void SceneTriggerComponent::ClearBossList() {
  for (const auto& [id, boss] : std::exchange(m_bosslist, {})) {
    if (boss && GameActorMgrHelper::InstanceIfExists()) Fight::Creator().Destroy(boss->m_SerialID, true);
  }
}

}  // namespace brelm
