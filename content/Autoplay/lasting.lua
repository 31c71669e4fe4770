-- Round after round of login, city, dungeon, a lockstep battle and a restart. The first round fills what is filled once;
-- after the last the client must hold what it held after the second.
local Player, Fighter = require 'lib.Player', require 'lib.Fighter'
local WrapSys = classes.WrapSys

local realm, framesOfBattle = 4, 150
assert(host.rounds >= 3, 'it takes three rounds to see anything grow')

local function fightInTheFort()
  Player.click 'fight'
  Player.click 'auto'
  Player.waitUntil('the camp is cleared', function()
    if Fighter.hero():GetPosition().z < 11 then Player.press 'W' else Player.release 'W' end
    return WrapSys.GetCurrentPassState() == '2,1'
  end, 120)
  Player.click 'auto'
  Player.click 'leave'
  Player.click 'sheet/right'
  Player.find 'logOut'
end

local function fightInLockstep(round)
  local rid = classes.CAccMgr.Instance.RID
  if round == 1 then arena.callReferee() end
  arena.begin {players = {{rid = rid, cards = {101, 102}, buffs = {}, health = 20000, attack = 30}},
               waitsForAll = true, mostMissedFrames = 60}
  arena.watch(true)
  Player.game(('LuaEvent.Add(classes.EEventType.OnPVPBattleTerminate, function() HasEnded = true end)\n' ..
               'BattleFieldSys:Enter(%d, %d, 1)'):format(round, realm))
  Player.waitUntil('the battle has begun', function() return arena.frame() > 0 and Fighter.hero() end)
  local step = Fighter.new(true)
  Player.waitUntil('the battle has been fought', function()
    step()
    return arena.frame() >= framesOfBattle
  end, 120)
  Fighter.letGo()
  arena.terminate()
  Player.waitUntil('the battle has ended', function() return Player.game 'return HasEnded' end)
  arena.watch(false)
  WrapSys.ReqExitFrameAsyncArea()
  Player.game 'MapManager.EnterMainCityMap()'
  Player.find 'logOut'
end

local function restart()
  Player.click 'logOut'
  Player.click 'sheet/right'
  Player.find 'logIn'
  Player.wait(3)
end

local function count()
  -- This script has seen heroes of its own, and holds them until it collects its garbage.
  for _ = 1, 2 do
    collectgarbage()
    Player.frame()
  end
  local counts, lines = {}, {}
  host.census(counts)
  for what, number in pairs(counts) do lines[#lines + 1] = number .. ' ' .. what end
  table.sort(lines, function(a, b) return a:match ' .*' < b:match ' .*' end)
  return counts, table.concat(lines, ', ')
end

arena.hireReferee()
local second
for round = 1, host.rounds do
  Player.reachCity()
  fightInTheFort()
  fightInLockstep(round)
  restart()
  local counts, text = count()
  Player.milestone(('After round %d: %s.'):format(round, text))
  if round == 2 then second = counts end
end

-- The count of objects goes up and down by a few dozen from round to round, of some 75,000.
local leeway = {objects = 200}
-- Threads and sockets of the other side end in their own time.
Player.waitUntil('the client holds no more than after the second round', function()
  for what, number in pairs(count()) do
    if number > second[what] + (leeway[what] or 0) then return false end
  end
  return true
end, 1)
