-- The stages of the story are the maps of their numbers.

function ScenarioSys:GetCurrentPlayMapID() return MapManager.GetCurrentMapId() end
function ScenarioSys:GetScenarioEventMonsterLevelById() return 1 end
function ScenarioSys:ExitScenario() MapManager.EnterMainCityMap() end
