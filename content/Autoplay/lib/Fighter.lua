-- A player of little skill at the keyboard: he runs at the nearest enemy, and there hits one key after the other.
local Player = require 'lib.Player'
local Fighter = {}

-- Seconds for which each is held, and until the next.
local moves = {
  {'J', 0.1, 0.3}, {'J', 0.1, 0.3}, {'J', 0.1, 0.6}, {'I', 0.1, 1}, {'Space', 0.6, 0.1}, {'1', 0.1, 0.6}, {'Y', 0.1, 0.8},
  {'N', 0.1, 0.4}, {'J', 0.1, 0.4}, {'A', 0.5, 0}, {'L', 0.1, 0.3}, {'S', 0.3, 0}, {'2', 0.1, 0.5},
}
local reach = 2.2

local held = {}
local function hold(key, isDown)
  if (held[key] or false) ~= isDown then (isDown and Player.press or Player.release)(key) end
  held[key] = isDown
end

function Fighter.hero() return classes.GameActorMgr.Instance:GetHero() end
function Fighter.letGo()
  for key in pairs(held) do hold(key, false) end
end

local function approach(wayToEnemy)
  local finish = host.time() + 3
  while host.time() < finish do
    local way = (wayToEnemy or arena.wayToEnemy)()
    local distance = math.sqrt(way.x ^ 2 + way.z ^ 2)
    if distance < reach then break end
    hold('D', way.x > 0.4 * distance)
    hold('A', way.x < -0.4 * distance)
    hold('W', way.z > 0.4 * distance)
    hold('S', way.z < -0.4 * distance)
    Player.frame()
  end
  Fighter.letGo()
end

-- Runs at the enemy, holds the key down for so many seconds, and waits for so many more.
function Fighter.attack(key, down, up)
  approach()
  hold(key, true)
  Player.wait(down)
  hold(key, false)
  Player.wait(up)
end

-- Gives a function to call in every frame. Where the dead do not come back by themselves, he asks for it. He begins with
-- the `opening`, if he has one.
function Fighter.new(asksForRevival, opening)
  return coroutine.wrap(function()
    if opening then opening() end
    for turn = arena.isFirst and 0 or 3, math.huge do
      local hero = Fighter.hero()
      if asksForRevival and hero and hero.StateType == classes.ActorStateType.Dead then
        Player.wait(1)
        classes.WrapSys.TeamPVEMijingRevive(Fighter.hero().m_cardID)
        Player.wait(0.5)
      end
      Fighter.attack(table.unpack(moves[turn % #moves + 1]))
    end
  end)
end

-- Somebody in a hurry, as a function to call in every frame: he taps the blow again and again, also at the slain. With
-- every fifth tap one of the other keys goes down in the same frame, if he has any.
function Fighter.inAHurry(wayToEnemy, framesPerTap, others)
  return coroutine.wrap(function()
    for tap = 1, math.huge do
      approach(wayToEnemy)
      hold('J', true)
      if others and tap % 5 == 0 then hold(others[tap // 5 % #others + 1], true) end
      Player.frame()
      Fighter.letGo()
      for _ = 2, framesPerTap do Player.frame() end
    end
  end)
end

return Fighter
