-- Runs beside a person who plays, and does what the sample game has no windows for: it logs in, leads into the city,
-- and changes the map at a key.

local Player = require 'lib.Player'

local mapsByKey = {F1 = 1, F2 = 2, F3 = 9}

local function await(test)
  while not test() do Player.frame() end
end
local function holds(chunk) return function() return Player.game('return ' .. chunk) end end

local function enter(map)
  Player.game('MapManager.EnterMap(' .. map .. ')')
  Player.frame()
  await(function() return classes.WrapSys.GetProgressFromScene() == 0 and classes.GameActorMgr.Instance:GetHero() end)
end

await(function() return Player.isInState('LoginState') end)
Player.game 'AuthSys:Login("Wanderer")'
await(holds 'AuthSys.zones ~= nil')
-- Nobody may enter in the first seconds of a run.
await(function() return host.time() > 3.1 end)
Player.game 'AuthSys:EnterZone(1)'
await(holds 'AuthSys.isInZone')
enter(mapsByKey.F1)
Player.milestone 'In the city. WASD walks, J strikes; F1 is the city, F2 the rebel fort, F3 the yard.'

while true do
  -- The client goes back to the gamepad whenever its window is entered.
  host.useKeyboard()
  for key, map in pairs(mapsByKey) do
    if host.wentDown(key) then enter(map) end
  end
  Player.frame()
end
