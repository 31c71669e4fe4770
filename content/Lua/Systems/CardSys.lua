-- The player's hero cards.

local cards = {}
for _, id in ipairs {101, 102, 103} do
  -- Without attributes of its own a card takes those of its level. It wears the weapon of its number.
  cards[id] = {m_id = id, m_level = 1, m_adv = 0, m_star = 1, m_suit = 0, m_weapon = id, m_params = '',
               m_Attributes = {}, m_weapon_info = {weapon_id = id}}
end

function CardSys:GetCardByID(id) return cards[id] end
function CardSys.GetCardIdByMonsterId(id) return cards[id] and id or 0 end
function CardSys.GetCurHeroLevelByID(id) return cards[id] and cards[id].m_level or 0 end
