-- Battles by chance. A number draws the battle, its content (see Rows) and what its clients do not have in common, the
-- same on every client.
local Player, Rows = require 'lib.Player', require 'lib.Rows'
local Chance = {}
local between, happens, oneOf = Rows.between, Rows.happens, Rows.oneOf

local duel, team, hunt, room = 3, 4, 5, 6

local function player()
  local cards = {101, 102, 103}
  for i = #cards, 2, -1 do
    local other = between(1, i)
    cards[i], cards[other] = cards[other], cards[i]
  end
  for _ = 1, between(0, 2) do table.remove(cards) end
  local buffs = {}
  for i = 1, between(0, 3) do buffs[i] = Rows.anyBuff() end
  return {cards = cards, buffs = buffs, health = oneOf {200, 1000, 3000, 20000}, attack = oneOf {10, 30, 100}}
end

-- How unlike the two are.
local function device()
  return {rate = oneOf {10, 20, 30, 45, 60, 144}, quality = between(0, 2), framesPerLoad = oneOf {1, 3, 7, 30}}
end

-- Installs the content of the battle; the client must start anew before it counts.
function Chance.draw(seed)
  Rows.seed(seed)
  for name, rows in pairs(Rows.tables()) do host.changeRows(name, rows) end
  host.installChanges()
  return {map = oneOf {duel, team, hunt, room}, players = {player(), player()}, devices = {device(), device()},
          waitsForAll = happens(70), lostLinks = happens(30) and between(1, 2) or 0}
end

function Chance.describe(battle)
  local names = {[duel] = 'a duel', [team] = 'a team battle', [hunt] = 'a hunt', [room] = 'a boss room'}
  return ('%s%s%s'):format(names[battle.map], battle.waitsForAll and '' or ', the second comes late',
                           battle.lostLinks > 0 and ', loses its link ' .. battle.lostLinks .. ' times' or '')
end

return Chance
