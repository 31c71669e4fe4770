-- The maps of the game: their types, the kinds that each type belongs to, and the parts of their battles.

local Maps = {}

Maps.types = {UNKNOW = 0, CITY = 1, SINGLEDUNGEON = 2, PVP1V1 = 3, TEAMPVE_MJ = 4, GUILDBOSS = 5, CARDCOMPETE = 6}
local types = Maps.types

-- The kinds that the client asks about, each with the types that belong to it.
Maps.kinds = {
  MAINCITY = {types.CITY},
  CITY = {types.CITY},
  SINGLEDUNGEON = {types.SINGLEDUNGEON},
  PVP1V1 = {types.PVP1V1},
  BATTLEPVP = {types.PVP1V1},
  TEAMPVE_MJ = {types.TEAMPVE_MJ},
  GUILDBOSS = {types.GUILDBOSS},
  CARDCOMPETE = {types.CARDCOMPETE},
  LOCKSTEPSERVER = {types.PVP1V1, types.TEAMPVE_MJ, types.GUILDBOSS, types.CARDCOMPETE},
}
-- Of the other kinds this small game has no map. An empty list would count as a kind that is not known.
local elsewhere = 99
local absent = [[
  ARENA SINGLEARENA GUILD_GBK3v3 BAIHUA PVP3V3 PVP_PK1V1 WORLDBOSS FREE_PRACTICE WHEELWAR STORM ROGUELIKEBATTLE
  EXPERIENCEFIGHT SEASON_BIOGRAPHY_BATTLE NUMERICALPEAKEDNESS NUMERICALPEAKEDNESS_READYAREA GREATSECRET FUBEN_TEACH
  CARDROLE_BATTLE XUNLEI BREAK_BATTLE SEVENDAY RAKAI_METTLE DROP_TREASURE
]]
for kind in absent:gmatch('%S+') do Maps.kinds[kind] = {elsewhere} end

-- `flow` is the scene component that leads the battle, `more` are those beside the ones that every map has. `music`
-- is a sound's name or number, for a map that does not have that of all battles. `orders` tell the player what to do,
-- before the fight and in each of its stages.
Maps.byId = {
  [1] = {type = types.CITY, file = 'City', flow = 'SceneBaseMonsterComponent', isShared = true,
         music = classes.EnumAudioID.MainCityBgm},
  [2] = {type = types.SINGLEDUNGEON, file = 'Dungeon', flow = 'SceneSinglePlayerComponent', fightType = 1,
         more = {'SceneTriggerComponent'}, hasGuide = true,
         orders = {before = 'Walk up to the camp: there the fight begins.', 'Clear the camp.',
                   'Through the gate: there the fight goes on.', 'Clear the second camp. Run the archers down.',
                   'Through the gate: there the chief waits.'}},
  [3] = {type = types.PVP1V1, file = 'Arena', flow = 'SceneBattlePvPComponent', fightType = 29,
         more = {'SceneTimeCountDownComponent'}},
  [4] = {type = types.TEAMPVE_MJ, file = 'Realm', flow = 'SceneMultiPlayerComponent', fightType = 31,
         more = {'SceneTriggerComponent'}},
  [5] = {type = types.GUILDBOSS, file = 'Lair', flow = 'SceneGuildBossBattleComponent', fightType = 22,
         more = {'SceneTriggerComponent'}},
  [6] = {type = types.CARDCOMPETE, file = 'Lair', flow = 'SceneCardCompeteComponent',
         more = {'SceneTriggerComponent'}},
  -- The chief's court without anybody in it, to try things out.
  [9] = {type = types.SINGLEDUNGEON, file = 'Yard', flow = 'SceneSinglePlayerComponent', fightType = 1,
         more = {'SceneTriggerComponent'}, isPractice = true, orders = {'Nobody is here: try the keys in peace.'}},
}
Maps.city = 1

return Maps
