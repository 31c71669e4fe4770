-- In the yard, at the keyboard: the chain of three blows, both skills, a dodge and the next card.

local Player = require 'lib.Player'

local function hero() return classes.GameActorMgr.Instance:GetHero() end

-- Presses the keys one after the other; the game must then have heard of casts from these slots of the card.
local function cast(what, keys, slots)
  Player.game 'Slots = {}'
  for key in keys:gmatch('.') do
    Player.hit(key)
    Player.wait(0.4)
  end
  Player.wait(1.5)
  local heard = Player.game 'return table.concat(Slots, " ")'
  assert(heard == slots, what .. ': the slots ' .. heard .. ' in place of ' .. slots)
  Player.milestone(what .. '.')
end

Player.reachLogin()
Player.game 'Account.PlayAlone(); MapManager.EnterMap(9)'
Player.waitUntil('the hero is in the yard', hero)
Player.wait(3)
Player.game 'LuaEvent.Add(classes.EEventType.ActorCastSkill, function(_, slot) table.insert(Slots, slot) end)'

cast('The chain', 'JJJ', '1 2 3')
cast('The first skill', 'I', '11')
cast('The second skill', 'Y', '19')
cast('A dodge', 'N', '18')
cast('The next card', '1', '7 8')
