-- Two clients, as unlike as two players' are, fight over a bad link, and must compute the same fight in every frame: first
-- duels and team battles with the sample's content, then battles with content by chance, each from a seed. Both run this
-- script; the first also directs the stand-in. See src/client/autoplay/Arena.h.
local Player, Fighter, Chance = require 'lib.Player', require 'lib.Fighter', require 'lib.Chance'
local WrapSys = classes.WrapSys

local fort, ring, realm = 2, 3, 4
local fury, shield = 9001, 9004
local Quality = {low = 0, medium = 1, high = 2}
-- Rendered frames in a second, the quality, and frames until an asset is there. They change from battle to battle.
local devices = {{30, Quality.high, 1}, {60, Quality.low, 7}, {20, Quality.medium, 3}, {144, Quality.high, 30}, {45, Quality.low, 1}}
local framesPerBattle = arena.frames
local wanted = {'move', 'skill', 'guard', 'wound', 'bullet', 'ball', 'grab', 'throw', 'buff', 'switch', 'death', 'revive'}

local function say(words) Player.milestone((arena.isFirst and 'First' or 'Second') .. ' client: ' .. words) end

-- On a loaded machine the other client may take long; but if it has ended, nothing will come.
local function await(what, test)
  local finish = host.machineTime() + 400
  while not test() do
    assert(not (arena.isFirst and arena.hasPartnerEnded()), 'the second client has ended before ' .. what)
    assert(host.machineTime() < finish, 'waited in vain until ' .. what)
    Player.frame()
  end
end
local function awaitWords(words) await('it is said: ' .. words, function() return arena.hasHeard(words, true) end) end

-- ---- Before the battles

local function enterFort()
  Player.game('MapManager.EnterMap(' .. fort .. ')')
  local hero = Player.waitUntil('the hero is in the fort', function()
    return WrapSys.GetProgressFromScene() == 0 and Fighter.hero()
  end)
  Player.wait(1)
  return hero
end

-- So that whatever comes out of its pools has a past.
local function fightAlone()
  Player.game 'Account.PlayAlone()'
  local hero = enterFort()
  local lastStage = arena.frames < 1000 and '2,1' or '4,1'
  classes.AutoBattleSys.Instance:ChangeAutoBattleState(true)
  Player.waitUntil('the rebels are beaten', function()
    hero = Fighter.hero()
    if hero.StateType == classes.ActorStateType.Idle and (hero:GetPosition().z < 11 or WrapSys.GetCurrentPassState() == '2,1') then
      WrapSys.ActorBehaviorSetNavState(classes.GameActorMgr.Instance:GetActorsByMonsterID(203)[0], hero)
    end
    return WrapSys.GetCurrentPassState() == lastStage
  end, 170)
  classes.AutoBattleSys.Instance:ChangeAutoBattleState(false)
  say 'has fought in the fort.'
end

local function logIn()
  Player.game(('AuthSys:Login(%q)'):format(arena.isFirst and 'Guan Yu' or 'Zhang Fei'))
  Player.waitUntil('the zones have come', function() return Player.game 'return AuthSys.zones ~= nil' end)
  -- Nobody may enter in the first seconds of a run.
  await('three seconds are over', function() return host.time() > 3.1 end)
  Player.game 'AuthSys:EnterZone(1)'
  Player.waitUntil('the player is in the zone', function() return Player.game 'return AuthSys.isInZone' end)
  Player.game [[
    Account.PlayAlone(classes.CAccMgr.Instance.RID)
    Seen = {}
    local Event = classes.EEventType
    for what, event in pairs {switch = Event.SwitchCardSuccess, death = Event.CardActorFallDown,
                              revive = Event.LockstepPlayerRevive, ['end'] = Event.OnPVPBattleTerminate} do
      LuaEvent.Add(event, function() Seen[what] = true end)
    end
  ]]
  arena.callReferee()
end

-- ---- One battle, as both fight it

local function hasSeen(what) return arena.hasSeen(what) or Player.game(('return Seen[%q]'):format(what)) end
local function mapOf(battle) return battle % 2 == 1 and ring or realm end

local function enter(battle, map, device)
  arena.setDevice(device[2], device[3])
  arena.watch(true)
  Player.game(('Seen["end"] = nil; BattleFieldSys:Enter(%d, %d, %d)'):format(battle, map, arena.isFirst and 1 or 2))
  await('the battle has begun', function() return arena.frame() > 0 and Fighter.hero() end)
  WrapSys.ReSetFPS(device[1])
end
local function deviceFor(battle) return devices[(battle - (arena.isFirst and 1 or 0)) % #devices + 1] end

-- The first duel opens by agreement, so that what is rare does not depend on luck: the halberdier seizes and throws the
-- swordswoman, who holds still for it, and she answers with her ball.
local function opening()
  local function repeatUntil(what, act)
    while not hasSeen(what) do act() end
  end
  local function art() Fighter.attack('Y', 0.1, 0.4) end
  repeatUntil('throw', arena.isFirst and Player.frame or art)
  repeatUntil('ball', arena.isFirst and art or Player.frame)
end

-- `meanwhile` is asked in every frame.
local function fight(asksForRevival, opening, meanwhile)
  local step = Fighter.new(asksForRevival, opening)
  await('the battle has ended', function()
    step()
    meanwhile()
    return hasSeen 'end'
  end)
  Fighter.letGo()
  arena.watch(false)
  WrapSys.ReqExitFrameAsyncArea()
end

-- ---- The second client does as it is told

local function follow()
  local function isDone() return arena.hasHeard('done', false) end
  for battle = 1, math.huge do
    arena.say('ready for ' .. battle)
    await('it goes on', function() return arena.hasHeard('begin ' .. battle, true) or isDone() end)
    if isDone() then return end
    enter(battle, mapOf(battle), deviceFor(battle))
    fight(mapOf(battle) == realm, battle == 1 and opening, isDone)
  end
end

-- ---- The first directs

local total = {compared = 0}
local function tally()
  local counts = {}
  arena.tally(counts)
  return counts
end

local function begin(battle)
  local isDuel = mapOf(battle) == ring
  local players = {
    {rid = classes.CAccMgr.Instance.RID, cards = {102, 101, 103}, buffs = {fury}},
    {rid = arena.partnersRole(), cards = {103, 101, 102}, buffs = {shield}},
  }
  for i, player in ipairs(players) do
    -- Cards last for a part of the battle, and the chief for all of it. Once they fall at a touch, to be revived.
    player.health = isDuel and framesPerBattle // 2 or framesPerBattle // 4 * i
    if battle == 1 then player.health = math.max(player.health, 600) end
    if battle == 2 and i == 1 then player.health = 10 end
    player.attack = isDuel and 60 or 30
    -- A team has room for five cards.
    if not isDuel then table.remove(player.cards) end
  end
  arena.begin {players = players, waitsForAll = isDuel, mostMissedFrames = framesPerBattle // 5}
  arena.say('begin ' .. battle)
end

local function unseen()
  for _, what in ipairs(wanted) do
    if not hasSeen(what) then return what end
  end
end

-- The course of a battle: a function that goes on a little in each frame.
local function direct(battle)
  local function agreeUntil(test)
    repeat
      coroutine.yield()
      local counts = tally()
      assert(counts.differing == 0, ('the clients differ in frame %d of battle %d:\n%s'):format(counts.firstDifference, battle, counts.differences))
    until test(counts)
  end
  local function agreeFor(frames)
    local last = tally().compared + frames
    agreeUntil(function(counts) return counts.compared >= last end)
  end

  if battle == 1 then
    agreeUntil(function(counts)
      assert(counts.compared < 3000, 'the opening has had no ' .. (hasSeen 'throw' and 'ball' or 'throw'))
      return hasSeen 'ball'
    end)
  end
  agreeFor(framesPerBattle // 2)
  if battle == 2 then
    local rid, lostAt = arena.partnersRole(), arena.frame()
    agreeUntil(function() return arena.isInStep(rid) end)
    arena.cutLink(rid)
    agreeUntil(function() return arena.isInStep(rid) end)
    local backAt = arena.frame()
    agreeUntil(function(counts) return counts.compared >= backAt end)
    say(('the second has lost its link in frame %d, was back in frame %d, and agrees.'):format(lostAt, backAt))
    agreeUntil(function(counts) return hasSeen 'revive' or counts.compared > 3000 end)
  end
  agreeUntil(function(counts) return counts.compared >= framesPerBattle end)
  Player.picture('battle' .. battle)

  local counts = tally()
  total.compared = total.compared + counts.compared
  say(('%s: %d frames compared, %d differed.'):format(mapOf(battle) == ring and 'a duel' or 'a team battle', counts.compared, counts.differing))
  if battle < 2 then return end
  if unseen() then
    say('no battle has had a ' .. unseen() .. ' yet.')
    return assert(battle < 10, 'and none is left')
  end

  assert(counts.hashes > 0 and counts.differingHashes == 0, 'the stand-in has not found the hashes equal')
  Player.milestone(('In %d battles %d frames were compared, and 0 differed; also %d hashes of the clients.'):format(battle, total.compared, counts.hashes))
  Player.milestone('They had: ' .. table.concat(wanted, ', ') .. '.')

  -- The check can fail.
  arena.spoil()
  repeat coroutine.yield() until arena.firstSpoiledFrame() > 0 and tally().differingHashes > 0 and tally().differing > 0
  counts = tally()
  assert(counts.firstDifference == arena.firstSpoiledFrame(), ('frame %d is named:\n%s'):format(counts.firstDifference, counts.differences))
  Player.milestone(('A point of health less on one client in frame %d, and the referee names frame %d:\n%s'):format(arena.firstSpoiledFrame(), counts.firstDifference, counts.differences))
  total.isDone = true
end

local function lead()
  arena.setWeather(0.1)
  for battle = 1, math.huge do
    awaitWords('ready for ' .. battle)
    if total.isDone then break end
    -- Once that is heard, the referee has all that was said of the last battle.
    arena.say('left ' .. battle - 1)
    awaitWords('left ' .. battle - 1)
    begin(battle)
    enter(battle, mapOf(battle), deviceFor(battle))
    fight(mapOf(battle) == realm, battle == 1 and opening, coroutine.wrap(function()
      direct(battle)
      arena.terminate()
      while true do coroutine.yield() end
    end))
  end
  arena.say 'done'
end

-- ---- Battles by chance

local failed = {}

-- Ends with the first frame that differs, or when none comes any more.
local function directByChance(battle, seed)
  local rid = arena.partnersRole()
  local patience, last, lastTime = 30, 0, host.machineTime()
  local function goOnUntil(test)
    repeat
      coroutine.yield()
      local counts = tally()
      if counts.compared > last then last, lastTime = counts.compared, host.machineTime() end
      if counts.differing > 0 or host.machineTime() > lastTime + patience then return false end
    until test()
    return true
  end
  local function isInStep() return arena.isInStep(rid) end
  local function hasCompared(frames) return function() return tally().compared >= frames end end
  for i = 1, battle.lostLinks do
    if goOnUntil(hasCompared(framesPerBattle * i // (battle.lostLinks + 1))) and goOnUntil(isInStep) then arena.cutLink(rid) end
  end
  local isWhole = goOnUntil(hasCompared(framesPerBattle))

  local counts = tally()
  if not isWhole then failed[#failed + 1] = seed end
  local outcome = isWhole and 'all are alike' or counts.differing == 0 and 'and no more come'
    or ('frame %d differs:\n%s'):format(counts.firstDifference, counts.differences)
  Player.milestone(('Seed %d, %s: %d frames compared, %s'):format(seed, Chance.describe(battle), counts.compared, outcome))
end

local function fightByChance(seed)
  local battle = Chance.draw(seed)
  Player.game 'RestartMgr:Restart(false)'
  Player.reachLogin()
  logIn()
  if battle.chunk then Player.game(battle.chunk) end
  local me = arena.isFirst and 1 or 2
  local device = battle.devices[me]
  for _, habit in ipairs(device.habits) do
    Player.game(habit[2])
    if habit.fightsBefore then
      local hero = enterFort()
      WrapSys.ActorBehaviorSetNavState(classes.GameActorMgr.Instance:GetActorsByMonsterID(201)[0], hero)
      classes.AutoBattleSys.Instance:ChangeAutoBattleState(true)
      Player.wait(8)
      classes.AutoBattleSys.Instance:ChangeAutoBattleState(false)
    end
  end
  arena.say(('%d is ready for seed %d'):format(me, seed))
  awaitWords(('%d is ready for seed %d'):format(3 - me, seed))
  if arena.isFirst then
    battle.players[1].rid, battle.players[2].rid = classes.CAccMgr.Instance.RID, arena.partnersRole()
    arena.begin {players = battle.players, waitsForAll = battle.waitsForAll, mostMissedFrames = framesPerBattle // 5}
    arena.say('begin seed ' .. seed)
  end
  awaitWords('begin seed ' .. seed)
  enter(1000 + seed, battle.map, {device.rate, device.quality, device.framesPerLoad})
  for _, habit in ipairs(device.habits) do
    Player.game(habit[3] or '')
    if habit.hidesModels then arena.hideModels(true) end
  end
  fight(battle.map ~= ring, nil, not arena.isFirst and function() end or coroutine.wrap(function()
    directByChance(battle, seed)
    arena.terminate()
    while true do coroutine.yield() end
  end))
end

-- ----

if arena.isFirst then
  arena.hireReferee()
  arena.startPartner()
end
Player.reachLogin()
if host.rounds > 0 then
  if arena.isFirst then fightAlone() end
  logIn()
  if arena.isFirst then lead() else follow() end
end
for seed = host.seed, host.seed + arena.seeds - 1 do fightByChance(seed) end
if arena.isFirst then
  assert(arena.awaitPartner(), 'the second client has failed')
  assert(#failed == 0, 'the clients part with seeds ' .. table.concat(failed, ', '))
end
