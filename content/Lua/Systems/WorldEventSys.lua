-- The season of the story. Each has its own table of scenarios.

function WorldEventSys:GetSeasonID() return 1 end
