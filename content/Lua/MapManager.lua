-- Which map the player is on, and what kind of map that is.

MapManager = {}

-- The types of maps, and the kinds that the system asks about, each with the types that belong to it.
local types = {UNKNOW = 0, MAIN_CITY = 1, DUNGEON = 2, ARENA = 3, PVP_3V3 = 4, GUILD_BOSS = 5, ELSEWHERE = 99}
local kinds = {
  MAINCITY = {types.MAIN_CITY},
  CITY = {types.MAIN_CITY},
  SINGLEDUNGEON = {types.DUNGEON},
  ARENA = {types.ARENA},
  PVP3V3 = {types.PVP_3V3},
  BATTLEPVP = {types.PVP_3V3},
  GUILDBOSS = {types.GUILD_BOSS},
  LOCKSTEPSERVER = {types.PVP_3V3, types.GUILD_BOSS},
}
-- Kinds of which this small game has no map.
local absent = [[
  SINGLEARENA CARDCOMPETE GUILD_GBK3v3 TEAMPVE_MJ BAIHUA PVP1V1 PVP_PK1V1 WORLDBOSS FREE_PRACTICE WHEELWAR STORM
  ROGUELIKEBATTLE EXPERIENCEFIGHT SEASON_BIOGRAPHY_BATTLE NUMERICALPEAKEDNESS NUMERICALPEAKEDNESS_READYAREA GREATSECRET
  FUBEN_TEACH CARDROLE_BATTLE XUNLEI BREAK_BATTLE SEVENDAY RAKAI_METTLE DROP_TREASURE
]]
for kind in absent:gmatch('%S+') do kinds[kind] = {types.ELSEWHERE} end

local current = {id = -1, type = types.UNKNOW, play = -1, isSafe = false}

function MapManager.GetAllMapTypeEnums() return types end
function MapManager.GetAllMapTypeList() return kinds end

function MapManager.GetCurrentMapId() return current.id end
function MapManager.GetCurrentMapType() return current.type end
function MapManager.GetCurGamePlayID() return current.play end
function MapManager.GetPassType() return 0 end
function MapManager.GetIsInMainCity() return current.type == types.MAIN_CITY end
function MapManager.GetIsCityOrInSafty() return current.type == types.MAIN_CITY or current.isSafe end
function MapManager.GetIsInSaftyArea() return current.isSafe end
function MapManager.SetIsInSaftyArea(isSafe) current.isSafe = isSafe end
function MapManager.GetIsStateSyncArea() return false end
function MapManager.GetIsMultiActorGame() return false end
function MapManager.GetMaxLinkNum() return 0 end
function MapManager.CheckNeedShowTacticSkill() return current.type == types.DUNGEON end
function MapManager.IsNumericalPeakednessBattle() return false end

function MapManager.EnterMapByIdAndType(id, type)
  current = {id = id, type = type, play = id, isSafe = type == types.MAIN_CITY}
  return true
end
function MapManager.EnterMap(id) return MapManager.EnterMapByIdAndType(id, types.DUNGEON) end
function MapManager.EnterMainCityMap() MapManager.EnterMapByIdAndType(1, types.MAIN_CITY) end
MapManager.GoToCurrMainCity = MapManager.EnterMainCityMap
function MapManager.LeaveMainCity() end
function MapManager.LeaveScene() end
function MapManager.BeforeUnLoadScene() end

return MapManager
