-- Before the drum tower.
local Building = require 'Window.Parts.Visit' ()

function Building:Show()
  local tower = MainBuildingMgr
  self:Say(('The drum tower is %s level %d.'):format(tower.isRising and 'rising from' or 'at', tower.level))
  self:SetText('work/text', tower.isRising and 'Finish the work' or 'Raise it')
  self:SetShown('work', tower.CanRise())
end

function Building:Enter()
  MainBuildingMgr.Watch(true)
  self:Show()
end

function Building:Leave() MainBuildingMgr.Watch(false) end

function Building.clicks:work()
  MainBuildingMgr.Work()
  self:Show()
end

return Building
