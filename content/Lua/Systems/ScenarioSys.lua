-- The stages of the story are the maps of their numbers.

function ScenarioSys:GetCurrentPlayMapID() return MapManager.GetCurrentMapId() end
function ScenarioSys:GetScenarioEventMonsterLevelById() return 1 end
function ScenarioSys:ExitScenario() MapManager.EnterMainCityMap() end

-- ---- The sand table. Each country is a field of hexagons in three stages, from west to east. A cell can be won when
-- it touches one that has been; the first stage of the North opens the West.

local Event, send = classes.EEventType, classes.EventSys.AddEventNow
local View = {heroes = 0, table = 2, map = 5, detail = 7, country = 9}
local locked, open, passed = 1, 2, 4
local columns, rows, columnsOfStage = 12, 7, 4
local home = {x = 1, y = 3}
ScenarioSys.View = View

local won = {{}, {}}
-- The cell that was won last, until its flag is raised: that also shows what it has opened.
local lastWin
local newest = {home, home}

local function idOf(x, y) return 1 + x * rows + y end
local function stageOf(x) return x // columnsOfStage + 1 end

local function eachCell(visit)
  for x = 0, columns - 1 do
    for y = 0, rows - 1 do visit(x, y) end
  end
end

local function stateOf(country, x, y)
  if won[country][idOf(x, y)] then return passed end
  local upper = y + x % 2
  for _, near in ipairs {{x, y + 1}, {x, y - 1}, {x - 1, upper}, {x - 1, upper - 1}, {x + 1, upper}, {x + 1, upper - 1}} do
    if near[2] >= 0 and near[2] < rows and won[country][idOf(near[1], near[2])] then return open end
  end
  return x == home.x and y == home.y and open or locked
end

local function isStageOpen(country, stage)
  local isOpen = false
  eachCell(function(x, y) isOpen = isOpen or stageOf(x) == stage and stateOf(country, x, y) ~= locked end)
  return isOpen
end

-- What the client asks.

function ScenarioSys.Scenario_CheckCountryUnlock(country) return country == 1 or country == 2 and isStageOpen(1, 2) end
function ScenarioSys.Scenario_GetEnterMapType() return lastWin and View.detail or View.heroes end
function ScenarioSys.Scenario_GetNewOpen(country) return newest[country] end
function ScenarioSys.Scenario_GetLastPlayInfo() return lastWin end
function ScenarioSys.Scenario_CheckClickCell() return true end

function ScenarioSys.GetScenarioListByCountry(country)
  local list, stages = {}, {}
  for stage = 1, stageOf(columns - 1) do stages[stage] = isStageOpen(country, stage) end
  eachCell(function(x, y)
    list[#list + 1] = {scenarioID = idOf(x, y), x = x, y = y, state = stateOf(country, x, y), stageID = stageOf(x),
                       stageOpen = stages[stageOf(x)]}
  end)
  return {count = #list, list = list}
end

-- What it tells. A window may listen.

local function tell(words)
  if ScenarioSys.listener then ScenarioSys.listener(words) end
end

function ScenarioSys.Scenario_ShowUnlockCountryTip()
  HintSys.AddHints 'Win your way to the second stage of the North first.'
  return true
end

function ScenarioSys.ClickHexagonCell(country, x, y)
  local state = stateOf(country, x, y)
  ScenarioSys.chosen = state == open and {x = x, y = y} or nil
  local words = {[locked] = 'out of reach', [open] = 'within reach', [passed] = 'yours'}
  tell(('This cell of stage %d is %s.'):format(stageOf(x), words[state]))
end

LuaEvent.Add(Event.Scenario_EnterState, function(view, country)
  -- Flags stand through both of the near views, and go with any other.
  local hadFlags = ScenarioSys.hasFlags
  ScenarioSys.hasFlags = view == View.map or view == View.detail
  if hadFlags or not ScenarioSys.hasFlags then return end
  eachCell(function(x, y)
    local isNew = lastWin ~= nil and lastWin.scenarioID == idOf(x, y)
    if won[country][idOf(x, y)] then WrapSys.Scenario_ShowFlag(x, y, true, country, isNew, false) end
  end)
  lastWin = nil
end)

-- What the player does.

function ScenarioSys.Enter(country)
  ScenarioSys.hasFlags, ScenarioSys.chosen = false, nil
  send(Event.Scenario_EnterOrExit, true, country or 1)
end

function ScenarioSys.Leave() send(Event.Scenario_EnterOrExit, false) end

-- This game spares him the battle: he is back at the table at once, as its victor.
function ScenarioSys.WinChosenCell()
  local cell, country = ScenarioSys.chosen, WrapSys.Scenario_GetCurCountryID()
  if not cell then return end
  ScenarioSys.Leave()
  local wasLocked, opened = {}, {}
  eachCell(function(x, y) wasLocked[idOf(x, y)] = stateOf(country, x, y) == locked end)
  won[country][idOf(cell.x, cell.y)], newest[country] = true, cell
  eachCell(function(x, y)
    if wasLocked[idOf(x, y)] and stateOf(country, x, y) == open then opened[#opened + 1] = idOf(x, y) end
  end)
  lastWin = {scenarioID = idOf(cell.x, cell.y), unlockScenarioIDs = opened, unlockCount = #opened}
  ScenarioSys.Enter(country)
end
