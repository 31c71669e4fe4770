-- Keys and two fingers that do whatever comes to them.
local Player = require 'lib.Player'
local Hands = {}

local width, height = 1334, 750
local keys = {'W', 'A', 'S', 'D', 'W', 'J', 'J', 'J', 'I', 'Y', 'N', 'L', 'O', 'X', 'Q', 'E', '1', '2', '3', 'Tab', 'Space',
              'Up', 'Down', 'Return', 'Backspace'}
local began, moved, ended = 0, 1, 3

local function oneOf(list) return list[math.random(#list)] end
local function anywhere() return math.random(0, width), math.random(0, height) end

local held = {}
local function toggle(key)
  held[key] = not held[key]
  ;(held[key] and Player.press or Player.release)(key)
end

-- Each finger comes down, wanders and goes. Half of the time it aims at a button.
local fingers = {}
local function lift(number)
  local finger = fingers[number]
  fingers[number] = nil
  host.touch(number, ended, finger[1], finger[2])
end

local function useFinger()
  local number = math.random(0, 1)
  local finger = fingers[number]
  if not finger then
    local buttons = host.touchables()
    local aim = buttons.Count > 0 and math.random() < 0.5 and buttons[math.random(buttons.Count) - 1]
    finger = aim and {aim.x, aim.y} or {anywhere()}
    fingers[number] = finger
    host.touch(number, began, finger[1], finger[2])
  elseif math.random() < 0.4 then
    finger[1], finger[2] = finger[1] + math.random(-120, 120), finger[2] + math.random(-120, 120)
    host.touch(number, moved, finger[1], finger[2])
  else
    lift(number)
  end
end

-- Once in every frame.
function Hands.fidget()
  local chance = math.random()
  if chance < 0.15 then toggle(oneOf(keys)) elseif chance < 0.3 then useFinger() end
end

function Hands.rest()
  for key, isDown in pairs(held) do
    if isDown then toggle(key) end
  end
  for number = 0, 1 do
    if fingers[number] then lift(number) end
  end
end

return Hands
