/*
 * Turns the guide table's prompts for the current map into scene triggers. Enter schedules the
 * work through a frame timer, whose handler reads the table row, builds one trigger per prompt
 * with a plot, and hands it to the map's trigger component. Leave cancels a timer that is still
 * waiting.
 */
#include "battle/flow/SceneBattleGuideComponent.h"
#include "battle/Fight.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "core/time/TimerSys.h"
#include "schema/tables/scene_triggers.h"
#include "tables/TableLoader.h"

namespace brelm {

void SceneBattleGuideComponent::Enter() {
  // Drops a timer left from an earlier entry, so that entering twice does not add the triggers
  // twice.
  Leave();
  m_timer = TimerSys::Instance()->AddFrameEvtByLeftFrame(weakly(this, [this](int) { HandleAddGuideTrigger(); }), 1);
}

void SceneBattleGuideComponent::Leave() {
  if (const auto& timers = TimerSys::InstanceIfExists()) timers->RemoveFrameEvtByLeftFrame(std::exchange(m_timer, 0));
}

void SceneBattleGuideComponent::HandleAddGuideTrigger() {
  const CacheLuaVariable& map = Fight::Map();
  const int key = isOnMap(MapKind::SINGLEDUNGEON) ? map.m_currentMapTableId : map.m_currentMapId;
  const auto guide = TableLoader::Instance()->GetEntry<ResBattleGuideList>(key);
  if (!guide || !map.m_triggerComponent) return;
  for (const Ptr<PromptItem>& prompt : guide->prompt) {
    // A plot of 0 means there is nothing to play, so no trigger is made.
    if (prompt->plot == 0) continue;
    const auto config = make<SceneTriggerConfig>();
    config->type = SceneTriggerConfig::kLuaPlotKind;
    config->numParam = {prompt->plot};
    config->m_limitExcuteTime = prompt->allow;
    config->m_excuteInterval = VInt(prompt->CDtime) * Constants::TIME_RATIO_VINT;
    for (const Ptr<PromptCondition>& wanted : prompt->Condition) {
      if (const auto condition = GetTriggerCondition(*wanted)) config->condition.add(condition);
    }
    map.m_triggerComponent->AddSceneTrigger(config, nullptr);
  }
}

// Maps a prompt's parameters to the order the condition expects. Type 2 with target 1 and
// parameters 5, 0, 30 takes the sources actor, 2, 1 and yields -1, 30, 0.
Ptr<SceneTriggerConditionConfig> SceneBattleGuideComponent::GetTriggerCondition(const PromptCondition& prompt) {
  using enum SceneTriggerConditionType;
  constexpr int kHeroTarget = 1, kHero = -1;
  // Where each number of the condition comes from: a parameter of the prompt, its target, or the actor that is meant.
  constexpr int kTarget = -1, kActor = -2;
  const struct {
    SceneTriggerConditionType kind;
    List<int> sources;
  } prompts[] = {
      {CheckMonsterNum, {kTarget, 0, 2, 1}},
      {SceneTrigger_MonsterHPChange, {kActor, 2, 1}},
      {CheckAIHasSign, {0, 2}},
      {CheckBuffNum, {kActor, 2, 3, 1}},
      {CheckCollider, {0}},
  };
  // Types count from 1, hence the - 1 below; one outside the table becomes a default condition.
  if (prompt.type < 1 || prompt.type > std::ssize(prompts)) return make<SceneTriggerConditionConfig>(Default);

  const auto& [kind, sources] = prompts[prompt.type - 1];
  // The negative markers never win this maximum, and each row has an index of 0 or more, so
  // parame[0] exists below.
  if (std::ranges::max(sources) >= prompt.parame.count()) return nullptr;
  const int actor = prompt.target == kHeroTarget ? kHero : prompt.parame[0];
  List<int> numbers;
  for (const int source : sources)
    numbers.add(source == kTarget ? prompt.target : source == kActor ? actor : prompt.parame[source]);
  return make<SceneTriggerConditionConfig>(kind, numbers);
}

}  // namespace brelm
