-- The rebel fort three times: in a hurry to the victory, until the time is up, and to the defeat.

local Player, Fighter = require 'lib.Player', require 'lib.Fighter'

local WrapSys, actors = classes.WrapSys, classes.GameActorMgr
local city, fort = 1, 2
local soldier, archer, chief = 201, 202, 203
local won, lost = 0, 1

Player.reachLogin()
Player.game [[
  Account.PlayAlone()
  -- Counts apart from the statistics: the fallen, and the health that the enemies lose from blow to blow.
  local Event = classes.EEventType
  local function weigh(victim)
    if victim.m_isMyCard then return end
    local id, left = victim.m_SerialID, classes.WrapSys.GetActorCurrentHp(victim)
    Seen.damage = Seen.damage + (Seen.health[id] or classes.WrapSys.GetActorMaxHp(victim)) - left
    Seen.health[id] = left
  end
  local function forget() Seen = {kills = 0, damage = 0, health = {}, entrances = 0} end
  forget()
  LuaEvent.Add(Event.EndCreateScene, forget)
  LuaEvent.Add(Event.ActorAttacked, function(_, victim) weigh(victim) end)
  LuaEvent.Add(Event.NPCActorHpZero, function(_, victim) weigh(victim) end)
  local entrance = 8
  LuaEvent.Add(Event.ActorCastSkill, function(actor, slot)
    if actor.m_isHero and slot == entrance then Seen.entrances = Seen.entrances + 1 end
  end)
  LuaEvent.Add(Event.SceneMonsterDeath, function() Seen.kills = Seen.kills + 1 end)
  LuaEvent.Add(Event.FightTimeTrigger_UI, function(seconds) Seen.secondsLeft = seconds end)
  LuaEvent.Add(Event.Dungeon_End, function(result) Seen.result = Seen.result or result end)
]]
local function seen(what) return Player.game('return Seen.' .. what) end
local function hero() return actors.Instance:GetHero() end

local function enter(map)
  Player.game('Seen.isOld = true; MapManager.EnterMap(' .. map .. ')')
  Player.waitUntil('the map has loaded', function()
    return Player.game 'return not Seen.isOld' and WrapSys.GetProgressFromScene() == 0 and hero()
  end)
  Player.wait(0.5)
end

local function isAt(stage) return function() return WrapSys.GetCurrentPassState() == stage end end

-- Towards the chief, who waits at the far end, until the test holds.
-- While a door is shut there is no way, and he walks straight at whatever stands there: so he asks anew every second.
local function walk(what, test)
  local asked = 0
  Player.waitUntil(what, function()
    if host.time() > asked + 1 then
      asked = host.time()
      WrapSys.ActorBehaviorSetNavState(actors.Instance:GetActorsByMonsterID(chief)[0], hero())
    end
    return test()
  end)
end

local function letAutoFight(what, test)
  classes.AutoBattleSys.Instance:ChangeAutoBattleState(true)
  Player.waitUntil(what, test, 90)
  classes.AutoBattleSys.Instance:ChangeAutoBattleState(false)
end

-- In a hurry one does not tell the slain from the living.
local function wayToBody()
  local at, nearest, distance = hero():GetPosition(), {x = 0, z = 0}, math.huge
  for _, id in ipairs {soldier, archer, chief} do
    local bodies = actors.Instance:GetActorsByMonsterID(id)
    for i = 0, #bodies - 1 do
      local place = bodies[i]:GetPosition()
      local x, z = place.x - at.x, place.z - at.z
      if x * x + z * z < distance then nearest, distance = {x = x, z = z}, x * x + z * z end
    end
  end
  local right = classes.Camera.main().transform.right
  return {x = nearest.x * right.x + nearest.z * right.z, z = nearest.z * right.x - nearest.x * right.z}
end
local function fightInAHurry(framesPerTap, others)
  return function(what, test)
    local step = Fighter.inAHurry(wayToBody, framesPerTap, others)
    Player.waitUntil(what, function()
      step()
      return test()
    end, 90)
    Fighter.letGo()
  end
end
local strikeOnly, useAllKeys = fightInAHurry(12), fightInAHurry(5, {'1', 'N', '2', 'Space', 'I', 'Y', 'L'})

local function crossTheLine() walk('the hero is at the camp', function() return hero():GetPosition().z > 11 end) end
local function reachTheChief(clearCamp, takeStores)
  crossTheLine()
  clearCamp('the camp is cleared', isAt '2,1')
  Player.milestone 'The camp is cleared.'
  walk('the first door is passed', isAt '3,1')
  takeStores('the stores are taken', isAt '4,1')
  Player.milestone 'The stores are taken.'
  walk('the second door is passed', isAt '5,1')
end
local function hasEnded() return seen 'result' end

enter(city)

-- ---- To the victory

enter(fort)
reachTheChief(strikeOnly, useAllKeys)
Player.wait(1.5)
Player.picture 'entrance'
useAllKeys('the chief has lost a fifth of his health', function()
  local boss = actors.Instance:GetActorsByMonsterID(chief)[0]
  return WrapSys.GetActorCurrentHp(boss) < 0.8 * WrapSys.GetActorMaxHp(boss)
end)
Player.wait(0.15)
Player.picture 'fight'
useAllKeys('the chief has fallen', hasEnded)
assert(seen 'result' == won, 'the fort is not won')
-- All keys but the blow's went down together with that one.
assert(seen 'entrances' > 4, 'the called cards have not come')

local report = Player.game [[
  local lines = {}
  for key, value in pairs(classes.WrapSys.GetFightReportInfo()) do
    if value ~= '' and tonumber(value) ~= 0 then lines[#lines + 1] = key .. ' = ' .. value end
  end
  table.sort(lines)
  return table.concat(lines, '\n  ')
]]
Player.milestone('Victory with ' .. seen 'secondsLeft' .. ' seconds left. The report:\n  ' .. report)
local rid = hero().Rid
local kills, damage = WrapSys.CFightInfoSys_GetPlayerKillCount(rid), WrapSys.CFightInfoSys_GetPlayerTrueDamage(rid)
Player.milestone(('%d kills and %d damage; counted apart: %d and %d.'):format(kills, damage, seen 'kills', seen 'damage'))
assert(kills == seen 'kills' and damage == seen 'damage', 'the statistics have counted something else')
enter(city)

-- ---- Waiting

enter(fort)
Player.waitUntil('the time is up', hasEnded, 370)
assert(seen 'result' == lost and seen 'secondsLeft' == 0, 'it was not the time')
Player.milestone 'The time is up.'
enter(city)

-- ---- Before the chief nobody steers any more

-- He would need long for three cards, so two come.
Player.game 'PlayTeamMgr.cards = {101, 102}'
enter(fort)
reachTheChief(letAutoFight, letAutoFight)
Player.milestone('The player lets go with ' .. seen 'secondsLeft' .. ' seconds left.')
Player.waitUntil('all cards have fallen', hasEnded, 180)
assert(seen 'result' == lost and seen 'secondsLeft' > 0, 'this was no defeat')
Player.find 'home'
local fallen = classes.SceneObject.find('sheet/numbers'):component('UiLabel').text:match '%d+$'
assert(fallen == '2', 'the result counts ' .. fallen .. ' fallen heroes')
Player.milestone('Defeat with ' .. seen 'secondsLeft' .. ' seconds left.')
enter(city)
