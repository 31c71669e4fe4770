-- Chance that is the same on every client.
local Dice = {}

local seed, state = 0, 0

-- Rows and the like begin anew, each by its number: a change to one kind then leaves the others as they were.
function Dice.beginWith(number)
  state = seed * 1000003 + number
  for _ = 1, 8 do Dice.draw(2) end
end

function Dice.seed(newSeed)
  seed = newSeed
  Dice.beginWith(0)
end

-- From 1 to the count.
function Dice.draw(count)
  state = state * 6364136223846793005 + 1442695040888963407
  return (state >> 33) % count + 1
end
function Dice.between(low, high) return low + Dice.draw(high - low + 1) - 1 end
-- In that many cases of a hundred.
function Dice.happens(percent) return Dice.draw(100) <= percent end
function Dice.oneOf(list) return list[Dice.draw(#list)] end
function Dice.some(most, make)
  local list = {}
  for i = 1, Dice.draw(most + 1) - 1 do list[i] = make(i) end
  return list
end

return Dice
