-- Over the strategy map.
local Map = require 'Window.Parts.Visit' ()

function Map:Enter()
  self:Say 'Drag the map, and choose a cell. The blue ones are yours.'
  function SLGSys.listener(news) self:Say(news) end
  SLGSys.Enter()
end

function Map:Leave()
  SLGSys.listener = nil
  SLGSys.Leave()
end

function Map.clicks:home() SLGSys.GoHome() end

return Map
