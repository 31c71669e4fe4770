-- The city's one building that grows: the drum tower.

local Event, send = classes.EEventType, classes.EventSys.AddEventNow
local drumTower, highestLevel = 1, 3

MainBuildingMgr.level, MainBuildingMgr.isRising, MainBuildingMgr.isAreaOpen = 1, false, true

function MainBuildingMgr.GetMainCityBuildingLevel() return MainBuildingMgr.level end
function MainBuildingMgr.CheckMainCityBuildingInUpOrCreate() return MainBuildingMgr.isRising end
function MainBuildingMgr.CheckAreaIsUnlock() return MainBuildingMgr.isAreaOpen end

-- The camera goes to the tower, or back to the hero.
function MainBuildingMgr.Watch(isWatching)
  send(isWatching and Event.UI_Msg_BuildingUpCameraStart or Event.UI_Msg_BuildingUpCameraEnd, drumTower)
end

function MainBuildingMgr.CanRise() return MainBuildingMgr.level < highestLevel end

-- The first call puts up the scaffold, the second ends the work.
function MainBuildingMgr.Work()
  if not MainBuildingMgr.CanRise() then return end
  MainBuildingMgr.isRising = not MainBuildingMgr.isRising
  WrapSys.ShowOrHideMainCityBuildingUpgradeFX(drumTower, MainBuildingMgr.isRising)
  if MainBuildingMgr.isRising then return end
  MainBuildingMgr.level = MainBuildingMgr.level + 1
  WrapSys.ChangeMainCityBuildingModel(drumTower, MainBuildingMgr.level, true)
end
