-- What a script that plays the game can do. Each file beside this folder is one such script: it reads from top to
-- bottom, waits wherever it likes, and has succeeded when it comes to its end and nothing was logged as an error.
--
-- It also reaches every class that the game's scripts reach: `classes.WrapSys`.

local Player = {}

-- Prints that the play has come so far.
Player.milestone = host.say
-- Runs a chunk among the game's own scripts and gives its result: game 'return MapManager.GetCurrentMapId()'.
Player.game = host.game
-- With --picture, leaves a picture of this frame under the name.
Player.picture = host.picture
-- Keys: 'W', '1', 'Space'.
Player.press, Player.release = host.press, host.release
-- Characters, for the field that is selected.
Player.type = host.type

-- Until the next frame.
Player.frame = coroutine.yield

function Player.wait(seconds)
  local finish = host.time() + seconds
  repeat Player.frame() until host.time() >= finish
end

-- Gives what the test gives, once that is something. Fails after so many seconds of the game; since frames run ahead of
-- threads and sockets, the machine gets a few seconds of its own as well.
function Player.waitUntil(what, test, seconds)
  local finish, machineFinish = host.time() + (seconds or 30), host.machineTime() + 10
  while true do
    local result = test()
    if result then return result end
    if host.time() > finish and host.machineTime() > machineFinish then error('waited in vain until ' .. what, 2) end
    Player.frame()
  end
end

function Player.hit(key)
  Player.press(key)
  Player.frame()
  Player.release(key)
  Player.frame()
end

-- Fingers, in pixels from the bottom left.
local began, moved, ended = 0, 1, 3

function Player.drag(fromX, fromY, toX, toY, frames)
  host.touch(0, began, fromX, fromY)
  Player.frame()
  for i = 1, frames do
    host.touch(0, moved, fromX + (toX - fromX) * i / frames, fromY + (toY - fromY) * i / frames)
    Player.frame()
  end
  host.touch(0, ended, toX, toY)
  Player.frame()
end
function Player.tap(x, y) Player.drag(x, y, x, y, 0) end

-- Where a widget is, by its name or path, once a finger can reach it.
function Player.find(path, seconds)
  local place = Player.waitUntil(path .. ' can be touched', function() return host.placeOf(path) end, seconds)
  return place.x, place.y
end

-- Of two clicks closer than 0.3 s the second does not count (constant 30017).
function Player.click(path)
  Player.tap(Player.find(path))
  Player.wait(0.35)
end

-- ---- What every play begins with

function Player.isInState(name)
  local states = classes.GameStateMgr.Instance
  return states and not classes.RestartMgr.Restarting and states:GetCurStateType() == classes.EGameStateType[name]
end

function Player.reachLogin()
  Player.waitUntil('the player can log in', function() return Player.isInState('LoginState') end)
end

-- Under the name that the login window offers, into the first zone.
function Player.reachCity()
  Player.find 'logIn'
  Player.wait(3)
  Player.click 'logIn'
  Player.find 'zone1'
  Player.wait(3)
  Player.click 'zone1'
  Player.find 'MainCityUIWindow/bottomRight/fight'
end

-- ---- For the client: a function that it calls once in every frame, until that says false

function Player.begin(name)
  local play = coroutine.create(package.searchers[#package.searchers](name))
  return function()
    local isFine, problem = coroutine.resume(play)
    if not isFine then error(debug.traceback(play, problem), 0) end
    return coroutine.status(play) ~= 'dead'
  end
end

return Player
