-- The sign that the server is waited for.
local Waiting = require('UIFramework.Window').new()

function Waiting.clicks:close() end

function Waiting:InitView(_, sign)
  self:Get('sheet', 'UiSprite').alpha = 0
  self:Refresh(sign)
end

function Waiting:Refresh(sign)
  local text = sign and sign.labelText
  self:SetText('text', text and text ~= '' and text or 'Waiting for the server')
end

return Waiting
