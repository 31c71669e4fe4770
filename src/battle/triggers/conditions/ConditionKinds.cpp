#include "battle/triggers/conditions/ConditionKinds.h"
#include "battle/triggers/conditions/ActorConditions.h"
#include "battle/triggers/conditions/CountConditions.h"
#include "battle/triggers/conditions/EventConditions.h"

namespace brelm {

namespace {

template <class Condition>
Ptr<BaseCondition> condition() {
  return make<Condition>();
}

}  // namespace

std::span<const ConditionKind> ConditionKind::All() {
  using Kind = SceneTriggerConditionType;
  using On = EEventType;
  static constexpr ConditionKind kKinds[] = {
      {Kind::Default, On::SceneMoveToNextState, condition<InitCondition>},
      {Kind::SceneTrigger_ActorInSight, On::ActorInSight, condition<CheckActorInSightCondition>, {1}},
      {Kind::CheckCollider, On::SceneTrigger_Collider, condition<CheckParamIsZeroOrEqualsCondition>, {1}},
      {Kind::SceneNextMonsterFinish, On::SceneNextMonsterFinish, condition<CheckNumEventArgs2Condition>},
      {Kind::BossDeath, On::SceneBossDeath, condition<InitCondition>},
      {Kind::SceneTrigger_InitSceneOver, On::SceneTrigger_InitSceneOver, condition<InitCondition>},
      {Kind::SceneTrigger_ScenePlayFinish, On::SceneTrigger_ScenPlayAnim_Finish, condition<CheckNameCondition>},
      {Kind::SceneTrigger_PlayerPlayFinish, On::SceneTrigger_PlayerPlayAnim_Finish, condition<CheckNameCondition>},
      {Kind::SceneTrigger_CameraPlayFinish, On::MoveCameraEnd, condition<CheckNameCondition>, {0, 1}},
      {Kind::SceneTrigger_Kill_Monster, On::CheckTimerNextMoster, condition<CheckEnemyNumCondition>},
      {Kind::SceneTrigger_MonsterPlayFinish,
       On::SceneTrigger_MonsterPlayAnim_Finish,
       condition<CheckNameCondition>,
       {0, 1}},
      {Kind::SceneTrigger_InitMonsterComplete, On::SceneTrigger_ActorInitDone, condition<ActorIsMonsterCondition>, {1}},
      {Kind::SceneTrigger_NPCInProtectionKilled, On::SceneMonsterDeath, condition<ActorIsNPCCondition>},
      {Kind::SceneTrigger_MonsterHPChange, On::UI_Msg_UpdateCreatureHP, condition<CheckMonsterHPCondition>, {2}},
      {Kind::DungeonMoveMainCameraEnd, On::DungeonMoveMainCameraEnd, condition<IntEqualCondition>, {3}},
      {Kind::MonsterChangeToStandBy, On::MonsterChangeToStandBy, condition<CheckMonsterState>, {1}},
      {Kind::MonsterFinishPatrol, On::MonsterFinishPatrol, condition<CheckMonsterState>, {1}},
      {Kind::MonsterAlive, On::CheckTimerNextMoster, condition<CheckMonsterState>, {2}},
      {Kind::SceneTrigger_MoviePlay_Finish, On::SceneTrigger_MoviePlay_Finish, condition<CheckNameCondition>},
      {Kind::CheckKilledNumInTime, On::SceneMonsterDeath, condition<CheckKilledNumInTimeCondition>, {2}},
      {Kind::CheckColliderInTime, On::ScenePlayerCollider, condition<CheckColliderInTimeCondition>, {2}},
      {Kind::CloseSceneLoading, On::CloseSceneLoading, condition<InitCondition>},
      {Kind::CheckPlayerBeHitTimes, On::PlayerBeHit, condition<CheckPlayerBeHitTimes>, {1}},
      {Kind::CheckNonexistBuffByID, On::SceneMonsterDeath, condition<CheckNonexistBuffByIDCondition>, {1}},
      {Kind::Scene_HuixingCount, On::SceneHuixingCount, condition<CheckHuixingBatchCondition>},
      {Kind::SceneTrigger_ActorToHeroDis, On::RefreshActorToHeroDis, condition<CheckActorDistanceCondition>, {2}},
      {Kind::CheckBossDoorActive, On::BossDoorActive, condition<CheckBossDoorActiveCondition>, {0, 1}},
      {Kind::CheckMonsterNum, On::ActorCreate, condition<CheckMonsterNumCondition>, {4}},
      {Kind::CheckBuffNum, On::AddBuff, condition<CheckBuffNumCondition>, {4}},
      {Kind::CheckAIHasSign, On::AddAISign, condition<CheckAIHasSignCondition>, {2}},
      {Kind::CheckKillNumMonster, On::SceneMonsterDeath, condition<CheckKillNumMonsterCondition>, {2}},
      {Kind::CheckTimeCondition, On::FightTimeTrigger_UI, condition<CheckTimeCondition>},
      {Kind::CheckAIEnable, On::AIEnable, condition<CheckAIEnable>, {1}},
      {Kind::CheckClearMonsterByID, On::ClearMonsterByID, condition<CheckClearMonsterByIDCondition>, {1}},
      {Kind::CheckSceneObjectState, On::SetSceneObjectActive, condition<CheckSceneObjectStateCondition>, {1, 2}},
      {Kind::CheckFuideArrowState, On::SetGuideArrowEnable, condition<CheckFuideArrowStateCondition>, {2}},
      {Kind::CheckCastSkill, On::PassActorCastSkillTimes, condition<CheckCastSkillCondition>, {2}},
      {Kind::CheckPeerless, On::ActorCurPeerless, condition<CheckPeerlessCondition>, {1}},
      {Kind::CheckBossPAValue, On::UI_Msg_UpdateBossPAValue, condition<CheckBossPAValueCondition>, {2}},
      {Kind::CheckActorBlockValue, On::UI_Msg_UpdateActorBlockValue, condition<CheckActorBlockValueCondition>, {1}},
      {Kind::CheckDamageBlockSuccTimes,
       On::PassDamageBlockSuccTimes,
       condition<CheckDamageBlockSuccTimesCondition>,
       {2}},
      {Kind::CheckGuardCount, On::PassGuardCount, condition<CheckGuardCountCondition>, {1}},
      {Kind::CheckTeamCardHP, On::UI_Msg_UpdatePlayerHP, condition<CheckTeamCardHPCondition>, {2}},
      {Kind::CheckPlayerKillQualityNumCondition, On::KillComboAdd, condition<CheckPlayerKillQualityNumCondition>, {2}},
      {Kind::CheckKillNumMonsterConditionNew, On::KillComboAdd, condition<CheckKillNumMonsterConditionNew>, {2}},
      {Kind::StormCreateMonsterCondition, On::CheckTimerNextMoster, condition<StormCreateMonsterCondition>},
      {Kind::CheckSceneMarkTriggerCondition, On::SceneMarkButtonTrigger, condition<CheckSceneMarkTrigger>, {1}},
      {Kind::KillMonsterNum, On::SceneMonsterDeath, condition<CheckKillMonsterCondition>, {2}},
      {Kind::SlPVEScoreGet, On::SlPVETeamScoreGet, condition<TeamPVESLScoreCondition>, {1}},
      {Kind::SlPVEOwnScoreGet, On::SlPVETeamScoreGet, condition<TeamPVESLOwnScoreCondition>, {1}},
      {Kind::SlPVETeamMonsterBatch, On::SlPVETeamMonsterBatch, condition<TeamPVESLBatchCondition>, {1}},
  };
  return kKinds;
}

const ConditionKind* ConditionKind::Find(int number) {
  const auto found = std::ranges::find(All(), static_cast<SceneTriggerConditionType>(number), &ConditionKind::type);
  return found == All().end() ? nullptr : &*found;
}

}  // namespace brelm
