-- Fight after fight by chance, in the fort, the yard, the realm and the lair: all keys and cards, auto battle on and off, and
-- scripts that meddle. Nobody may stay in a state or keep a mark of it, and each fight comes to a result that leads home.
local Player = require 'lib.Player'
local WrapSys, actors = classes.WrapSys, classes.GameActorMgr

local soldier, archer, chief, guard = 201, 202, 203, 205
local won, lost = 0, 1
local between = math.random
local function happens(share) return math.random() < share end
local function oneOf(list) return list[between(#list)] end

-- ---- Who is there

local function hero() return actors.Instance:GetHero() end
local function everybody()
  local all = {}
  for _, camp in ipairs {'RedCamp', 'BlueCamp', 'GreenCamp', 'BlackCamp', 'WhiteCamp', 'DragonCamp'} do
    local members = actors.Instance:GetFriends(classes.CampType[camp])
    -- Cards that wait beside the field are left alone.
    for i = 0, #members - 1 do all[#all + 1] = members[i].IsInSight and members[i] or nil end
  end
  return all
end
local function monsterOf(actor) return not WrapSys.GetActorIsCardActor(actor) and actor:GetMonsterData().m_ID end
local function nameOf(actor) return monsterOf(actor) and 'monster ' .. monsterOf(actor) or 'card ' .. actor.m_cardID end
local function isAlive(actor) return WrapSys.GetActorCurrentHp(actor) >= 1 end
local function setHealth(actor, health) actor:GetCreatureData().m_currentHP = math.floor(health) end

-- ---- What has gone wrong. Without a repetition, and with what was done before.

local seed, place, steps, complaints = 0, nil, {}, {}
local function note(...) steps[#steps + 1] = ('%.1f %s'):format(host.time(), table.concat({...}, ' ')) end
local function complain(...)
  local text = ('Seed %d, %s: %s'):format(seed, place.name, table.concat({...}, ' '))
  if complaints[text] then return end
  complaints[text], complaints[#complaints + 1] = true, text
  Player.milestone(text .. '\n  after ' .. table.concat(steps, ', ', math.max(1, #steps - 12)))
end

-- ---- What is done

local keys = {'W', 'A', 'S', 'D', 'J', 'J', 'J', 'J', 'I', 'Y', 'N', 'L', 'O', 'X', '1', '2', '3', 'Tab', 'Space'}
local held = {}
local function hold(key, isDown)
  if (held[key] or false) == isDown then return end
  held[key] = isDown
  note((isDown and '+' or '-') .. key)
  ;(isDown and Player.press or Player.release)(key)
end

-- The fort counts the fallen archers, and the chief in his stage.
local function mayGo(actor) return place.name ~= 'the fort' or not monsterOf(actor) or monsterOf(actor) == soldier end
-- A stage of the fort ends with a death: whoever is the last must fall, and not just be gone. And a blow whose attacker
-- is gone when it lands is logged as an error.
local function canBeMissed(actor)
  local others = 0
  for _, other in ipairs(everybody()) do
    if other ~= actor and monsterOf(other) and isAlive(other) then others = others + 1 end
  end
  return isAlive(actor) and actor.StateType ~= classes.ActorStateType.Skill and others > 0
end
local buffs = {9001, 9002, 9003, 9004, 9005, 9006}
local function addBuff(actor) WrapSys.AddBuffToTarget(oneOf(buffs), actor, 0) end
local function fillGauges()
  WrapSys.AddRageComponentValue(hero(), 1000)
  WrapSys.FillCombineValue()
end
local function setAuto(isOn) classes.AutoBattleSys.Instance:ChangeAutoBattleState(isOn) end

local meddling = {
  {'destroys', function(actor) if monsterOf(actor) and mayGo(actor) and canBeMissed(actor) then WrapSys.DestroyActor(actor) end end},
  {'kills', function(actor) if mayGo(actor) then setHealth(actor, 0) end end},
  {'hurts', function(actor) if isAlive(actor) then setHealth(actor, math.max(1, WrapSys.GetActorCurrentHp(actor) * math.random())) end end},
  {'revives', function(actor) if not isAlive(actor) then WrapSys.RebirthActor(actor.m_SerialID) end end},
  {'stops', WrapSys.SetActorIdealState}, {'adds a buff to', addBuff}, {'adds a buff to', addBuff},
  {'clears a buff of', function(actor) WrapSys.RemoveBuffByTarget(oneOf(buffs), actor) end},
  {'switches before', function() WrapSys.TrySwitchCard(oneOf {101, 102, 103}, happens(0.5)) end},
  {'fills gauges before', fillGauges}, {'fills gauges before', fillGauges}, {'ends the attack before', WrapSys.ClearPlayerAttack},
  {'changes auto battle before', function() setAuto(not classes.AutoBattleSys.Instance.IsAutoState) end},
}
local function meddle()
  local deed, all = oneOf(meddling), everybody()
  if #all == 0 or not hero() then return end
  local actor = oneOf(all)
  note(deed[1], nameOf(actor), actor.m_SerialID)
  deed[2](actor)
end

local function walkOn()
  local chiefs = actors.Instance:GetActorsByMonsterID(chief)
  if #chiefs > 0 and hero() then WrapSys.ActorBehaviorSetNavState(chiefs[0], hero()) end
end
local function bringSomebody()
  if not hero() or #everybody() > 9 then return end
  local at = hero():GetPosition()
  WrapSys.CreateRogueLikeBoxActor(oneOf {soldier, soldier, archer, chief, guard}, at.x + between(-4, 4), at.y, at.z + between(-4, 4))
end

-- ---- What must hold

-- Seconds that somebody may spend in a state, blow upon blow.
local State = classes.ActorStateType
local longest = {[State.Damage] = 15, [State.UnControl] = 15, [State.Skill] = 25, [State.Jump] = 6, [State.RollUp] = 4, [State.Appear] = 10,
                 [State.Climb] = 10, [State.Collapse] = 15, [State.Revive] = 8, [State.Compete] = 20}
local past = {}
local function watch()
  local now, present = host.time(), {}
  for _, actor in ipairs(everybody()) do
    local id, state, lives = actor.m_SerialID, actor.StateType, isAlive(actor)
    local last = past[id]
    local isSame = last and last.state == state and last.lives == lives
    present[id] = isSame and last or {state = state, lives = lives, time = now}
    local limit = lives and longest[state] or not lives and state ~= State.Dead and 6
    if limit and now - present[id].time > limit then complain(nameOf(actor), lives and 'lives' or 'has fallen', 'and stays in state', state) end
  end
  past = present
  local strays = host.strayActors()
  if strays ~= '' then complain(strays) end
end

-- By kind of actor and place, as the first of them was.
local births = {}
local function compareWithBirth(actor)
  local carried, ids = WrapSys.GetActorBuffData(actor), {}
  for i = 0, carried and #carried - 1 or -1 do ids[#ids + 1] = carried[i].m_id end
  -- The chief is born with his armour.
  if #ids > 0 and not (#ids == 1 and ids[1] == 9006) then return end
  local key, portrait, changes = table.concat({place.name, nameOf(actor), #ids}, ', '), {}, {}
  host.portrait(actor, portrait)
  births[key] = births[key] or portrait
  for what, value in pairs(births[key]) do
    if portrait[what] and portrait[what] ~= value then changes[#changes + 1] = ('%s %s, not %s'):format(what, portrait[what], value) end
  end
  table.sort(changes)
  if #changes > 0 then complain(nameOf(actor), 'has kept', table.concat(changes, '; ')) end
end

-- When nobody does anything, all come to rest.
local function rest()
  note 'rest'
  for _, key in ipairs(keys) do hold(key, false) end
  setAuto(false)
  WrapSys.RideOffMount()
  -- Who was sent on would run at a shut door for ever. A touch of the stick ends his way.
  Player.hit 'S'
  local restless, calmSince, finish = nil, host.time(), host.time() + 25
  while host.time() < calmSince + 3 and host.time() < finish do
    -- In each frame, as the end of a show gives all their minds back.
    actors.Instance.EnableAI = false
    Player.frame()
    watch()
    for _, actor in ipairs(everybody()) do
      if isAlive(actor) and actor.StateType ~= State.Idle then restless, calmSince = actor, host.time() end
    end
  end
  if host.time() >= finish then return complain(nameOf(restless), 'does not come to rest but is in state', restless.StateType) end
  for _, actor in ipairs(everybody()) do
    if isAlive(actor) then compareWithBirth(actor) end
  end
  actors.Instance.EnableAI = true
end

-- ---- The way in, and to the end

local function enter(map) Player.game(('MapManager.EnterMap(%d)'):format(map)) end
local battles = 0
local function enterShared(map)
  if battles == 0 then
    arena.hireReferee()
    arena.callReferee()
  end
  battles = battles + 1
  arena.begin {players = {{rid = classes.CAccMgr.Instance.RID, cards = {101, 102, 103}, buffs = {}, health = 2000, attack = 60}},
               waitsForAll = true, mostMissedFrames = 60}
  arena.watch(true)
  Player.game(('BattleFieldSys:Enter(%d, %d, 1)'):format(battles, map))
end

local function result() return Player.game 'return Seen.result' end

-- He cannot be beaten before his entrance is over.
local function isReady(monster) return monsterOf(monster) ~= chief or WrapSys.GetCurrentPassState() == '5,1' and hero():GetPosition().z > 53 end
local function win()
  for _, actor in ipairs(everybody()) do
    if monsterOf(actor) and isReady(actor) then setHealth(actor, 0) end
  end
  if not isAlive(hero()) then WrapSys.RebirthActor(hero().m_SerialID) end
  -- Past a shut door there is no way, but straight on there is a road.
  local at = hero():GetPosition()
  if math.abs(at.x - 16) > 2 then WrapSys.TranferActorPos(hero(), 16, at.y, at.z) end
  walkOn()
end
local function lose() setHealth(hero(), 0) end

local function fightOut()
  local wanted = place.name == 'the fort' and happens(0.5) and won or lost
  note('to the result', wanted)
  local nextStep = 0
  Player.waitUntil('the fight has a result', function()
    watch()
    if host.time() > nextStep and hero() and not result() then
      nextStep = host.time() + 1
      ;(wanted == won and win or lose)()
    end
    return result()
  end, 200)
  if result() ~= wanted then complain('the result is', result(), 'in place of', wanted) end
  Player.click 'ResultWindow/sheet/home'
end
-- There the server has the last word.
local function terminate()
  arena.terminate()
  Player.waitUntil('the server ends the battle', function() return Player.game 'return Seen.isTerminated' end)
  arena.watch(false)
  WrapSys.ReqExitFrameAsyncArea()
  Player.game 'MapManager.EnterMainCityMap()'
end

local places = {
  {name = 'the fort', map = 2, enter = enter, goOn = walkOn, finish = fightOut}, {name = 'the yard', map = 9, enter = enter, goOn = bringSomebody, finish = fightOut},
  {name = 'the realm', map = 4, enter = enterShared, goOn = bringSomebody, finish = terminate},
  {name = 'the lair', map = 5, enter = enterShared, goOn = bringSomebody, finish = terminate},
}

local function fight()
  place, steps, past = places[seed % #places + 1], {}, {}
  Player.game 'Seen = nil'
  place.enter(place.map)
  Player.waitUntil('the fight has begun', function() return Player.game 'return Seen ~= nil' and WrapSys.GetProgressFromScene() == 0 and hero() end)
  Player.wait(2)
  for _, actor in ipairs(everybody()) do compareWithBirth(actor) end
  place.goOn()
  for _ = 1, 2 do
    local finish = host.time() + 25
    while host.time() < finish and not result() do
      if happens(0.15) then hold(oneOf(keys), happens(0.5)) end
      if happens(0.02) then meddle() end
      if happens(0.01) then place.goOn() end
      Player.frame()
      watch()
    end
    rest()
  end
  place.finish()
  Player.milestone(('Seed %d has been fought in %s.'):format(seed, place.name))
  Player.find 'MainCityUIWindow/bottomRight/fight'
end

Player.reachCity()
Player.game [[
  local Event = classes.EEventType
  LuaEvent.Add(Event.EndCreateScene, function() Seen = {} end)
  LuaEvent.Add(Event.OnPVPBattleTerminate, function() Seen.isTerminated = true end)
  LuaEvent.Add(Event.Dungeon_End, function(result) Seen.result = Seen.result or result end)
]]
for number = host.seed, host.seed + arena.seeds - 1 do
  seed = number
  -- Servers answer in their own time. With the same frame, a seed begins the same fight.
  local start = math.ceil(host.time() / 30 + 0.5) * 30
  Player.wait(start - host.time())
  math.randomseed(seed)
  host.reseed(seed)
  fight()
end
assert(#complaints == 0, #complaints .. ' complaints')
