-- What can happen to a client at any moment, be it the player's wish, a script's or the server's doing. Any of it may
-- come while the one before is still under way.
local Player = require 'lib.Player'
local Deeds = {}

local function oneOf(list) return list[math.random(#list)] end
local function happens(percent) return math.random(100) <= percent end

function Deeds.place()
  if classes.RestartMgr.Restarting or not classes.GameStateMgr.Instance then return 'the restart' end
  local map = Player.game 'return MapManager and MapManager.GetCurrentMapId()' or -1
  if map > 0 then return 'map ' .. map end
  return Player.isInState 'LoginState' and 'the login' or 'the restart'
end

-- ---- How it is done. Each tells what it did, or nothing when that was not possible.

-- Among the game's scripts.
local function run(chunk, ...)
  chunk = chunk:format(...)
  Player.game(chunk)
  return chunk
end
local function send(event, ...)
  return run('classes.EventSys.AddEventNow(classes.EEventType.%s, %s)', event, table.concat({...}, ', '))
end
local function press(button)
  local place = host.placeOf(button)
  if place then Player.tap(place.x, place.y) end
  return place and 'a press on ' .. button
end

function Deeds.logIn() return press 'zone1' or press 'logIn' end

function Deeds.travel(map) return run('MapManager.EnterMap(%d)', map) end

-- ---- The deeds, in their order, so that the same seed finds the same ones

local deeds = {}
local function deed(pattern, perform) table.insert(deeds, {place = pattern, perform = perform}) end
local anywhere, login, map, city = '', 'the login', 'map', 'map 1$'

deed(login, Deeds.logIn)

deed(map, function() return Deeds.travel(oneOf {1, 1, 2, 9}) end)
deed(map, function() return happens(15) and run('RestartMgr:Restart(%s)', happens(70)) end)

-- A battle that others could share: against a team of monsters, or a chief.
local battles = 0
deed(map, function()
  if happens(70) or classes.WrapSys.GetIsLockStepServer() then return end
  battles = battles + 1
  local player = {rid = classes.CAccMgr.Instance.RID, cards = {101, 102}, buffs = {}, health = 20000, attack = 30}
  arena.begin {players = {player}, waitsForAll = true, isRealTime = true, mostMissedFrames = 60}
  return run('BattleFieldSys:Enter(%d, %d, 1)', battles, oneOf {4, 5})
end)

deed(map, function() return send('MoveCamera', oneOf {"'face'", "'over'"}, tostring(happens(50))) end)
deed(map, function()
  return run("classes.AudioSys.Instance:PlayMusic('scenebgm/%s', %s)", oneOf {'city', 'fort'}, happens(30))
end)
deed(map, function()
  return run('classes.AudioSys.Instance:%s()', oneOf {'StopMusic', 'ResumeBgm', 'PauseMusic', 'ResumeMusic'})
end)
deed(map, function() return run "UIManager.Ask('A question', 'Shall it be?', function() end)" end)
deed(map, function() return run "HintSys.AddHints 'Something has happened.'" end)

local visits = {'SandTableWindow', 'StrategyWindow', 'BuildingWindow', 'IdleBattleWindow'}
deed(city, function() return run("UIManager.Open '%s'", oneOf(visits)) end)
deed(city, function() return press 'bar/close' end)
deed(city, function() return run("UIManager.Close '%s'; UIManager.Open 'MainCityUIWindow'", oneOf(visits)) end)

local elder = 204
deed(city, function() return send('ClickNpc', elder, 3) end)
deed(city, function() return run('WrapSys.Ride%sMount()', oneOf {'On', 'Off'}) end)

deed(city, function() return run("UIManager.%s 'HeroesWindow'", oneOf {'Open', 'Open', 'Close'}) end)
deed(city, function()
  return run([[
    local window = UIManager.ScriptOf 'HeroesWindow'
    if window and window.roll then window.roll:RefreshScroll(%d, %s, %d, false, false) end]],
             oneOf {0, 1, 7, 40, 1000}, happens(50), math.random(-1, 30))
end)

deed(anywhere, function()
  host.cutLinks()
  return 'a lost link'
end)
deed(anywhere, function()
  host.leave(true)
  for _ = 1, math.random(10) do Player.frame() end
  host.leave(false)
  return 'a look at something else'
end)

-- Does any one that is possible here, and tells what it was.
function Deeds.any()
  local chosen = oneOf(deeds)
  return Deeds.place():find(chosen.place) and chosen.perform()
end

return Deeds
