-- A window with the player's things.

local BagWindow = {}

function BagWindow:OnCreate() self.items = {} end
function BagWindow:InitView(state, parameters) self.state, self.parameters = state, parameters end
function BagWindow:HandleWidgetClick(widget)
  if widget.name == 'close' then UIManager.CS_CloseUIByPrefabName('BagWindow') end
end
function BagWindow:Update(deltaTime) self.time = (self.time or 0) + deltaTime end
function BagWindow:OnDisableView() self.time = nil end
function BagWindow:Release() self.items = nil end

return BagWindow
