-- Over the sand table of the story.
local Table = require 'Window.Parts.Visit' ()
local View = ScenarioSys.View

local words = {
  [View.heroes] = 'Choose the lord of the West, the North or the South.',
  [View.table] = 'He will show you his country.',
  [View.detail] = 'Drag the map, and choose a cell. The bright ones can be won.',
  [View.map] = 'Choose a cell to come closer.',
  [View.country] = 'Choose a cell to come closer.',
}

function Table:Show(view)
  self:Say(words[view] or '')
  self:SetShown('toMap', view == View.table)
  self:SetShown('win', false)
end

function Table:Enter()
  self:Listen(classes.EEventType.Scenario_EnterState, function(view) self:Show(view) end)
  function ScenarioSys.listener(news)
    self:Say(news)
    self:SetShown('win', ScenarioSys.chosen)
  end
  ScenarioSys.Enter()
end

function Table:Leave()
  ScenarioSys.listener = nil
  ScenarioSys.Leave()
end

function Table.clicks:toMap() WrapSys.Scenario_EnterViewMap() end
function Table.clicks:win() ScenarioSys.WinChosenCell() end

function Table.clicks:back()
  if not WrapSys.Scenario_ReturnWindow() then self.clicks.close(self) end
end

return Table
