#include "actors/containers/ActorViewSightContainer.h"
#include "actors/kinds/CardActor.h"
#include "battle/flow/SceneGuildBossBattleComponent.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/statistics/PVPFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/teams/SpecialBattleContext.h"
#include "battle/triggers/ConditionTriggerSys.h"
#include "combat/buffs/BuffDataMgr.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "core/settings/Constants.h"
#include "engine/script/ScriptTable.h"
#include "lua/CLuaSys.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/Families.h"
#include "lua/interface/battle/ClearBattle.h"
#include "lua/interface/battle/Hero.h"
#include "map/AdditiveSceneMgr.h"
#include "map/MapTools.h"
#include "map/collision/MapHeightDataUtil.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "ui/hud/DamagePopupMgr.h"
#include "view/camera/shots/MoveCameraEvent.h"

/// For the scripts that run a mode: what battle this is, the way into and out of shared ones, their clock and flags.
namespace brelm {

void ClearPlayerAndFightInfo() {
  FightInfoReportHelper::Instance()->HandleBeforeReport();
  CombineSkillMgr::Instance()->Clear();
  GameActorMgr::Instance()->ClearAll(/*includeHero=*/true);
  AttackComboMgr::Instance()->Clear();
  BuffDataMgr::Instance()->Clear();
  CFightInfoSys::Instance()->Reset();
  MoveCameraEvent::UnLoadYunJingTouPrefab();
}

namespace {

// ---- Kind and progress

std::string GetCurrentPassState() {
  const auto& flow = CacheLuaVariable::Shared().m_monsterComponent;
  const Ptr<GamePassState> state = flow ? flow->getCurrentState() : nullptr;
  return state ? concat(state->pass, ",", state->batch) : "0,1";
}

Ptr<ScriptTable> GetFightReportInfo() {
  const Ptr<ScriptTable> report = CLuaSys::Instance()->NewLuaTable();
  for (const auto& [key, text] : FightInfoReportHelper::Instance()->GetReportDataTable()) report->set(key, text);
  return report;
}

void HandleGotoMapAndResetGate() {
  ConditionTriggerSys::Instance()->HandleGotoMap();
  MapTools::ResetGate();
}

void registerProgress(WrapBuilder& wrapSys) {
  wrapSys.function("GetFightType", forwarded<&CFightInfoSys::getFightType>)
      .function(
          "GetFightTypeIsGreatsecret",
          +[] { return CFightInfoSys::Instance()->getFightType() == FightType::TYPE_Greatsecret; })
      .function("GetCurrentPassState", &GetCurrentPassState)
      .function(
          "GetPosAreaType",
          +[](float x, float y, float z) {
            return MapHeightDataUtil::Instance()->GetPosAreaType(VInt3(Vector3(x, y, z)));
          })
      .function("GetDamageValueToHero", forwarded<&CFightInfoSys::GetDamageValueToHero>)
      .function("GetFightReportInfo", &GetFightReportInfo)
      .function("ClearPlayerAndFightInfo", &ClearPlayerAndFightInfo)
      .function("HandleGotoMapAndResetGate", &HandleGotoMapAndResetGate);
}

// ---- Battles in lockstep

void ReqEnterFrameAsyncArea(int areaID, const Ptr<ScriptTable>& pose, const LockStepNetMgr::EnterCallBack& entered,
                            bool isReconnect, const Delegate<void()>& failed, int camp, int invitedRid) {
  const auto raw = [](float value) { return truncateTo<int>(value * 10000); };
  const std::string position = concat(raw(pose->get<float>("x")), ";", raw(pose->get<float>("y")), ";",
                                      raw(pose->get<float>("z")), ";", raw(pose->get<float>("w", 0)));
  LockStepNetMgr::Instance()->ConnectLockStepServer(areaID, position, entered, isReconnect, failed, invitedRid);
  if (camp != -1) CAccMgr::Instance()->Camp = static_cast<decltype(CAccMgr::Camp)>(camp);
}

const LockStepBattleField& battleField() { return *LockStepManager::Instance()->m_battleField; }
int wholeSeconds(VInt time) { return truncateTo<int>(std::ceil(time.scalar())); }

int GetPVPBattelAllTime() {
  const int total = wholeSeconds(battleField().BattleTotalTime());
  return CSCallLua::CheckBattleTimeRemovePrepareTime() ? total - CSCallLua::GetBattleFieldPrepareTime() : total;
}

List<int> GetLockStepBattleVoiceParams() {
  const LockStepManager& battle = *LockStepManager::Instance();
  return {battle.m_areaType, battle.m_areaId, battle.m_voiceTeam};
}

void SetIsWheelWarLockstep(bool isLockstep) {
  CacheLuaVariable::SetIsWheelWarLockstep(isLockstep);
  GameActorMgr::Instance()->actorViewSightContainer->SetCurrentSceneShowActorRule();
}

void registerLockstepAreas(WrapBuilder& wrapSys) {
  wrapSys.function("GetIsLockStepServer", &LockStep::IsOn)
      .function("ReqEnterFrameAsyncArea", &ReqEnterFrameAsyncArea)
      .function("ReqExitFrameAsyncArea", forwarded<&LockStepNetMgr::Quit>)
      .function("GetPVPBattelAllTime", &GetPVPBattelAllTime)
      .function(
          "GetPVPBattlePassTime", +[] { return wholeSeconds(battleField().BattleRealPassTime()); })
      .function(
          "GetPVPBattleLeftTime", +[] { return wholeSeconds(battleField().BattleLeftTime()); })
      .function("GetLockStepBattleVoiceParams", &GetLockStepBattleVoiceParams)
      .function("PVPFightInfoSys_SetPushInteval", forwarded<&PVPFightInfoSys::SetPushInteval>)
      .function(
          "SendSurrenderAction",
          +[] { LockStepNetMsgLogic::SendClientAction(LockStepActionType::eBattle_Surrender, LockStepData()); })
      .function("SetIsWheelWarLockstep", &SetIsWheelWarLockstep)
      .function("SetInWheelReadyArea", +[](bool isIn) { CacheLuaVariable::Shared().m_isInWheelReadyArea = isIn; });
}

// ---- Flags of modes

void GuildBossAddBuff(const Ptr<ScriptTable>& buffs) {
  const auto flow = as<SceneGuildBossBattleComponent>(CacheLuaVariable::Shared().m_monsterComponent);
  if (buffs && flow && flow->InScene) flow->AddBuffItems(buffs);
}

Ptr<ScriptTable> GetGuildBossTemaInfo() {
  const Ptr<ScriptTable> players = CLuaSys::Instance()->NewLuaTable();
  for (const auto& [rid, team] : BattleTeamMgr::Instance()->GetAllPlayerInfo()) {
    const Ptr<ScriptTable> player = CLuaSys::Instance()->NewLuaTable();
    player->set("rid", rid);
    if (team->MainCard) player->set("name", team->MainCard->name);
    players->set(players->length() + 1, player);
  }
  return players;
}

void registerModeFlags(WrapBuilder& wrapSys) {
  wrapSys
      .function(
          "SetWorldBossIsBattleArea", +[](bool isIn) { CacheLuaVariable::Shared().m_isWorldBossBattleArea = isIn; })
      .function("IsInSaftyAreaChange", &CacheLuaVariable::IsInSaftyAreaChange)
      .function("ResetStateSyncValue", &CacheLuaVariable::ResetStateSyncValue)
      .function(
          "SetSpecialBattleVaild",
          +[](bool isValid, int battleID) {
            SpecialBattleContext::Shared() = {.IsValid = isValid, .BattleId = battleID};
          })
      .function("GuildBossAddBuff", &GuildBossAddBuff)
      .function("GetGuildBossTemaInfo", &GetGuildBossTemaInfo)
      .staticProperty(
          "Constants_ShowSkipExperienceFight",
          +[] { return !Constants::RELEASE() || Constants::Shared().m_pre_showSkipExperienceFight; })
      .function("WindowSkipAnimation", +[] { return Constants::GameStart_Instance().DisableCG(); });
}

}  // namespace

void registerWrapModes(WrapBuilder& wrapSys) {
  registerProgress(wrapSys);
  registerLockstepAreas(wrapSys);
  registerModeFlags(wrapSys);
  wrapSys.function("EnterAdditiveScene", forwarded<&AdditiveSceneMgr::EnterAdditiveScene>)
      .function("ExitAdditiveScene", forwarded<&AdditiveSceneMgr::ExitAdditiveScene>)
      .function("InitDamagePopupMgr", forwarded<&DamagePopupMgr::InitData>)
      .function("ClearDamagePopupMgr", forwarded<&DamagePopupMgr::Cleanup>);
}

}  // namespace brelm
