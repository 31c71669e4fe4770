-- A round through the side modes.
local Player = require 'lib.Player'
local WrapSys = classes.WrapSys
local function hero() return classes.GameActorMgr.Instance:GetHero() end
local function view(n) Player.waitUntil('view '..n, function() return WrapSys.Scenario_GetCurState() == n end, 10) end
Player.reachLogin()
Player.game 'Account.PlayAlone(); MapManager.EnterMainCityMap()'
Player.waitUntil('the hero is in the city', function() return Player.isInState('MainCityState') and hero() end)
Player.wait(2)
Player.picture 'city0'
Player.game 'ScenarioSys.Enter()'
Player.wait(1)
Player.picture 'lords'
WrapSys.Scenario_EnterViewMap()
view(7)
Player.wait(0.5)
WrapSys.Scenario_ClickCell(1,3)
Player.game 'ScenarioSys.WinChosenCell()'
Player.wait(3.5)
WrapSys.Scenario_ClickCell(2,3)
Player.wait(0.1)
Player.picture 'detail'
WrapSys.Scenario_ReturnWindow()
view(9)
Player.wait(0.5)
Player.picture 'country'
WrapSys.Scenario_ReturnWindow()
view(0)
Player.game 'ScenarioSys.Leave(); SLGSys.Enter()'
Player.wait(1)
Player.drag(700,300,600,330,10)
Player.tap(800,400)
Player.wait(0.3)
Player.picture 'strategy'
Player.game 'SLGSys.Leave(); MainBuildingMgr.Watch(true); MainBuildingMgr.Work()'
Player.wait(1)
Player.picture 'works'
Player.game 'MainBuildingMgr.Work()'
Player.wait(2)
Player.picture 'tower'
Player.game 'MainBuildingMgr.Watch(false)'
Player.wait(2)
Player.picture 'city1'
