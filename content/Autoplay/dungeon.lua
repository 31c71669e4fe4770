-- The rebel fort three times: to the victory, to the defeat, and until the time is up.

local Player = require 'lib.Player'

local WrapSys, actors = classes.WrapSys, classes.GameActorMgr
local city, fort, archer, soldier, chief = 1, 2, 202, 201, 203
local won, lost = 0, 1

Player.reachLogin()
Player.game [[
  Account.PlayAlone()
  -- Counts apart from the report: the fallen, and the health that each enemy has lost whenever it is hit.
  local Event = classes.EEventType
  LuaEvent.Add(Event.EndCreateScene, function() Seen = {kills = 0, damage = 0, health = {}} end)
  LuaEvent.Add(Event.SceneTrigger_Collider, function(a, b) Seen.log = (Seen.log or '') .. ' C' .. a end) --DBG
  LuaEvent.Add(Event.SceneTriggerExecute, function(a, b) if Seen then Seen.log = (Seen.log or '') .. ' T' .. a end end) --DBG
  LuaEvent.Add(Event.SceneMonsterDeath, function() Seen.kills = Seen.kills + 1 end)
  LuaEvent.Add(Event.UI_Msg_UpdateDamagePopup, function(victim)
    if not victim.m_isEnemy then return end
    local id, left = victim.m_SerialID, classes.WrapSys.GetActorCurrentHp(victim)
    Seen.damage = Seen.damage + (Seen.health[id] or classes.WrapSys.GetActorMaxHp(victim)) - left
    Seen.health[id] = left
  end)
  LuaEvent.Add(Event.FightTimeTrigger_UI, function(seconds) Seen.secondsLeft = seconds end)
  LuaEvent.Add(Event.Dungeon_End, function(result) Seen.result = Seen.result or result end)
]]
local function seen(what) return Player.game('return Seen.' .. what) end
local function hero() return actors.Instance:GetHero() end

local function enter(map)
  Player.game('Seen = nil; MapManager.EnterMap(' .. map .. ')')
  Player.waitUntil('the map has loaded', function()
    return Player.game 'return Seen ~= nil' and WrapSys.GetProgressFromScene() == 0 and hero()
  end)
  Player.wait(0.5)
end

local function isAt(stage) return function() return WrapSys.GetCurrentPassState() == stage end end

-- Towards the first of these monsters, until the test holds.
local function walk(monster, what, test)
  local goal = Player.waitUntil('there is a monster ' .. monster, function() return actors.Instance:GetActorsByMonsterID(monster)[0] end)
  WrapSys.ActorBehaviorSetNavState(goal, hero())
  local n = 0; Player.waitUntil(what, function() n = n + 1; if n < 12 then local p = hero():GetPosition(); Player.milestone(('%s %.1f %.1f goal %.1f %s %s'):format(hero().StateType, p.x, p.z, goal:GetPosition().z, actors.Instance.EnableAI, seen 'log')) end return test() end) --DBG
end

local function fight(what, test)
  classes.AutoBattleSys.Instance:ChangeAutoBattleState(true)
  local n = 0 --DBG
  local function dbg() n = n + 1; if n % 90 == 1 then local h = hero(); local p = h:GetPosition(); local s = ('%d %s hero %s st %s hp %s at %.1f %.1f k %s |'):format(n // 30, WrapSys.GetCurrentPassState(), h.m_cardID, h.StateType, WrapSys.GetActorCurrentHp(h), p.x, p.z, seen 'kills'); for _, id in ipairs{201,202,203} do local l = actors.Instance:GetActorsByMonsterID(id); for i = 0, l.Count - 1 do local q = l[i]:GetPosition(); s = s .. (' %d:%s@%.0f,%.0f'):format(id, WrapSys.GetActorCurrentHp(l[i]), q.x, q.z) end end Player.milestone(s .. tostring(seen 'log') .. tostring(actors.Instance.EnableAI)); Player.game 'Seen.log = nil' end return test() end --DBG
  Player.waitUntil(what, dbg, 90)
  classes.AutoBattleSys.Instance:ChangeAutoBattleState(false)
end

local function crossTheLine() walk(soldier, 'the hero is at the camp', function() return hero():GetPosition().z > 11 end) end
local function hasEnded() return seen 'result' end

enter(city)

-- ---- To the victory

enter(fort)
crossTheLine()
fight('the camp is cleared', isAt '2,1')
Player.milestone 'The camp is cleared.'
walk(soldier, 'the first door is passed', isAt '3,1')
fight('the stores are taken', isAt '4,1')
Player.milestone 'The stores are taken.'
walk(chief, 'the second door is passed', isAt '5,1')
Player.wait(1.5)
Player.picture 'entrance'
fight('the chief has fallen', hasEnded)
assert(seen 'result' == won, 'the fort is not won')

local report, rid = WrapSys.GetFightReportInfo(), hero().Rid
local kills, damage = WrapSys.CFightInfoSys_GetPlayerKillCount(rid), WrapSys.CFightInfoSys_GetPlayerTrueDamage(rid)
local keys = {}
for key, value in pairs(report) do keys[#keys + 1] = value ~= '' and key .. ' = ' .. value or nil end
table.sort(keys)
Player.milestone('Victory with ' .. seen 'secondsLeft' .. ' seconds left. The report:\n  ' .. table.concat(keys, '\n  '))
Player.milestone(('%d kills and %d damage; counted apart: %d and %d.'):format(kills, damage, seen 'kills', seen 'damage'))
assert(kills == seen 'kills' and damage == seen 'damage', 'the statistics have counted something else')
enter(city)

-- ---- Nobody steers

enter(fort)
crossTheLine()
WrapSys.SetActorIdealState(hero())
Player.waitUntil('all cards have fallen', hasEnded, 180)
assert(seen 'result' == lost and seen 'secondsLeft' > 0, 'this was no defeat')
Player.milestone('Defeat with ' .. seen 'secondsLeft' .. ' seconds left.')
enter(city)

-- ---- Waiting

enter(fort)
Player.waitUntil('the time is up', hasEnded, 190)
assert(seen 'result' == lost and seen 'secondsLeft' == 0, 'it was not the time')
Player.milestone 'The time is up.'
enter(city)
