#pragma once
#include "battle/BaseSceneComponent.h"
#include "battle/triggers/BaseSceneTrigger.h"
#include "battle/triggers/TriggerHistory.h"
#include "battle/triggers/TriggerLog.h"

namespace engine {
class SceneObject;
}
namespace brelm_resource {
struct ResMapType;
}

namespace brelm {

class BaseCondition;
class InstanceObject;
class SceneActor;

/// The script of a map. Points of the map name rows of the trigger table; at the entry each becomes a trigger that
/// waits for its conditions. Every kind of condition listens to one event: when that comes, the triggers that have
/// such a condition and belong to the current state are tested, and fire if all their conditions hold.
///
/// A trigger may add and remove others, or end the battle, while it runs. Nothing of a visit outlasts `Leave`: no
/// trigger, no timer and no handler of theirs.
class SceneTriggerComponent : public BaseSceneComponent {
 public:
  using Triggers = List<Ptr<BaseSceneTrigger>>;
  using Row = brelm_resource::ResSceneTrigger;

  /// Something that one trigger has made for another.
  struct SceneTriggerCreature : Object {
    Ptr<InstanceObject> m_instance;
    int m_id = 0;
  };

  SceneTriggerComponent();
  ~SceneTriggerComponent() override;

  void Init() override;
  void Enter() override;
  void QuickEnter() override { Enter(); }
  void Update() override;
  void UpdateLogic(const VInt& deltaTime);
  void Leave() override;
  void Reset() override;
  void Release() override;
  bool isUpdate() const override { return true; }

  // ---- Adding and removing. A row of an unknown kind, or with too few parameters, is named in the log and left out.

  void AddSceneTrigger(const Ptr<Row>& row, const Ptr<ReqMapItem>& item, int taskID);
  void AddSceneTrigger(const Ptr<SceneTriggerConfig>& config, const Ptr<ReqMapItem>& item);
  /// The same under the names that scripts use for kinds of their own.
  void AddSceneTrigger_Lua(int type, const Ptr<Row>& row, const Ptr<ReqMapItem>& item, int taskID);
  void AddSceneTrigger_Lua(int type, const Ptr<SceneTriggerConfig>& config, const Ptr<ReqMapItem>& item);
  /// One that does not wait for anything yet, or none.
  Ptr<BaseSceneTrigger> CreateSceneTrigger(const Ptr<SceneTriggerConfig>& config, const Ptr<ReqMapItem>& item);
  /// It has ended. If it may run again it goes on waiting.
  void RemoveTrigger(const Ptr<BaseSceneTrigger>& trigger);
  /// It waits no more; with `needCheck` only if it has run as often as it may.
  void RemoveTriggerWithoutUsing(const Ptr<BaseSceneTrigger>& trigger, bool needCheck);
  /// Whether the row is meant for this difficulty, and for a trial or an ordinary visit.
  bool CanTriggerAdd(const Ptr<Row>& row, int difficulty) const;
  bool CanTriggerAdd(const Ptr<Row>& row) const;

  /// The triggers by which a dungeon's type is won, lost, stopped and begun.
  void HandleAddFinishTrigger();
  void HandleAddSucTrigger(const Ptr<brelm_resource::ResMapType>& type);
  void HandleAddFailTrigger(const Ptr<brelm_resource::ResMapType>& type);
  void HandleAddStopTrigger(const Ptr<brelm_resource::ResMapType>& type);
  void HandleAddBeginTrigger(const Ptr<brelm_resource::ResMapType>& type);

  // ---- Firing

  /// In a shared battle a window ends for each player when he closes it, which only sights and sounds may follow, and
  /// for the battle by `EndForAll`.
  enum class Hearers { All, OwnPlayers, Battles };
  /// Notes an event for the kind of condition and tests the triggers that wait for it.
  void HandleTrigger(int kind, EventArg param1, EventArg param2, VInt delay = {}, Hearers hearers = Hearers::All);
  void TriggerCondition(int kind, EventArg param1, EventArg param2, VInt delay = {}, Hearers hearers = Hearers::All);
  void ExecuteTrigger(const Ptr<BaseSceneTrigger>& trigger, EventArg param1, EventArg param2, VInt delay);

  // ---- For triggers and conditions

  /// Whether something placed at one state counts at another: -1 is any batch, or any pass and batch. On online maps,
  /// and with `canExcuteAfter`, it counts from its state on.
  static bool ActiveInCurState(const Ptr<GamePassState>& triggerState, const Ptr<GamePassState>& curState,
                               bool canExcuteAfter);
  /// The monster library of that state brings its monsters again and again.
  bool checkIsLoopCreateMonster(int batch, int pass) const;
  bool CheckHaveMainCameraTrigger() const;
  /// One of those that wait opens that talk.
  bool HasTalk(int talk) const;
  /// It is won, and the victory waits for its delay or is counted down.
  bool AwaitsVictory() const;
  /// The fight is about to be stopped, for a deed or a defeat.
  void NoteStop(const BaseSceneTrigger& stop);
  /// Those that wait, by kind of condition; the last of a list is tested first.
  const OrderedMap<int, Triggers>& GetSceneTrigger() const { return m_sceneTriggers; }
  const List<Ptr<TriggerEventParamData>>& GetTriggerParams(int kind) const;
  /// An id that is taken is refused with an error.
  void AddSceneCreature(const Ptr<InstanceObject>& instance, int id);
  Ptr<SceneTriggerCreature> GetSceneCreature(int id) const;

  /// Timers that end with the visit: after seconds of real time, or after frames.
  void After(float seconds, const Delegate<void()>& action);
  void AfterFrames(int frames, const Delegate<void()>& action);
  /// A window has opened whose end is that event. In a shared battle each player closes his own when he likes, so for
  /// the conditions there it ends in the next frame.
  void EndForAll(EEventType end, EventArg what);
  void EndTalkForAll(int talk);
  /// From `Enter` to `Leave`.
  bool IsUsing() const { return m_isUsing; }

  /// Parent of the copies of bosses that play their entrances.
  const Ptr<SceneObject>& bossComeRoot() const { return m_bossComeRoot; }
  /// Those copies by monster id.
  OrderedMap<int, LifePtr<SceneActor>> m_bosslist;
  /// The heroes whom triggers have put on something, hidden or disarmed, until others end it (`Staging::WithFormer`).
  List<LifePtr<SceneActor>> m_seated, m_hidden, m_disarmed;

  /// Keeps the TriggerLog; every entry switches it off, unless that is a log topic that was asked for.
  bool m_useTriggerLog = false;
  void HandleTriggerLog() const;

 private:
  void AddCondition(int kind, uint32_t event, const Ptr<BaseCondition>& condition);
  void InitLua();
  void HandleAddSceneTrigger(EventArg id, EventArg taskID);
  void HandleDisableTrigger(EventArg ids, EventArg isDisabled);
  void HandleStateFinish(EventArg, EventArg);

  void AddPointTrigger(const Ptr<ReqMapItem>& item, int difficulty);
  void HandleAddWaveTrigger(const List<int>& waves);
  void HandleBossComing(const Row& row, const Ptr<ReqMapItem>& item);
  Ptr<BaseSceneTrigger> Construct(const SceneTriggerConfig& config, std::string& complaint) const;
  std::string CheckConditions(const SceneTriggerConfig& config) const;

  bool IsReady(const Ptr<BaseSceneTrigger>& trigger, const Ptr<GamePassState>& state) const;
  Ptr<BaseCondition> ConditionFor(const SceneTriggerConfig& config, int type);
  void Test(const Ptr<BaseSceneTrigger>& trigger, int kind, EventArg param1, EventArg param2, VInt delay);
  void Fire(const Ptr<BaseSceneTrigger>& trigger, EventArg param1, EventArg param2, VInt delay);
  void DropEnded();
  bool IsWon(const BaseSceneTrigger& victory) const;

  void ClearBossList();
  /// Nothing that it has made acts any more.
  void ReleaseTriggerInfo();

  /// What the loading of a shared battle has set off.
  List<Delegate<void()>> m_untilFirstFrame;
  bool m_isUsing = false;
  /// Changes with every entry and every end, which a trigger may bring about while others wait for their turn.
  int m_visit = 0;
  OrderedMap<int, Ptr<BaseCondition>> m_eventTriggerConditions;
  /// In their place in a shared battle, for triggers that may follow one player: what those have counted here must not
  /// count for the others.
  OrderedMap<int, Ptr<BaseCondition>> m_ownConditions;
  /// What each of them listens to.
  OrderedMap<int, uint32_t> m_conditionEvents;
  /// Modules by kind.
  OrderedMap<int, std::string> m_luaTriggerTypes;

  OrderedMap<int, Triggers> m_sceneTriggers;
  Triggers m_usingSceneTriggers;
  /// They have ended and stop running with the next logic step.
  Triggers m_tesmpRemoveList;
  /// All of this visit: one that neither waits nor runs may still listen to events.
  Triggers m_created;
  OrderedSet<int> m_disableTriggers;
  /// When the deed or the defeat came for which the fight has been stopped.
  VInt m_stoppedAt;
  OrderedMap<int, TriggerHistory> m_triggerParams;
  OrderedSet<int> m_timers;

  OrderedMap<int, Ptr<SceneTriggerCreature>> m_sceneCreatures;
  Ptr<SceneObject> m_bossComeRoot;
  TriggerLog m_log;
};

}  // namespace brelm
