-- From the city to the sand table, the strategy map, the drum tower and the idle battle, all with a finger; and back to
-- a city that is as it was.

local Player = require 'lib.Player'
local WrapSys = classes.WrapSys

local function hero() return classes.GameActorMgr.Instance:GetHero() end
local function holds(what, chunk) return Player.waitUntil(what, function() return Player.game('return ' .. chunk) end, 10) end

-- A person is slower than the windows, which drop clicks that follow each other closely.
local function click(path)
  Player.wait(0.6)
  Player.click(path)
end

-- What a visit may forget to put back.
local function looks()
  local camera, place = classes.Camera.main(), hero():GetPosition()
  local eye = camera.transform.position
  return ('hero at %.1f %.1f, camera at %.1f %.1f %.1f with %.0f degrees'):format(
    place.x, place.z, eye.x, eye.y, eye.z, camera.fieldOfView)
end

Player.reachCity()
Player.wait(3)
local before = looks()
Player.picture 'before'

-- ---- A player who changes his mind while a mode is still loading

for _, window in ipairs {'SandTableWindow', 'StrategyWindow', 'BuildingWindow', 'IdleBattleWindow'} do
  Player.game(("UIManager.Open '%s'"):format(window))
  Player.find(window .. '/bar/close')
  Player.game(("UIManager.Close '%s'; UIManager.Open 'MainCityUIWindow'"):format(window))
  Player.find 'story'
  Player.wait(1.5)
  assert(looks() == before, ('after %s it is: %s'):format(window, looks()))
end

-- ---- The sand table

local heroes, atTable, detail, country = 0, 2, 7, 9
local function view(wanted)
  Player.waitUntil('the table shows view ' .. wanted, function() return WrapSys.Scenario_GetCurState() == wanted end, 10)
  Player.wait(0.6)
end

local function tapCell(x, y)
  local seen = WrapSys.Scenario_WorldToScreenPos(WrapSys.Scenario_GetGridWorldPosition(x, y))
  Player.tap(640 + seen.x, 360 + seen.y)
  Player.wait(0.6)
end

local function isStageOpen()
  return Player.game 'return ScenarioSys.Scenario_CheckCountryUnlock(2)'
end

click 'story'
view(heroes)
Player.picture 'lords'
Player.tap(640, 430)
view(atTable)
click 'toMap'
view(detail)
Player.game 'LuaEvent.Add(classes.EEventType.Scenario_FlagAnim, function(step) IsRevealed = step == 2 end)'
for x = 1, 3 do
  assert(not isStageOpen(), 'the second stage is open too early')
  tapCell(x, 3)
  click 'win'
  holds('the new cells are revealed', 'IsRevealed')
  Player.game 'IsRevealed = false'
end
assert(isStageOpen(), 'the second stage is still locked')
tapCell(4, 3)
Player.picture 'sandtable'
Player.milestone 'Three cells are won, and the second stage is open.'
click 'back'
view(country)
Player.picture 'country'
click 'back'
view(heroes)
click 'back'
assert(not WrapSys.Scenario_IsInScenario(), 'the table is still there')

-- ---- The strategy map

click 'realm'
Player.wait(1)
local home = WrapSys.SLG_GetSLGCameraPosition()
Player.drag(800, 300, 640, 260, 10)
Player.wait(0.2)
assert(WrapSys.SLG_GetSLGCameraPosition().x > home.x, 'the map has not followed the finger')
local seen = classes.Camera.main():worldToScreen(WrapSys.GetGridPointAtScenePosition(1505, 1502))
Player.tap(seen.x, seen.y)
holds('the cell is picked', 'SLGSys.chosen ~= nil and SLGSys.chosen.x == 1505 and SLGSys.chosen.y == 1502')
Player.wait(0.2)
Player.picture 'strategy'
Player.milestone "The strategy map is dragged, and an enemy's cell picked."
click 'StrategyWindow/bar/close'

-- ---- The drum tower

click 'tower'
click 'work'
Player.wait(1)
Player.picture 'scaffold'
click 'work'
Player.waitUntil('the tower has a second storey', function() return host.isShown 'DrumTower_Root/drum_storey(Clone)' end)
Player.wait(1.2)
Player.picture 'tower'
Player.milestone 'The drum tower has risen to level 2.'
click 'BuildingWindow/bar/close'

-- ---- The idle battle

local dead = 5
click 'idle'
Player.waitUntil('a soldier has fallen', function()
  local soldier = classes.SceneObject.find 'SceneRoot/soldier(Clone)'
  local fighter = soldier and soldier:component 'IdleBattleEnemyController'
  return fighter and fighter.m_curState == dead
end)
Player.wait(0.5)
Player.picture 'idle'
Player.milestone 'The idle battle has had its first kill.'
click 'IdleBattleWindow/bar/close'

Player.find 'story'
Player.wait(2)
assert(looks() == before, ('it was: %s; it is: %s'):format(before, looks()))
Player.picture 'city'
Player.milestone('Back in the city: ' .. before .. '.')
