-- Random keys and touches, three minutes of the game for each round. Whatever they hit, nothing may go wrong.
local Player = require 'lib.Player'

math.randomseed(host.seed)
local secondsPerRound = 180
local width, height = 1334, 750
local keys = {'W', 'A', 'S', 'D', 'W', 'J', 'J', 'J', 'I', 'Y', 'N', 'L', 'O', 'X', 'Q', 'E', '1', '2', '3', 'Tab', 'Space',
              'Up', 'Down', 'Return', 'Backspace'}
local began, moved, ended = 0, 1, 3

local function oneOf(list) return list[math.random(#list)] end
local function anywhere() return math.random(0, width), math.random(0, height) end

local held = {}
local function toggleKey()
  local key = oneOf(keys)
  held[key] = not held[key]
  ;(held[key] and Player.press or Player.release)(key)
end

-- Two fingers, each of which comes down, wanders and goes. Half of the time one aims at a button.
local fingers = {}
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
    fingers[number] = nil
    host.touch(number, ended, finger[1], finger[2])
  end
end

local function whereabouts()
  if Player.isInState('LoginState') or classes.RestartMgr.Restarting then return 'the login' end
  return 'map ' .. tostring(Player.game 'return MapManager.GetCurrentMapId()')
end

Player.reachCity()
local seconds, finish = {}, host.time() + host.rounds * secondsPerRound
while host.time() < finish do
  local chance, before, place = math.random(), host.time(), whereabouts()
  if chance < 0.15 then toggleKey() elseif chance < 0.3 then useFinger() end
  Player.frame()
  seconds[place] = (seconds[place] or 0) + host.time() - before
end

local places = {}
for place, time in pairs(seconds) do places[#places + 1] = ('%s for %.0f s'):format(place, time) end
table.sort(places)
Player.milestone('He was at ' .. table.concat(places, ', ') .. '.')
assert(#places > 1, 'he has not got anywhere')
