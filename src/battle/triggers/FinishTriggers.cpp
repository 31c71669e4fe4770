// The triggers that SceneTriggerComponent makes up from the map and its type.
#include "battle/Fight.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "map/SceneDataCenter.h"
#include "schema/map/map_file.h"
#include "schema/tables/maps.h"

namespace brelm {

namespace {

using ConditionType = SceneTriggerConditionType;

/// What a dungeon asks: the row's `Totaltype` and `passtype`.
enum class DungeonGoal {
  None,
  Free,
  KillInTime,
  Reach,
  ReachInTime,
  AvoidHits,
  Purge,
  DefendKill,
  DefendPoint,
  KillOne
};

constexpr int kDefenceType = 3;
constexpr int kVictoryResult = 0, kFailureResult = 1;

DungeonGoal goalOf(const ResMapType& type) {
  using enum DungeonGoal;
  constexpr std::tuple<int, int, DungeonGoal> kGoals[] = {{1, 1, Free},
                                                          {1, 2, KillInTime},
                                                          {1, 3, Reach},
                                                          {1, 4, ReachInTime},
                                                          {1, 5, AvoidHits},
                                                          {1, 7, Purge},
                                                          {kDefenceType, 1, DefendKill},
                                                          {kDefenceType, 2, DefendPoint}};
  for (const auto& [total, pass, goal] : kGoals) {
    if (type.Totaltype == total && type.passtype == pass) return goal;
  }
  return type.Totaltype == 4 ? KillOne : None;
}

/// A trigger in the making. Without a condition it never fires, so it is not added.
class FinishRule {
 public:
  FinishRule(const ResMapType& type, SceneTriggerExecuteType kind, List<int> numbers, int index = 0, int delay = 0)
      : m_type(type) {
    config->type = static_cast<int>(kind);
    config->numParam = std::move(numbers);
    config->index = index;
    config->delayTriggerTime = delay;
  }

  List<int> GoalNumbers() const {
    List<int> numbers = m_type.numParam;
    numbers.removeIf([](int number) { return number == 0; });
    return numbers;
  }
  int Number(int index) const { return index < m_type.numParam.count() ? m_type.numParam[index] : 0; }

  void When(ConditionType kind, List<int> numbers) {
    config->condition.add(make<SceneTriggerConditionConfig>(kind, std::move(numbers)));
  }
  void WhenGoal(ConditionType kind, const List<int>& more = {}) {
    List<int> numbers = GoalNumbers();
    numbers.addRange(more);
    When(kind, numbers);
  }
  void WhenKilled(int monsterID) { When(ConditionType::KillMonsterNum, {monsterID, 1}); }
  void WhenTimeIsUp() {
    WhenGoal(ConditionType::Default);
    config->delayTriggerTime = Number(0);
  }
  /// The ways to win that also stop the fight.
  void WhenAchieved(DungeonGoal goal) {
    if (goal == DungeonGoal::KillInTime || goal == DungeonGoal::DefendKill)
      WhenGoal(ConditionType::CheckKilledNumInTime, {0});
    if (goal == DungeonGoal::Reach) WhenGoal(ConditionType::CheckCollider);
    if (goal == DungeonGoal::ReachInTime) WhenGoal(ConditionType::CheckColliderInTime, {0, 0});
  }
  void AddTo(SceneTriggerComponent& component, const Ptr<ReqMapItem>& item = nullptr) const {
    if (!config->condition.empty()) component.AddSceneTrigger(config, item);
  }

  const Ptr<SceneTriggerConfig> config = make<SceneTriggerConfig>();

 private:
  const ResMapType& m_type;
};

}  // namespace

void SceneTriggerComponent::HandleAddWaveTrigger(const List<int>& waves) {
  for (int i = 0; i < waves.count(); ++i) {
    const auto config = make<SceneTriggerConfig>();
    config->type = static_cast<int>(SceneTriggerExecuteType::NextStateTimerTrigger);
    config->numParam = {waves[i], 1};
    config->condition = {make<SceneTriggerConditionConfig>(ConditionType::Default)};
    const auto point = make<ReqMapItem>();
    point->m_pass = i + 1;
    point->m_batch = i == 0 ? 2 : 1;
    AddSceneTrigger(config, point);
  }
}

void SceneTriggerComponent::HandleAddFinishTrigger() {
  const auto type =
      isOnMap(MapKind::SINGLEDUNGEON) ? Fight::Actors().sceneDataCenter->GetCurrentMapResMapType() : nullptr;
  if (!type) return;
  HandleAddSucTrigger(type);
  HandleAddFailTrigger(type);
  HandleAddStopTrigger(type);
  HandleAddBeginTrigger(type);
}

void SceneTriggerComponent::HandleAddSucTrigger(const Ptr<ResMapType>& type) {
  constexpr int kMonsterText = 3;
  FinishRule rule(*type, SceneTriggerExecuteType::SceneFinishTrigger, {kVictoryResult}, type->settlementpriority,
                  type->delay);
  const DungeonGoal goal = goalOf(*type);
  rule.WhenAchieved(goal);
  if (goal == DungeonGoal::DefendPoint) rule.WhenTimeIsUp();
  if (goal == DungeonGoal::Purge && type->numParam.count() >= 2) {
    rule.When(ConditionType::CheckNonexistBuffByID, {rule.Number(1)});
    rule.WhenKilled(rule.Number(0));
  }
  if (goal == DungeonGoal::KillOne && type->TotaltypeParam.count() > kMonsterText)
    rule.WhenKilled(Fight::Parse<int>(type->TotaltypeParam[kMonsterText]).value_or(0));
  rule.AddTo(*this);
}

void SceneTriggerComponent::HandleAddFailTrigger(const Ptr<ResMapType>& type) {
  using enum DungeonGoal;
  FinishRule rule(*type, SceneTriggerExecuteType::SceneFinishTrigger, {kFailureResult}, type->settlementpriority,
                  type->delay);
  const DungeonGoal goal = goalOf(*type);
  if (goal == KillInTime || goal == ReachInTime || goal == DefendKill) rule.WhenTimeIsUp();
  if (goal == Reach) rule.WhenKilled(rule.Number(0));
  if (goal == AvoidHits) rule.WhenGoal(ConditionType::CheckPlayerBeHitTimes);
  if (goal == DefendPoint) rule.WhenGoal(ConditionType::CheckColliderInTime, {1, 0});
  rule.AddTo(*this);
}

void SceneTriggerComponent::HandleAddStopTrigger(const Ptr<ResMapType>& type) {
  FinishRule rule(*type, SceneTriggerExecuteType::StopMonsterDamageTrigger, {}, type->completepriority);
  rule.WhenAchieved(goalOf(*type));
  if (goalOf(*type) == DungeonGoal::DefendPoint) rule.WhenGoal(ConditionType::CheckColliderInTime, {1, 1});
  rule.AddTo(*this);
}

void SceneTriggerComponent::HandleAddBeginTrigger(const Ptr<ResMapType>& type) {
  if (type->Totaltype == kDefenceType) {
    FinishRule rule(*type, SceneTriggerExecuteType::CallBallistaTrigger, {});
    rule.When(ConditionType::CloseSceneLoading, {});
    return rule.AddTo(*this);
  }
  FinishRule rule(*type, SceneTriggerExecuteType::PrepareBeginScenario, {type->Totaltype, type->passtype});
  rule.config->numParam.addRange(rule.GoalNumbers());
  rule.config->strParam = type->strParam;
  rule.config->strParam.removeIf([](const std::string& text) { return text.empty(); });
  rule.WhenGoal(ConditionType::CloseSceneLoading);
  rule.AddTo(*this);
}

}  // namespace brelm
