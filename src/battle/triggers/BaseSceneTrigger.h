#pragma once
#include "battle/triggers/SceneTriggerConfig.h"
#include "core/events/EventArg.h"
#include "schema/enums/EEventType.h"

namespace brelm {

class SceneTriggerComponent;
struct ReqMapItem;

/// Something that happens on a map when its conditions hold.
///
/// It waits, is fired, counts down its delay if it has one, and is executed. If `Execute` answers true it runs on,
/// updated with every logic step and not fired again, until it calls `EndExecute`. Only executions without delay count
/// towards its limit and start its interval.
class BaseSceneTrigger : public Object {
 public:
  /// The parameters of an event that has fired it.
  struct ContionParam {
    Ptr<Object> m_param1, m_param2;
  };

  const Ptr<SceneTriggerConfig>& m_resSceneTrigger() const { return m_config; }
  /// Without a point it is active in every state.
  const Ptr<ReqMapItem>& reqMapItem() const { return m_mapItem; }
  /// The kinds of its conditions, in order.
  List<int> triggerConditionType() const;
  /// The component that has made it, until the visit is over.
  SceneTriggerComponent& Owner() const;
  bool IsVisitOver() const { return !m_owner; }
  int CompareTo(const BaseSceneTrigger& other) const;

  // ---- What a kind does

  /// Once, when it has its point and its configuration. False if they do not give it what it needs.
  virtual bool Prepare() { return true; }
  /// The visit is over.
  virtual void Dispose() {}
  /// May come more than once.
  virtual void Release() {}
  virtual void Update(VInt) {}
  virtual bool PreExecute() { return true; }
  virtual bool Execute() = 0;
  virtual void EndExecute();
  virtual void SkipTrigger() { EndExecute(); }
  virtual bool CanSkip() { return true; }
  /// It has run as often as it may.
  virtual bool CanRemove();

  // ---- How it is driven

  void AddParams(EventArg param1, EventArg param2) { m_params.add({param1, param2}); }
  void ClearParams() { m_params.clear(); }
  /// Executes it if so much of its delay has passed, else starts the countdown. True while it has more to do.
  bool BaseExecute(VInt delay);
  void BaseUpdate(VInt deltaTime);
  /// Shortens a countdown by so many seconds; without any, or once it runs, it is skipped.
  virtual void BaseSkipTrigger(VInt seconds);

  bool IsUpdate() const { return m_isUpdate; }
  bool Excuted() const { return m_excuteTime > 0; }
  bool IsCDTime() const;
  /// Tells the task's view how many have been killed. Task 0 is the trigger's own, if it has one.
  void UpdateTaskKillCount(int killCount, int taskID) const;

  VInt delayExecuteTime;

 protected:
  // Parameters by position. The kinds' table says how many a row must have; what lies beyond is `otherwise`.
  int Number(int index, int otherwise = 0) const;
  const std::string& Text(int index) const;
  /// The parameter is 1.
  bool Flag(int index) const { return Number(index) == 1; }

  /// Ends it, and is the answer of an `Execute` that has nothing left to do but must count as running.
  bool Finish() {
    EndExecute();
    return true;
  }
  /// The handler stays until `StopListening`, or the end of the visit.
  template <class Self>
  void Listen(EEventType event, void (Self::*handler)(EventArg, EventArg)) {
    Listen(event, bind(static_cast<Self*>(this), handler));
  }
  void StopListening();

  Ptr<SceneTriggerConfig> m_config;
  Ptr<ReqMapItem> m_mapItem;
  List<ContionParam> m_params;

 private:
  friend class SceneTriggerComponent;

  void Listen(EEventType event, const Delegate<void(EventArg, EventArg)>& handler);

  SceneTriggerComponent* m_owner = nullptr;
  bool m_isUpdate = false;
  /// Its own execution cannot fire it again.
  bool m_isExecuting = false;
  VInt m_delayLastTime;
  int m_excuteTime = 0;
  VInt m_nextExcuteTime, m_firedAt;
};

}  // namespace brelm
