-- Which map the player is on, the way from one to the next, and the life of a map's scene components.

local Maps = require 'Maps'
local types, Event, MapTools = Maps.types, classes.EEventType, classes.MapTools

MapManager = {}

local nowhere = {type = types.UNKNOW}
-- A map is the current one from the moment at which it is asked for.
local current, currentId, isSafe = nowhere, -1, false
-- From when its scene is there until it is given up for the next.
local isThere = false
-- In the order in which they enter, and by the classes that the client asks for.
local components, byClass = {}, {}

-- ---- What the client asks

function MapManager.GetAllMapTypeEnums() return types end
function MapManager.GetAllMapTypeList() return Maps.kinds end

function MapManager.GetCurrentMapId() return currentId end
MapManager.GetCurrentLevelId = MapManager.GetCurrentMapId
MapManager.GetCurGamePlayID = MapManager.GetCurrentMapId
function MapManager.GetCurrentMapType() return current.type end
MapManager.GetNextMapType = MapManager.GetCurrentMapType

local function is(type) return function() return current.type == type end end
MapManager.GetIsInMainCity = is(types.CITY)
MapManager.GetIsInCityMap = is(types.CITY)
MapManager.GetIsBattlePVP = is(types.PVP1V1)
MapManager.GetIsBattlePVP1V1 = is(types.PVP1V1)
MapManager.IsTeamPVEMijing = is(types.TEAMPVE_MJ)
MapManager.GetIsInGuildBoss = is(types.GUILDBOSS)
MapManager.IsCardCompete = is(types.CARDCOMPETE)

function MapManager.GetIsCityOrInSafty() return current.type == types.CITY or isSafe end
function MapManager.GetIsInSaftyArea() return isSafe end
function MapManager.SetIsInSaftyArea(isIn) isSafe = isIn end
function MapManager.IsThere() return isThere end

function MapManager.GetSceneComponent(class) return byClass[class] end

-- ---- The way in

local function isShared(map)
  for _, type in ipairs(Maps.kinds.LOCKSTEPSERVER) do
    if map.type == type then return true end
  end
end

function MapManager.EnterMap(id)
  local map = assert(Maps.byId[id], 'there is no map ' .. tostring(id))
  if current == nowhere then
    -- Pictures do not show shadows that are cast, so everybody has a flat one, at any quality.
    classes.EventSys.AddEventNow(Event.LockShadowLow)
    -- The first map after a login: the client now fetches what else it needs of the server.
    if AuthSys.isInZone then classes.EventSys.AddEventNow(Event.Login_MainCity) end
  end
  if WrapSys.GetIsLockStepServer() and not isShared(map) then WrapSys.ReqExitFrameAsyncArea() end
  WrapSys.PreSwitchScene()
  WrapSys.ResetWhenChangeMap()
  current, currentId, isSafe = map, id, map.type == types.CITY
  if map.type == types.CITY then
    MapTools.EventsWhenPrepareEnterMainCity(map.file)
  else
    MapTools.PrepareEnterSingleDungeonMap(false, map.file)
  end
  return true
end
MapManager.EnterMapByIdAndType = MapManager.EnterMap
function MapManager.EnterMainCityMap() MapManager.EnterMap(Maps.city) end
MapManager.GoToCurrMainCity = MapManager.EnterMainCityMap

local function each(step)
  for _, component in ipairs(components) do component[step](component) end
end

local function add(name, class)
  local data = classes.MapDatas.Instance
  local make = assert(data['Add' .. name], 'there is no scene component ' .. name)
  local component = make(data, true)
  components[#components + 1], byClass[classes[class or name]] = component, component
  if component.isUpdate then data:AddUpdateSceneComponent(component) end
end

-- One sees people through houses, and beside lamps and stalls, so a finger reaches them there too. None of these can be
-- tapped itself. The number is that of the layer "Building" in Package/layers.txt.
local building = 15
local function letFingersPassBuildings()
  local eye = classes.SceneObject.find 'MainCameraGB/Main Camera'
  local touches = eye and eye:component 'UiCamera'
  if touches then touches.receiverMask = touches.receiverMask & ~(1 << building) end
end

-- The scene is there. The flow comes after those to whom it hands points, and before those who look for points.
local function enterScene()
  MapTools.SetFightType(current.fightType or 0)
  MapTools.InitCamera()
  letFingersPassBuildings()
  add 'SceneClimbComponent'
  add 'SceneJumpComponent'
  add(current.flow, 'SceneBaseMonsterComponent')
  add 'ScenePropComponent'
  add 'SceneNavComponent'
  for _, name in ipairs(current.more or {}) do add(name) end
  if current.isShared and AuthSys.isInZone then add 'SceneSyncComponent' end
  if current.hasGuide then add('BattleGuideComponent', 'SceneBattleGuideComponent') end
  each 'PreEnter'
  WrapSys.HandleGotoMapAndResetGate()
  each 'Enter'
  if current.type == types.CITY then
    -- The plain flow makes nobody.
    local flow = byClass[classes.SceneBaseMonsterComponent]
    flow:InitGameData()
    flow:InitGameScene()
    flow:InSceneOver()
  end
  MapTools.InitSceneCamera()
  -- Nobody walks into a battle whose script has not begun. Its flow gives the steering back.
  classes.EventSys.AddEventNow(Event.EnableControllerInput, current.type == types.CITY)
  -- Quality, weather and shadows follow the map.
  classes.EventSys.AddEventNow(Event.EnterMap)
  classes.AudioSys.Instance:PlayMusic(current.music or 'scenebgm/fort')
  isThere = true
end
LuaEvent.Add(Event.EndCreateScene, enterScene)
LuaEvent.Add(Event.CloseSceneLoading, function() classes.EventSys.AddEventNow(Event.UI_Msg_LoadingComplete) end)

-- ---- The way out

function MapManager.BeforeUnLoadScene()
  isThere = false
  each 'BeforeUnLoadScene'
end

function MapManager.LeaveScene()
  each 'Leave'
  -- Whoever comes again to the same scene finds its gates closed. LeaveMap forgets which have moved.
  MapTools.ResetGate()
  MapTools.LeaveMap()
  each 'Release'
  classes.MapDatas.Instance:ClearBaseSceneComponents()
  components, byClass = {}, {}
  classes.EventSys.AddEventNow(Event.LeaveMainMap)
end
function MapManager.LeaveMainCity() MapTools.LeaveScene() end

return MapManager
