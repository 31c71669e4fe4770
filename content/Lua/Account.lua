-- The player, for as long as no server has said who that is.

Account = {}

function Account.PlayAlone(rid)
  local account = classes.CAccMgr.Instance
  account.RID, account.Name, account.Level = rid or 1001, 'Wanderer', 1
  local card = CardSys:GetCardByID(PlayTeamMgr.cards[1])
  account:UpdateMainCard(card.m_id, card.m_level, card.m_star, card.m_weapon, false)
end

return Account
