-- Chance that is the same on every client, and the kinds that it must leave out for now.
local Dice = {}

local seed, state = 0, 0

-- Rows and the like begin anew, each by its number: to leave a kind out then changes only what was of that kind.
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

-- "effect 27", "trigger 31", "task Attack", each with the reason.
Dice.leftOut = {
}

-- A kind begins with its number or name.
function Dice.kindOf(family, kinds)
  local first = Dice.draw(#kinds)
  for i = 0, #kinds - 1 do
    local kind = kinds[(first + i - 1) % #kinds + 1]
    if not Dice.leftOut[family .. ' ' .. kind[1]] then return kind end
  end
  error('all kinds of ' .. family .. ' are left out')
end

return Dice
