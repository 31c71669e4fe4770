-- Battles by chance. A number draws the battle, its content and what its clients do not have in common, the same on every
-- client.
local Dice = require 'lib.chance.Dice'
local between, happens, oneOf = Dice.between, Dice.happens, Dice.oneOf
local Buffs, Skills, Maps, Trees = require 'lib.chance.Buffs', require 'lib.chance.Skills', require 'lib.chance.Maps', require 'lib.chance.Trees'
local Chance = {}

-- The sample has no map for these kinds of battles: its duel is theirs instead, with triggers.
local function duelAs(kind, more)
  return ([[
    local Maps = require 'Maps'
    local elsewhere = {99}
    Maps.kinds.%s, Maps.kinds.PVP1V1 = Maps.kinds.PVP1V1, elsewhere
    table.insert(Maps.byId[3].more, 'SceneTriggerComponent')
    -- The other player's side.
    function BattleFieldSys.GetPvpCampByRid() return 3 - classes.CAccMgr.Instance.Camp end
    %s]]):format(kind, more or '')
end

-- By the number of the map: its file, that of one on which it may be fought as well, a free floor, and a chunk for the game
-- that makes another battle of it.
local ring, fort = {10, 30, 10, 30}, {6, 26, 5, 21}
local maps = {
  {'duel', 3, 'Arena', 'Arena', ring}, {'realm', 4, 'Realm', 'Realm', ring},
  {'fort', 4, 'Realm', 'Dungeon', fort, "require('Maps').byId[4].flow = 'SceneSinglePlayerComponent'"},
  {'hunt', 5, 'Lair', 'Lair', ring}, {'room', 6, 'Lair', 'Lair', ring},
  {'peak', 3, 'Arena', 'Arena', ring, duelAs('NUMERICALPEAKEDNESS', 'function MapManager.IsNumericalPeakednessBattle() return true end')},
  {'three', 3, 'Arena', 'Arena', ring, duelAs 'PVP3V3'},
  {'guild', 3, 'Arena', 'Arena', ring, duelAs('GUILD_GBK3v3', 'Maps.kinds.BATTLEPVP = elsewhere')},
  {'wheel', 3, 'Arena', 'Arena', ring,
   duelAs('WHEELWAR', "Maps.kinds.BATTLEPVP = elsewhere; Maps.byId[3].flow = 'SceneSinglePlayerComponent'")},
}

local function json(value)
  if type(value) ~= 'table' then return type(value) == 'string' and '"' .. value .. '"' or tostring(value) end
  local parts = {}
  if #value > 0 or next(value) == nil then
    for i, item in ipairs(value) do parts[i] = json(item) end
    return '[' .. table.concat(parts, ', ') .. ']'
  end
  for name, member in pairs(value) do parts[#parts + 1] = ('"%s": %s'):format(name, json(member)) end
  return '{' .. table.concat(parts, ', ') .. '}'
end

local function player()
  local cards, buffs = {101, 102, 103}, {}
  for i = #cards, 2, -1 do
    local other = between(1, i)
    cards[i], cards[other] = cards[other], cards[i]
  end
  for _ = 1, between(0, 2) do table.remove(cards) end
  for i = 1, between(0, 3) do buffs[i] = Buffs.any() end
  return {cards = cards, buffs = buffs, health = oneOf {200, 1000, 3000, 20000}, attack = oneOf {10, 30, 100}}
end

-- What one client alone knows, as chunks for its game: first for before the battle, then for its course.
local habits = {
  {'locked', 'function NewFunctionSystem:CheckFunctionOpenById() return false end'},
  {'skilled', 'CardSkillSys.GetSkillLevel = function() return 7 end; CardSkillSys.GetSkillAdjust = function() return nil end'},
  {'rewarded', 'function CardSkillSys.GetExSkillBuffList() return {9001, 9004} end'},
  {'swift', 'function MountsSystem.GetMountSpeedByID() return 20000 end'},
  {'modest', '', 'classes.EventSys.AddEventNow(classes.EEventType.SetSkillPeerlessPlayState, 0)'},
  {'paused', '', 'classes.EventSys.AddEventNow(classes.EEventType.GamePause, true)'},
  {'talked', '', 'classes.EventSys.AddEventNow(classes.EEventType.NPC_TALK_FINISH, 1)'},
  {'busy', '', 'classes.EventSys.AddEventNow(classes.EEventType.AddSceneTrigger, 7001, 5)'},
  {'blind', '', hidesModels = true}, {'experienced', '', fightsBefore = true},
}

-- How unlike the two are.
local function device()
  return {rate = oneOf {10, 20, 30, 45, 60, 144}, quality = between(0, 2), framesPerLoad = oneOf {1, 3, 7, 30},
          habits = Dice.some(2, function() return Dice.oneOf(habits) end)}
end

-- Installs the content; the client must start anew before it counts.
function Chance.draw(seed)
  Dice.seed(seed)
  local map = Dice.oneOf(maps)
  local tables = {}
  Buffs.draw(tables)
  Skills.draw(tables)
  tables.ResAutoBattleList = {{ID = map[2], difficulty = '', Aiview = 10000}}
  -- The two sides of a peak battle begin where those of a duel do.
  tables.ResAreaTransPosList = {{ID = {id = 40, index = 1, group = 1}, poslib = 301}, {ID = {id = 40, index = 1, group = 2}, poslib = 302}}
  host.addMap(map[3], map[4], json(Maps.draw(tables, map[5])))
  for name, rows in pairs(tables) do host.changeRows(name, json(rows)) end
  Trees.draw()
  host.installChanges()
  Dice.beginWith(2)
  local players = {player(), player()}
  -- A team has room for five cards.
  if map[2] == 4 and #players[1].cards + #players[2].cards > 5 then table.remove(players[2].cards) end
  return {name = map[1], map = map[2], chunk = map[6], players = players, devices = {device(), device()},
          waitsForAll = happens(70), lostLinks = happens(30) and between(1, 2) or 0}
end

function Chance.describe(battle)
  return ('%s%s%s'):format(battle.name, battle.waitsForAll and '' or ', the second comes late',
                           battle.lostLinks > 0 and (', its link is lost %d times'):format(battle.lostLinks) or '')
end

return Chance
