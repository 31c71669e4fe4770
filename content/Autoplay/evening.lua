-- A person's evening, by touches and keys alone: the login, a ride through the city, the rebel fort, the result, the
-- way back, a battle given up, and out and in again. The game is looked at, but never told anything.
local Player = require 'lib.Player'
local WrapSys = classes.WrapSys

local function hero() return classes.GameActorMgr.Instance:GetHero() end
local function place() return hero():GetPosition() end
local function textOf(path) return classes.SceneObject.find(path):component('UiLabel').text end
local function look(name)
  Player.wait(0.5)
  Player.picture(name)
end

local function logIn(name)
  Player.click 'account/field'
  Player.type(name .. 'x')
  Player.frame()
  Player.hit 'Backspace'
  Player.wait(3)
  assert(textOf 'field/text' == name, 'the field says ' .. textOf 'field/text')
  look 'login'
  Player.hit 'Return'
  Player.find 'zone2'
  look 'zones'
  Player.click 'zone2'
  Player.waitUntil('the city is loading', function() return host.isShown 'HandleLoadingWindow' end)
  look 'loading'
  Player.find 'MainCityUIWindow/bottomRight/fight'
end

-- Holds the stick to one side while the test does not hold.
local function push(x, y, what, test)
  local middleX, middleY = Player.find 'stick'
  host.touch(1, 0, middleX, middleY)
  Player.frame()
  host.touch(1, 1, middleX + 70 * x, middleY + 70 * y)
  Player.waitUntil(what, test)
  host.touch(1, 3, middleX + 70 * x, middleY + 70 * y)
  Player.frame()
end

local function hasLeft(start, metres)
  return function() return (place().x - start.x) ^ 2 + (place().z - start.z) ^ 2 > metres ^ 2 end
end

-- Waits until the auto battle has cleared a yard, and walks up the road and through the door that has opened.
local function goOn(road, cleared, passed)
  Player.waitUntil('the yard is cleared', function() return WrapSys.GetCurrentPassState() == cleared end, 90)
  Player.click 'auto'
  local side = place().x < road and 1 or -1
  push(side, 0, 'the hero is on the road', function() return (road - place().x) * side < 0.5 end)
  push(0, 1, 'the door is passed', function() return WrapSys.GetCurrentPassState() == passed end)
  -- The chief's entrance hides the buttons, perhaps under the finger.
  Player.waitUntil('he fights by himself again', function()
    Player.click 'auto'
    return classes.AutoBattleSys.Instance.IsAutoState
  end)
end

-- ---- The city

Player.find 'logIn'
Player.wait(3)
Player.click 'logIn'
Player.click 'zones/back'
logIn 'Zhao Yun'
local role = classes.CAccMgr.Instance.RID
assert(textOf 'player/name' == 'Zhao Yun', 'the player is called ' .. textOf 'player/name')
Player.milestone('In the city as ' .. textOf 'player/name' .. '.')
push(0, 1, 'the stick has moved the hero', hasLeft(place(), 2))
Player.click 'ride'
Player.waitUntil('the hero rides', function() return WrapSys.m_heroOnMount end)
look 'city'
Player.wait(1)
Player.hit 'X'
Player.waitUntil('he is on foot', function() return not WrapSys.m_heroOnMount end)
Player.milestone 'A walk and a ride.'

-- ---- The fort

Player.click 'fight'
Player.find 'attack'
local road = place().x
-- Nobody fights before the line.
Player.press 'W'
Player.waitUntil('the hero is at the camp', function() return place().z > 11 end)
Player.release 'W'
Player.waitUntil('the second card fights', function()
  Player.click 'card2'
  Player.wait(1)
  return textOf 'PlayUIWindow/controls/topLeft/name' == 'Swordswoman'
end)
Player.wait(1)
Player.hit 'Tab'
Player.waitUntil('a soldier is aimed at', function() return host.isShown 'top/boss' and textOf 'boss/text' == 'Soldier' end)
Player.waitUntil('the buttons have done damage', function()
  Player.click 'attack'
  Player.wait(0.3)
  return WrapSys.CFightInfoSys_GetPlayerTrueDamage(role) > 0
end)
Player.click 'skill'
look 'battle'
Player.click 'auto'
Player.milestone 'First blood. The rest of the fighting is left to the auto battle.'
goOn(road, '2,1', '3,1')
goOn(road, '4,1', '5,1')
Player.find('home', 200)
look 'result'
assert(textOf 'sheet/title' == 'Victory', 'the fort is not won')
local victor = place()
Player.press 'S'
Player.wait(0.5)
Player.release 'S'
assert(not hasLeft(victor, 0.1)(), 'he walks behind the result')
Player.milestone('Victory, with ' .. textOf('numbers'):match '%d+' .. ' enemies felled.')
Player.click 'home'

-- ---- Giving up

Player.click 'yard'
Player.click 'leave'
Player.find 'sheet/left'
look 'question'
Player.click 'sheet/left'
Player.click 'leave'
Player.click 'sheet/right'
Player.find 'logOut'
Player.milestone 'To the yard and back.'

-- ---- Out and in

Player.click 'logOut'
Player.click 'sheet/right'
Player.find 'logIn'
assert(not classes.CNetSys.CheckConnected(), 'the player is still there')
Player.milestone 'Logged out.'
logIn 'Zhao Yun'
assert(classes.CAccMgr.Instance.RID == role, 'somebody else has come back')
push(1, 0, 'the stick works again', hasLeft(place(), 2))
Player.milestone 'In the city again.'
