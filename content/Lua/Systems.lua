-- The player's settings, and the systems that this small game does without.

local settings = {
  faceLTarS = 1, sMonHP = 1, lockTAFT = 1, fBkDirL = 1, caHAnVM = 1, vibrate = 1, syncPeerless = 0, tipNotV = 0,
  -- Percent of the range.
  cameraDis = 50, camRoS = 50,
}

SystemSetSys = {}

function SystemSetSys.GetKeyValue(key) return settings[key] or -1 end

-- The client wants to find every system that it asks. From an empty one it gets its own defaults.
local names = [[
  AsyncPVPSys AuthSys BackpackSys BaiHuaSys BattleFieldSys BattlePK1V1Sys BattlePVPSys BattleSwitchHeroUIWindow
  BattleUISys BioAchFightInfoSys BrelmCommonTool BuildingSys CSCallLuaHelper CardCompeteSystem CardRakaiSys CardRoleBattleSys
  CardSkillSys CardSys ChallengeHallSys ClientSaveDataMgr DropSys DungeonTaskSys ExternalTeamSys FightGuideMgr
  FreePracticeSys FriendShipSys FubenTeachSys GBKGameReadyArea GameConditionalEventManager GreatsecretSys GuanfuSys
  GuildBossSystem GuildSys HintSys HotReloadManager JoystickView LuaLoadMonsterSystem MainBuildingMgr
  MainBuildingSys MountsSystem NPCStorySys NewFunctionSystem NpcMgr NpcTalkSys PlayTeamMgr PlayerPropertySystem
  RakaiMettleSys RankSys RestartMgr RogueLikeSys SDKSystem SLGSys ScenarioResSys ScenarioSys StormSys TacticalSystem
  TaskSys TeamMysterySys TeamPVEFightView TeamPVESys TestPVP1V1Example UIManager UITools UpdatePackageSys WeaponSys
  WheelWarSystem WorldBossSystem WorldEventSys
]]
for name in names:gmatch('%S+') do _G[name] = _G[name] or {} end

-- Those that this game does have fill their tables, each in its file of Systems/.
for _, name in ipairs(require 'Systems.Index') do require('Systems.' .. name) end
