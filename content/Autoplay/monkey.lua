-- Random keys and touches, three minutes of the game for each round, and at any moment something else that can happen to
-- a client. Whatever it is, nothing may go wrong; and back in the city all is as a fresh client has it.
local Player = require 'lib.Player'
local Hands, Deeds, City = require 'lib.monkey.Hands', require 'lib.monkey.Deeds', require 'lib.monkey.City'

math.randomseed(host.seed)
local secondsPerRound = 180

-- What was done last, for whoever has to find out why.
local latest = {}
local function note(words)
  table.insert(latest, ('%.1f s: %s'):format(host.time(), words))
  if #latest > 30 then table.remove(latest, 1) end
end
local function expect(isFine, problem)
  if not isFine then
    Player.picture 'trouble'
    error(('%s, after\n  %s'):format(problem, table.concat(latest, '\n  ')), 0)
  end
end

-- Deeds come in flocks: the next often finds the one before under way.
local pause = 0
local function monkeyAround()
  Hands.fidget()
  pause = pause - 1
  if pause > 0 then return end
  local words = Deeds.any()
  if words then note(words) end
  pause = math.random() < 0.5 and math.random(10) or math.random(200)
end

arena.hireReferee()
Player.reachCity()
Player.wait(5)
local fresh, seconds = City.look(), {}
for round = 1, host.rounds do
  local finish = host.time() + secondsPerRound
  while host.time() < finish do
    local before, place = host.time(), Deeds.place()
    monkeyAround()
    Player.frame()
    expect(host.errors() == 0, 'an error was logged')
    seconds[place] = (seconds[place] or 0) + host.time() - before
  end
  note 'the way home'
  Hands.rest()
  expect(pcall(City.reach))
  local differences = City.compare(fresh)
  expect(host.errors() == 0, 'an error was logged')
  expect(#differences == 0, 'the city is not as it was:\n  ' .. table.concat(differences, '\n  '))
  Player.milestone('After round ' .. round .. ' the city is as it was.')
end

local places = {}
for place, time in pairs(seconds) do places[#places + 1] = ('%s for %.0f s'):format(place, time) end
table.sort(places)
Player.milestone('He was at ' .. table.concat(places, ', ') .. '.')
assert(#places > 1, 'he has not got anywhere')
