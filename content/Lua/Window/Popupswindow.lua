-- A question or a notice: `title` and `tips`, and for each of the buttons left, right and center a callback, `leftCB`,
-- and a caption, `leftLabel`. Without a left one there is only one button.
local Window = require 'UIFramework.Window'
local Popup = Window.new()

-- While a question is open the game stands still, unless others play it too. Afterwards the steering is as all others
-- want it, also those who have changed their mind meanwhile.
local Event, send = classes.EEventType, classes.EventSys.AddEventNow
local isPaused, isHolding, steering = false, false, {isOn = true}
LuaEvent.Add(Event.GamePause, function(isOn) isPaused = isOn end)
LuaEvent.Add(Event.EnableControllerInput, function(isOn, lock)
  if not isHolding then steering = {isOn = isOn, lock = lock} end
end)

local function hold()
  if WrapSys.GetIsLockStepServer() then
    isHolding = true
    send(Event.EnableControllerInput, false)
    isHolding = false
  else
    send(Event.GamePause, true, false)
  end
  return function()
    if not WrapSys.GetIsLockStepServer() then send(Event.GamePause, false) end
    send(Event.EnableControllerInput, steering.isOn, steering.lock)
  end
end

function Popup:InitView(_, question)
  local isPlaying = MapManager and MapManager.GetCurrentMapId() > 0
  if question.leftCB and isPlaying and not isPaused and not self.goOn then self.goOn = hold() end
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
