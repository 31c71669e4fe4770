-- The open windows, in the order in which they were opened, with their layers and depths. A window counts as open from
-- the moment at which it is asked for.
UIManager = UIManager or {}

local Event, Layer = classes.EEventType, classes.BrelmUILayerType
local windows = {}

-- The controllers that the system opens, and the window that each shows.
local controllers = {LoginUICtrl = 'LoginWindow', NetLoadingUICtrl = 'NetLoadingWindow', NetPopupsCtrl = 'NetPopupsWindow'}
-- The system opens these for a trigger of a plot, a story task and the single arena. This game has none of the three.
local absent = {PlotUIWindow = true, NPCShowUIWindow = true, AsyncpvpLoadingView = true}

-- The text with which Esc asks.
local quitQuestion = 11113804

local function find(name)
  for i, window in ipairs(windows) do
    if window.name == name then return window, i end
  end
end

local function forget(name)
  local _, place = find(name)
  if place then table.remove(windows, place) end
end

-- Hints lie over everything, and are never what the player deals with.
local function top()
  local highest
  for _, window in ipairs(windows) do
    if window.name ~= 'HintUIWindow' and (not highest or window.depth > highest.depth) then highest = window end
  end
  return highest
end

-- As the player would, with its button. Tells whether it has one.
local function closeByHand(window)
  local script = UIManager.ScriptOf(window.name)
  local close = script and script.clicks and script.clicks.close
  if close then close(script) end
  return close ~= nil
end

function UIManager.Init()
  LuaEvent.Add(Event.RemoveLoadingWindow, forget)
  require 'UIFramework.Screens'
  require 'UIFramework.Steering'
end

-- ---- For scripts

-- A window that is there already is shown the new parameters.
function UIManager.Open(name, parameters, state)
  local script = UIManager.ScriptOf(name)
  if script and script.csobj.m_visible and script.Refresh then return script:Refresh(parameters) end
  WrapSys.BrelmWindowMgr_SetWindowStatus(name, 1, state or 0, parameters)
end

function UIManager.Close(name) WrapSys.BrelmWindowMgr_SetWindowStatus(name, 0, 0) end

-- The table of a window that has loaded.
function UIManager.ScriptOf(name) return classes.BrelmWindowMgr.Instance:GetWindowLua(name) end

-- `onYes` is called if the player agrees.
function UIManager.Ask(title, tips, onYes)
  UIManager.Open('Popupswindow', {title = title, tips = tips, rightCB = onYes, leftCB = function() end})
end

-- ---- Controllers

function UIManager:OpenUI(name, parameters) UIManager.Open(controllers[name] or name, parameters) end

function UIManager:CloseUI(name, playsTweens)
  local script = playsTweens and UIManager.ScriptOf(controllers[name] or name)
  if script then return script.csobj:DisableSelf(false) end
  UIManager.Close(controllers[name] or name)
end

function UIManager:IsUIOpen(name) return find(controllers[name] or name) ~= nil end

-- ---- What the system asks and tells

function UIManager.CS_CheckCanOpenUIByPrio(name, _, parameters)
  if absent[name] then return 0 end
  -- Esc asks whether to quit. Before that it takes back a question that is there already, and closes a window.
  local tips = name == 'Popupswindow' and parameters and parameters.tips
  if tips ~= classes.TextData.GetText(quitQuestion) then return 1 end
  local question, highest = UIManager.ScriptOf(name), top()
  if question and question.csobj.m_visible then
    question:TakeBack()
    return 0
  end
  return highest and highest.layer == Layer.NormalLayer and closeByHand(highest) and 0 or 1
end

-- A template's panels have depths below 100.
function UIManager.CS_GetMaxDepth(layer)
  local depth = layer * 10000
  for _, window in ipairs(windows) do
    if window.layer == layer then depth = math.max(depth, window.depth) end
  end
  return depth + 100
end

-- One that is on the screen already keeps its place.
function UIManager.CS_AddOpenedOldUI(name, layer, depth, isFullScreen)
  if find(name) and classes.BrelmWindowMgr.Instance:GetWindow(name) then return end
  forget(name)
  table.insert(windows, {name = name, layer = layer, depth = depth, isFullScreen = isFullScreen})
end

function UIManager.CS_RemoveOpenedOldUI(_, name) forget(name) end

-- The system closes the windows itself, and tells of each.
function UIManager.CS_CloseAllUI() end
UIManager.CS_CloseUIByPrefabName = UIManager.Close

function UIManager.CS_GetUILayerType(name) return find(name) and find(name).layer or -1 end
function UIManager.CS_GetUIIsOpen(name) return find(name) and 1 or 0 end
function UIManager.CS_GetTopWindowName() return top() and top().name or '' end
UIManager.CS_GetGuideTopWindowName = UIManager.CS_GetTopWindowName
function UIManager.CS_CheckTopWindowIsMain() return not top() or top().layer == Layer.MainLayer end

function UIManager.CS_GetUITransform(name)
  local window = classes.BrelmWindowMgr.Instance:GetWindow(name)
  return window and window.transform
end

function UIManager.CS_CheckFullScreenUIOpen()
  for _, window in ipairs(windows) do
    if window.isFullScreen then return true end
  end
  return false
end

-- The scenes are small enough to be drawn behind every window.
function UIManager.CS_CheckSceneCameraForUI() end

function UIManager.CS_OnBackPressed()
  if top() then closeByHand(top()) end
end

return UIManager
