-- Which window the player finds where: at the login, on a map, after a battle.
local Maps = require 'Maps'
local Event = classes.EEventType

local function endLoading()
  UIManager.Close 'HandleLoadingWindow'
  UIManager.Close 'PVPLoadingView'
end

-- This game has no film before its login.
LuaEvent.Add(Event.InLogin, function()
  WrapSys.BrelmWindowMgr_SetWindowStatus('LoginWindow', 1, 0, nil, nil, true)
  endLoading()
end)

LuaEvent.Add(Event.CloseSceneLoading, function()
  local map = Maps.byId[MapManager.GetCurrentMapId()]
  UIManager:CloseUI 'LoginUICtrl'
  if map then
    local window = map.window or map.type == Maps.types.CITY and 'MainCityUIWindow' or 'PlayUIWindow'
    WrapSys.BrelmWindowMgr_SetWindowStatus(window, 1, 0, nil, nil, true)
  end
  endLoading()
end)

local won, lost = 0, 1
LuaEvent.Add(Event.Dungeon_End, function(result)
  if result ~= won and result ~= lost or UIManager:IsUIOpen 'ResultWindow' then return end
  local battle = UIManager.ScriptOf 'PlayUIWindow'
  local isLate = battle and battle.isLate
  UIManager.Close 'PlayUIWindow'
  UIManager.Open('ResultWindow', {isWon = result == won, isLate = isLate})
end)
