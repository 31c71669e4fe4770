-- A short message; the next one takes its place.
local Hint = require('UIFramework.Window').new()

local seconds = 2.5

function Hint:InitView(_, text) self:Refresh(text) end

function Hint:Refresh(text)
  self:SetText('text', text)
  self.left = seconds
end

function Hint:Update(deltaTime)
  self.left = self.left - deltaTime
  if self.left <= 0 then self:Close() end
end

return Hint
