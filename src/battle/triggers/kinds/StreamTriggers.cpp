#include "battle/triggers/kinds/StreamTriggers.h"
#include "battle/Fight.h"
#include "battle/triggers/SceneTriggerComponent.h"

namespace brelm {

namespace {

using StepKind = SceneTriggerExecuteType;
using StepCue = SceneTriggerConditionType;

/// Kinds that the scripts have.
constexpr int kLuaEntranceKind = 10006;
constexpr auto kPlotEnded = static_cast<StepCue>(10005), kTalkEnded = static_cast<StepCue>(10019);

constexpr int kCameraMove = static_cast<int>(StepKind::DungeonMoveMainCameraTrigger);
constexpr int kClearAttack = static_cast<int>(StepKind::ClearHeroAttackTrigger);
constexpr int kSetLevel = static_cast<int>(StepKind::SceneLevel_Normal);

Ptr<SceneTriggerConditionConfig> cue(StepCue kind, List<int> numbers = {}, List<std::string> texts = {}) {
  const auto condition = make<SceneTriggerConditionConfig>(kind, std::move(numbers));
  condition->StrParam = std::move(texts);
  return condition;
}

}  // namespace

void TriggerStreamTrigger::SetSteps(const List<Step>& steps) {
  for (const Step& step : steps) {
    const auto config = make<SceneTriggerConfig>();
    config->name = m_config->name;
    config->type = step.kind;
    config->delayTriggerTime = step.delay;
    config->numParam = step.numbers;
    config->numParam.resize(std::max(step.numbers.size(), m_config->numParam.size()));
    config->strParam = step.texts;
    config->strParam.resize(std::max(step.texts.size(), m_config->strParam.size()));
    config->condition = {step.condition};
    m_listTriggers.add(config);
  }
}

bool TriggerStreamTrigger::Execute() {
  const Ptr<SceneTriggerComponent> component(&Owner());
  for (const Ptr<SceneTriggerConfig>& planned : m_listTriggers) {
    // A run writes into its steps: a camera move sets its own limit.
    const auto step = make<SceneTriggerConfig>(*planned);
    if (!step->condition[0]->Is(StepCue::Default)) {
      component->AddSceneTrigger(step, nullptr);
    } else if (const auto trigger = component->CreateSceneTrigger(step, nullptr)) {
      component->ExecuteTrigger(trigger, nullptr, nullptr, trigger->delayExecuteTime);
    }
  }
  return Finish();
}

bool DungeonEntranceStream::Prepare() {
  if (Number(0) == kLastStep) return true;
  if (m_config->numParam.count() < 3 || m_config->strParam.count() < 3) return false;
  const auto gateIsOpen = cue(StepCue::SceneTrigger_ScenePlayFinish, {0}, {Text(0)});
  const auto cameraIsBack = cue(StepCue::DungeonMoveMainCameraEnd, {-1, 0, 1});
  SetSteps({{kSetLevel, 0, {0}, {}, cue(StepCue::Default)}});
  SetSteps(Approach());
  SetSteps({
      {static_cast<int>(StepKind::ScenePlayAnimTrigger), 100, {}, m_config->strParam, Cue()},
      {kCameraMove, 20, CameraReturn(), {}, gateIsOpen},
      {kSetLevel, 0, {1}, {}, gateIsOpen},
      {static_cast<int>(StepKind::HideOrShowPlayWindowTrigger), 0, {1}, {}, cameraIsBack},
      {m_config->type, 0, {kLastStep}, {}, cameraIsBack},
      {kLuaEntranceKind, 0, {}, {}, Cue()},
  });
  return true;
}

bool DungeonEntranceStream::Execute() {
  const bool isLast = Number(0) == kLastStep;
  EventSys::AddEventNow(EEventType::EnterDungeonWaitBattle, box(isLast ? 1 : 0));
  if (!isLast) return TriggerStreamTrigger::Execute();
  EventSys::AddEvent(EEventType::EnableControllerInput, box(true));
  if (m_config->Is(StepKind::EnterDungeonTrigger)) Fight::SetLevel(ELevelStateType::Level_Normal);
  return Finish();
}

/// To a shared battle a plot is over when it has begun, and does not lead to the next.
Ptr<SceneTriggerConditionConfig> EnterDungeonTrigger::Cue() const {
  return cue(kPlotEnded, {Number(Fight::IsLockStep() ? 1 : 2)});
}

List<TriggerStreamTrigger::Step> EnterDungeonTrigger::Approach() const {
  const auto atTheGate = cue(StepCue::CheckCollider, {Number(0)});
  return {
      {kCameraMove, 0, {1, 1}, {Text(1), Text(2)}, atTheGate},
      {kClearAttack, 0, {}, {}, atTheGate},
      {SceneTriggerConfig::kLuaPlotKind, 500, {Number(1)}, {}, atTheGate},
      {kCameraMove, 0, {0}, {Text(1), Text(2)}, Cue()},
  };
}

/// The talk with somebody on the way is each player's own: a shared battle waits only for one that the map opens.
bool EnterDungeonByTalkTrigger::Execute() {
  if (Number(0) != kLastStep && !Owner().HasTalk(Number(0))) Owner().EndTalkForAll(Number(0));
  return DungeonEntranceStream::Execute();
}

Ptr<SceneTriggerConditionConfig> EnterDungeonByTalkTrigger::Cue() const { return cue(kTalkEnded, {Number(0)}); }

List<TriggerStreamTrigger::Step> EnterDungeonByTalkTrigger::Approach() const {
  return {{kClearAttack, 0, {}, {}, Cue()}, {kCameraMove, 0, {0, 1}, {Text(1), Text(2)}, Cue()}};
}

}  // namespace brelm
