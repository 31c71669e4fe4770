-- The cards that go into battle. Through the city the first walks alone.

PlayTeamMgr.cards = {101, 102, 103}

function PlayTeamMgr:GetCurTeam()
  return {count = MapManager.GetIsInMainCity() and 1 or #self.cards, data = self.cards}
end
