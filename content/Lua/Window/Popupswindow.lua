-- A question or a notice: `title` and `tips`, and for each of the buttons left, right and center a callback, `leftCB`,
-- and a caption, `leftLabel`. Without a left one there is only one button.
local Window, Steering = require 'UIFramework.Window', require 'UIFramework.Steering'
local Popup = Window.new()

-- While a question is open the hero stands, and so does the game, unless others play it too.
local Event, send = classes.EEventType, classes.EventSys.AddEventNow
local isPaused = false
LuaEvent.Add(Event.GamePause, function(isOn) isPaused = isOn end)

local function hold(window)
  Steering.Hold(window)
  if not WrapSys.GetIsLockStepServer() then send(Event.GamePause, true, false) end
  return function()
    if not WrapSys.GetIsLockStepServer() then send(Event.GamePause, false) end
    -- The end of a pause gives the steering back, so this comes after it.
    Steering.Release(window)
  end
end

function Popup:InitView(_, question)
  local isPlaying = MapManager and MapManager.GetCurrentMapId() > 0
  if question.leftCB and isPlaying and not isPaused and not self.goOn then self.goOn = hold(self) end
  self:Refresh(question)
end

function Popup:OnDisableView()
  Window.OnDisableView(self)
  if self.goOn then self.goOn() end
  self.goOn = nil
end

function Popup:Refresh(question)
  self.question = question
  local isChoice = question.leftCB ~= nil
  self:SetText('title', question.title or '')
  self:SetText('tips', question.tips or '')
  for button, caption in pairs {left = 'Cancel', right = 'OK', center = 'OK'} do
    self:SetShown(button, isChoice == (button ~= 'center'))
    self:SetText(button .. '/text', question[button .. 'Label'] or caption)
  end
end

-- It goes first, since the answer may lead to the next question; and at once, since timers may stand still.
function Popup:Answer(callback)
  self.csobj:DisableSelf(true)
  if callback then callback() end
end

function Popup:TakeBack()
  if self.question.leftCB then self.clicks.left(self) end
end

function Popup.clicks:left() self:Answer(self.question.leftCB) end
function Popup.clicks:right() self:Answer(self.question.rightCB) end
function Popup.clicks:center() self:Answer(self.question.centerCB or self.question.rightCB) end
-- A question wants its answer.
function Popup.clicks:close() end

return Popup
