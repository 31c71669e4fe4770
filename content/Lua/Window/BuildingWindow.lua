-- Before the drum tower.
local Building = require 'Window.Parts.Visit' ()

function Building:Show()
  local tower = MainBuildingMgr
  local words = tower.isRising and 'rising from level %d' or tower.CanRise() and 'at level %d' or 'at level %d, its highest'
  self:Say(('The drum tower is %s.'):format(words:format(tower.level)))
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
