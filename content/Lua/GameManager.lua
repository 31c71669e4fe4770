-- The scripts' side of the game: the functions that the system calls in every frame, and the bridges through which it
-- reaches windows and views made of scripts.

WrapSys = classes.WrapSys

GameManager = {}

local modules = {'LuaEvent', 'LuaNetWork', 'LuaTableSys', 'MapManager', 'Systems', 'Account'}
local isReady = false

function GameManager.Init()
  classes.CLuaSys.Instance:RegisterPBFlie('Records')
  for _, module in ipairs(modules) do require(module) end
  isReady = true
end

function GameManager.CheckAllNeedAlready() return isReady end

-- ---- Windows and views that want to be updated, in the order in which they came

local function newEntities()
  local order, isEnabled = {}, {}
  local entities = {}
  -- One that is disabled keeps its place.
  function entities.set(enabled)
    return function(entity)
      if isEnabled[entity] == nil then order[#order + 1] = entity end
      isEnabled[entity] = enabled
    end
  end
  function entities.remove(entity)
    for i, known in ipairs(order) do
      if known == entity then order[i] = false end
    end
    isEnabled[entity] = nil
  end
  -- They may come and go meanwhile. Each has its turn, whatever the others raise; the system gets all errors as one.
  function entities.call(name, ...)
    local i, problems = 1, {}
    while i <= #order do
      local entity = order[i]
      if entity and isEnabled[entity] and entity[name] then
        local isDone, raised = pcall(entity[name], entity, ...)
        if not isDone then table.insert(problems, tostring(raised)) end
      end
      if order[i] then i = i + 1 else table.remove(order, i) end
    end
    if #problems > 0 then error(table.concat(problems, '\n'), 0) end
  end
  return entities
end

local frame, second = newEntities(), newEntities()
local sinceSecond = 0

-- One that is added waits until it is shown.
GameManager.AddLuaEntityUpdateFunc = frame.set(false)
GameManager.EnableLuaEntityUpdateFunc = frame.set(true)
GameManager.DisableLuaEntityUpdateFunc = frame.set(false)
GameManager.RemoveLuaEntityUpdateFunc = frame.remove
GameManager.AddLuaEntityUpdatePerSecondFunc = second.set(false)
GameManager.EnableLuaEntityUpdatePerSecondFunc = second.set(true)
GameManager.DisableLuaEntityUpdatePerSecondFunc = second.set(false)
GameManager.RemoveLuaEntityUpdatePerSecondFunc = second.remove

function GameManager.Update(deltaTime)
  sinceSecond = sinceSecond + deltaTime
  if sinceSecond >= 1 then
    sinceSecond = 0
    second.call('UpdatePerSecond')
  end
  frame.call('Update', deltaTime)
end
function GameManager.LateUpdate() frame.call('LateUpdate') end
function GameManager.FixedUpdate(step) frame.call('FixedUpdate', step) end

function GameManager.Release() isReady = false end

-- ---- Windows

-- Where the module of a window lies below "Window".
local scriptOf = {PVPLoadingView = 'HandleLoadingWindow', HotUpdatePopupswindow = 'Popupswindow',
                  NetPopupsWindow = 'Popupswindow'}
function GameManager.GetUIWindowPath(name) return scriptOf[name] or name end

function GameManager.DestoryWindow() end
function GameManager.ReloadWindow(name) package.loaded['Window.' .. GameManager.GetUIWindowPath(name)] = nil end
function GameManager.ReloadSys(name) package.loaded[name] = nil end

local function call(entity, name, ...)
  if entity[name] then return entity[name](entity, ...) end
end
function GameManager.CSCallLuaBridge(entity, name) call(entity, name) end
function GameManager.CSCallLuaBridgeInitView(entity, state, parameters) call(entity, 'InitView', state, parameters) end
function GameManager.CSCallLuaBridgeHandleWidgetClick(entity, widget, event)
  call(entity, 'HandleWidgetClick', widget, event)
end
function GameManager.CSCallLuaBridgeHandleWidgetPressed(entity, widget, event)
  call(entity, 'HandleWidgetPressed', widget, event)
end
function GameManager.CSCallLuaBridgeHandleWidgetReleased(entity, widget, event)
  call(entity, 'HandleWidgetReleased', widget, event)
end

-- The system asks for a callback of its own kind and gets the script's function, which becomes one on the way.
local function itself(callback) return callback end
GameManager.CSCallLuaBridgeAction = itself
GameManager.CSCallLuaBridgeInitItemCall = itself
GameManager.CSCallLuaBridgeOnClickItemCall = itself
GameManager.CSCallLuaBridgeOnSelectItemCall = itself
GameManager.CSCallLuaBridgeBrelmBtnTabClick = itself
GameManager.CSCallLuaBridgeBrelmBtnCheckClick = itself
GameManager.CsCallLuaBridgeWWWTexture = itself

function GameManager.RemoveLuaEntityTimer(entity) entity.timers = nil end

function GameManager.LuaDecodePackage(bytes) return LuaNetWork.Decode(bytes) end

return GameManager
