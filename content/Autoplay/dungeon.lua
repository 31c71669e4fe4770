-- The rebel fort three times: to the victory, to the defeat, and until the time is up.

local Player = require 'lib.Player'

local WrapSys, actors = classes.WrapSys, classes.GameActorMgr
local city, fort = 1, 2
local won, lost = 0, 1

Player.reachLogin()
Player.game [[
  Account.PlayAlone()
  -- Counts apart from the report: the fallen, and the health that each enemy has lost whenever it is hit.
  local Event = classes.EEventType
  LuaEvent.Add(Event.EndCreateScene, function() Seen = {kills = 0, damage = 0, health = {}} end)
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

-- With the keys, to a place on the fort's middle line, until the test holds.
local function walk(north, what, test)
  local held = {}
  local function hold(key, isDown)
    if isDown ~= (held[key] or false) then (isDown and Player.press or Player.release)(key) end
    held[key] = isDown
  end
  Player.waitUntil(what, function()
    local here, view = hero():GetPosition(), classes.Camera.main().transform.forward
    local bearing = math.atan(16 - here.x, north - here.z) - math.atan(view.x, view.z)
    for quarter, key in ipairs {'D', 'S', 'A', 'W'} do hold(key, math.cos(bearing - quarter * math.pi / 2) > 0.38) end
    return test()
  end)
  for key in pairs(held) do hold(key, false) end
end

local function fight(what, test)
  classes.AutoBattleSys.Instance:ChangeAutoBattleState(true)
  Player.waitUntil(what, test, 90)
  classes.AutoBattleSys.Instance:ChangeAutoBattleState(false)
end

local function crossTheLine() walk(14, 'the hero is at the camp', function() return hero():GetPosition().z > 11 end) end
local function hasEnded() return seen 'result' end

enter(city)

-- ---- To the victory

enter(fort)
crossTheLine()
fight('the camp is cleared', isAt '2,1')
Player.milestone 'The camp is cleared.'
walk(28, 'the first door is passed', isAt '3,1')
fight('the stores are taken', isAt '4,1')
Player.milestone 'The stores are taken.'
walk(52, 'the second door is passed', isAt '5,1')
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
