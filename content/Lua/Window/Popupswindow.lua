-- A question or a notice: `title` and `tips`, and for each of the buttons left, right and center a callback, `leftCB`,
-- and a caption, `leftLabel`. Without a left one there is only one button.
local Popup = require('UIFramework.Window').new()

function Popup:InitView(_, question) self:Refresh(question) end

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

function Popup.clicks:left() self:Answer(self.question.leftCB) end
function Popup.clicks:right() self:Answer(self.question.rightCB) end
function Popup.clicks:center() self:Answer(self.question.centerCB or self.question.rightCB) end
-- A question wants its answer.
function Popup.clicks:close() end

return Popup
