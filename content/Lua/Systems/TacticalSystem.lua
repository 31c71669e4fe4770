-- The kind of the player's team. Both kinds take their cards from the scripts and not from the server.

local Team = classes.CardTeamType

function TacticalSystem.GetCurTeamType()
  return MapManager.GetIsInMainCity() and Team.MainCityTeam or Team.ExperienceFightTeam
end
