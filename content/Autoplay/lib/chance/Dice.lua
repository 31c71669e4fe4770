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
  ['lost links'] = 'on a busy machine the client does not always come back',
  ['habit locked'] = 'monsters see farther where auto battle is open', ['habit rewarded'] = 'all cards get the own bonus',
  ['habit paused'] = 'all monsters stand still', ['habit modest'] = 'no key of a Peerless is pressed',
  ['map room'] = 'each client has another place for the players',
  ['point camp'] = 'on a team map it is a friend to one player and an enemy to the other',
  ['point range buff'] = 'the views touch it',
  ['body 33'] = 'it vanishes with its model', ['body 39'] = 'it vanishes with its model', ['body 49'] = 'it vanishes with its model',
  ['target SelfHero'] = 'each client has another hero', ['choice NPC'] = 'each client has another green camp',
  ['task CheckCampActorNum'] = 'each client has another green camp', ['trigger 70'] = 'each client has another green camp',
  ['trigger condition 19'] = 'the model fires it', ['trigger condition 28'] = 'it asks for the own player',
  ['trigger condition 53'] = 'it asks for the own player',
  ['task PlayAnimator'] = 'the model ends it', ['task PerformSoldiers'] = 'the model ends it',
  ['task RandomTimePlayStandbyAnim'] = 'the model ends it', ['task Peerless'] = 'the own settings forbid it',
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
