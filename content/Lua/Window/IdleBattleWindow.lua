-- The player's cards fight on by themselves.
local Idle = require 'Window.Parts.Visit' ()

function Idle:Show()
  local cards = self.cards
  WrapSys.IdleBattleSceneManager_SetCardsAndRT(cards[1] or 0, cards[2] or 0, cards[3] or 0, self:Node 'field')
end

function Idle:Enter()
  self.cards = {table.unpack(PlayTeamMgr.cards)}
  self:Say 'Your heroes hold the field.'
  WrapSys.IdleBattleSceneManager_OpenScene()
  self:Show()
end

function Idle:Leave() WrapSys.IdleBattleSceneManager_Close() end

function Idle.clicks:rotate()
  table.insert(self.cards, table.remove(self.cards, 1))
  self:Show()
end

return Idle
