-- Over the city: the player, the stick, and where to go from here.
local City = require('UIFramework.Window').new()

local Event = classes.EEventType
local fort, yard = 2, 9
local rowHeight = 62

-- The buttons at the right side, from the top. The object of each is named by `name`.
local entries = {
  {name = 'heroes', caption = 'Heroes', open = function() UIManager.Open 'HeroesWindow' end},
  {name = 'yard', caption = 'Practice yard', open = function() MapManager.EnterMap(yard) end},
  {name = 'story', caption = 'Sand table', open = function() UIManager.Open 'SandTableWindow' end},
  {name = 'realm', caption = 'Strategy map', open = function() UIManager.Open 'StrategyWindow' end},
  {name = 'tower', caption = 'Drum tower', open = function() UIManager.Open 'BuildingWindow' end},
  {name = 'idle', caption = 'Idle battle', open = function() UIManager.Open 'IdleBattleWindow' end},
}

-- It outlasts the window, which the side modes close. A rider is off his horse by the time this is told.
local isAtTerrace, hasRidden, onFoot = false, false, 'Nobody rides on the terrace.'
LuaEvent.Add(Event.UI_Msg_EnterStopRide, function()
  isAtTerrace = true
  if hasRidden then HintSys.AddHints(onFoot) end
end)
for _, event in ipairs {Event.UI_Msg_ExitStopRide, Event.LeaveMainMap} do
  LuaEvent.Add(event, function() isAtTerrace = false end)
end

function City:InitView()
  require 'Window.Parts.Stick' (self)
  local account = classes.CAccMgr.Instance
  self:SetText('player/name', account.Name or '')
  self:SetText('player/level', 'Level ' .. account.Level)
  for i, entry in ipairs(entries) do
    self:SetText(self:AddRow('entries/entry', entry.name, (i - 1) * rowHeight, entry.open):find 'text', entry.caption)
  end
  -- The key, which is heard below other windows too.
  self:Listen(Event.Handle_Msg_RideBtn, function()
    if UIManager.CS_CheckTopWindowIsMain() then self.clicks.ride(self) end
  end)
end

function City:Update() hasRidden = WrapSys.m_heroOnMount end

function City.clicks:close() end
function City.clicks:fight() MapManager.EnterMap(fort) end

function City.clicks:ride()
  if WrapSys.m_heroOnMount then return WrapSys.RideOffMount() end
  if isAtTerrace then return HintSys.AddHints(onFoot) end
  WrapSys.RideOnMount()
end

function City.clicks:logOut()
  UIManager.Ask('Log out', 'Do you want to go back to the login?', function() RestartMgr:Restart(true) end)
end

return City
