-- What the windows of the side modes share: each takes the place of the city's for as long as the player is away, and
-- has a line for what there is to say. Its script says how the mode is entered and left:
--
--   local Shop = require 'Window.Parts.Visit' ()
--   function Shop:Enter() ... end
--   function Shop:Leave() ... end
local Window, Steering = require 'UIFramework.Window', require 'UIFramework.Steering'

-- What stands over people's heads: their names and what they say.
local function setInCity(isThere)
  classes.EventSys.AddEventNow(classes.EEventType.UI_Msg_HideAllHP, isThere)
  classes.EventSys.AddEventNow(classes.EEventType.UI_Msg_HideOrShowPlayUI, not isThere)
end

return function()
  local Visit = Window.new()

  function Visit:Say(words) self:SetText('words', words) end

  function Visit:InitView()
    -- While the window loads, the player may set out for another map.
    if not MapManager.IsThere() then return self:Close() end
    self.isAway = true
    UIManager.Close 'MainCityUIWindow'
    Steering.Hold(self)
    setInCity(false)
    self:Enter()
  end

  -- Also when the city itself is left.
  function Visit:OnDisableView()
    Window.OnDisableView(self)
    if not self.isAway then return end
    self:Leave()
    setInCity(true)
    Steering.Release(self)
  end

  function Visit.clicks:close()
    self:Close()
    UIManager.Open 'MainCityUIWindow'
  end

  return Visit
end
