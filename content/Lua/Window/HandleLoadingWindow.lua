-- Hides the change of scenes. UIFramework.Screens closes it.
local Loading = require('UIFramework.Window').new()

local tips = {
  'A guard at the right moment turns a blow aside.',
  'A wounded hero can rest while another card fights.',
  'Three strikes in a row make a chain.',
}
local shown = 0
-- The scene takes so much of the bar; the rest is for what comes onto it.
local sceneShare = 0.7

function Loading.clicks:close() end

function Loading:InitView()
  shown = shown % #tips + 1
  self:SetText('tip', tips[shown])
  self.progress = 0
  self:Update(0)
end

function Loading:Update(deltaTime)
  local progress = WrapSys.GetProgressFromScene()
  self.hasBegun = self.hasBegun or progress > 0
  if self.hasBegun and (progress == 0 or progress >= sceneShare) then
    progress = sceneShare + (1 - sceneShare) * WrapSys.GetProgressFromGameState()
  end
  -- It never stands still, and never goes back.
  self.progress = math.min(1, math.max(progress, self.progress + (1 - self.progress) * deltaTime * 0.3))
  self:SetBar('progress', self.progress)
  self:SetText('percent', math.floor(self.progress * 100) .. '%')
end

return Loading
