-- The open windows, in the order in which they were opened, with their layers and depths.

UIManager = {}

local windows = {}
local mainWindow = 'MainWindow'

local function find(name)
  for i, window in ipairs(windows) do
    if window.name == name then return window, i end
  end
end

-- Whether the window may open now: 1 or 0.
function UIManager.CS_CheckCanOpenUIByPrio() return 1 end

function UIManager.CS_GetMaxDepth(layer)
  local depth = layer * 1000
  for _, window in ipairs(windows) do
    if window.layer == layer then depth = math.max(depth, window.depth) end
  end
  return depth + 10
end

function UIManager.CS_AddOpenedOldUI(name, layer, depth, isFullScreen, parameters)
  UIManager.CS_RemoveOpenedOldUI(layer, name)
  table.insert(windows,
               {name = name, layer = layer, depth = depth, isFullScreen = isFullScreen, parameters = parameters})
end
function UIManager.CS_RemoveOpenedOldUI(_, name)
  local _, place = find(name)
  if place then table.remove(windows, place) end
end
function UIManager.CS_CloseAllUI() windows = {} end
function UIManager.CS_CloseUIByPrefabName(name) UIManager.CS_RemoveOpenedOldUI(-1, name) end

function UIManager.CS_GetUILayerType(name)
  local window = find(name)
  return window and window.layer or -1
end
function UIManager.CS_GetUIIsOpen(name) return find(name) and 1 or 0 end
function UIManager.CS_GetTopWindowName() return #windows > 0 and windows[#windows].name or '' end
UIManager.CS_GetGuideTopWindowName = UIManager.CS_GetTopWindowName
function UIManager.CS_CheckTopWindowIsMain() return #windows == 0 or windows[#windows].name == mainWindow end
function UIManager.CS_CheckFullScreenUIOpen()
  for _, window in ipairs(windows) do
    if window.isFullScreen then return true end
  end
  return false
end
function UIManager.CS_CheckSceneCameraForUI() end
function UIManager.CS_OnBackPressed()
  if #windows > 1 then table.remove(windows) end
end

return UIManager
