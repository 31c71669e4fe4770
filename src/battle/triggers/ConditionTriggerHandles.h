#pragma once
#include <set>
#include "core/events/EventArg.h"
#include "schema/enums/EEventType.h"
namespace brelm_resource {
struct ResConditionTrigger;
}

namespace brelm {

class BaseSceneActor;

/// The rows of one kind of condition trigger on this map, and what is shown when an event matches one.
class BaseConditionTriggerHandle : public Object {
 public:
  using ConditionTriggerConfig = Ptr<brelm_resource::ResConditionTrigger>;

  virtual void Init();
  virtual void EventHandler(EventArg param1, EventArg param2) = 0;
  virtual void Reset() {}
  /// What waits for its delay is not shown.
  void ClearTimer();

  /// The first parameter of each is the map.
  List<ConditionTriggerConfig> m_TypeResInfo;
  int m_ConditionParamCount = 0;
  EEventType m_eevent{};

 protected:
  /// By its chance and after its delay.
  void Process(const ConditionTriggerConfig& row, BaseSceneActor* target = nullptr);
  static bool HasFlow();
  /// In a single dungeon, those whose second and third parameter are the pass and the batch.
  List<ConditionTriggerConfig> RowsOfThisState(bool minusOneIsAny) const;

 private:
  static void Execute(const ConditionTriggerConfig& row, BaseSceneActor* target);
  void HandleDungeonEnd(EventArg, EventArg) { ClearTimer(); }

  List<int> m_timerList;
};

struct EnterSingleFubenHandle : BaseConditionTriggerHandle {
  void EventHandler(EventArg, EventArg) override;
};
struct SingleFubenMeetMonsterHandle : BaseConditionTriggerHandle {
  void EventHandler(EventArg actor, EventArg) override;
};
struct SingleFubenMonsterDeadHandle : BaseConditionTriggerHandle {
  void EventHandler(EventArg actor, EventArg) override;
};
struct SingleFubenChangeBatchPass : BaseConditionTriggerHandle {
  void EventHandler(EventArg, EventArg) override;
};
/// No kind of row has it. Its first parameter is a monster, or -1 for anybody.
struct FengYaoBossGetOwner : BaseConditionTriggerHandle {
  void EventHandler(EventArg actor, EventArg) override;
};

class SingleFubenMonsterHpChangeHandle : public BaseConditionTriggerHandle {
  void EventHandler(EventArg actor, EventArg) override;
  void Reset() override { m_CantShowActorSeq.clear(); }

  /// Serial id and row of what has been shown.
  std::set<std::pair<int64_t, int>> m_CantShowActorSeq;
};

class SingleFubenDeathCountHandle : public BaseConditionTriggerHandle {
  void Init() override;
  void EventHandler(EventArg, EventArg) override;
  void Reset() override { deathCount = 0; }
  void HandleDungeonStart(EventArg, EventArg) { Reset(); }

  int deathCount = 0;
};

}  // namespace brelm
