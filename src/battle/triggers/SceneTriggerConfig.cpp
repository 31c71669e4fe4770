#include "battle/triggers/SceneTriggerConfig.h"
#include "battle/Fight.h"
#include "schema/tables/scene_triggers.h"

namespace brelm {

SceneTriggerConfig::SceneTriggerConfig(const ResSceneTrigger& row, int taskID)
    : ID(row.ID),
      name(row.name.str()),
      index(row.index),
      type(row.type),
      delayTriggerTime(row.delayTriggerTime),
      numParam(row.numParam),
      strParam(row.strParam),
      m_limitExcuteTime(row.m_RemoveType),
      m_excuteInterval(Fight::Milliseconds(row.excuteInterval)),
      m_taskID(taskID) {
  for (const auto& given : row.condition) {
    const auto one =
        make<SceneTriggerConditionConfig>(static_cast<SceneTriggerConditionType>(given->type), given->NumParam);
    one->StrParam = given->StrParam;
    condition.add(one);
  }
}

bool SceneTriggerConfig::MayFollowOwnPlayer(int kind) {
  using enum SceneTriggerExecuteType;
  constexpr SceneTriggerExecuteType kHarmless[] = {
      CameraFxTrigger,        HideOrShowPlayWindowTrigger, PlayBgMusicTrigger, PlayAudioEffectTrigger,
      StopAudioEffectTrigger, PlayFightBossAudio,          PlayVoiceTrigger,   PlayerShowTaskGuideTrigger};
  return !Fight::IsLockStep() ||
         std::ranges::find(kHarmless, static_cast<SceneTriggerExecuteType>(kind)) != std::end(kHarmless);
}

bool SceneTriggerConfig::MayScriptsChange(int kind) {
  const bool mayThey = MayFollowOwnPlayer(kind);
  if (!mayThey) Log::warning(concat("Scripts may not change scene triggers of kind ", kind, " in a shared battle"));
  return mayThey;
}

}  // namespace brelm
