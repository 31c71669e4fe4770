-- In the main city: up to the hall, round a market stall to the elder, who calls out and talks; then back on horseback.

local Player = require 'lib.Player'

local function hero() return classes.GameActorMgr.Instance:GetHero() end
local function place() return hero():GetPosition() end
local function isNear(x, z, metres) return (place().x - x) ^ 2 + (place().z - z) ^ 2 < metres ^ 2 end
local function rides() return classes.WrapSys.m_heroOnMount end

Player.reachCity()
Player.wait(2)
Player.hit 'X'
Player.waitUntil('the hero is on his horse', rides, 5)
Player.wait(1)
Player.press 'W'
Player.waitUntil('he has dismounted at the terrace', function() return not rides() end)
Player.waitUntil('he is told why', function() return host.isShown 'HintUIWindow' end, 1)
Player.waitUntil('he is at the hall', function() return place().z > 39.9 end)
Player.wait(0.5)
local wall = place().z
for _ = 1, 5 do
  Player.frame()
  assert(math.abs(place().z - wall) < 0.05, 'he shakes at the wall')
end
Player.release 'W'
Player.milestone 'Ridden to the terrace, and on foot up to the hall.'

Player.game 'LuaEvent.Add(classes.EEventType.UI_Msg_AddOrUpdateBubbleMsg, function(_, text) Bubble = text end)'
hero().moveComponent:SetPostion(35, 1, 30)
Player.wait(1)
Player.milestone 'In the city, with a stall between the hero and the elder.'

Player.game 'classes.EventSys.AddEventNow(classes.EEventType.ClickNpc, 204, 7)'
Player.waitUntil('the hero is with the elder', function()
  assert(not isNear(32, 27.5, 1), 'he walks through the stall')
  return isNear(27, 25, 3.5)
end)
local words = Player.waitUntil('the elder speaks', function() return Player.game 'return Bubble' end)
Player.picture 'elder'
Player.milestone('The elder: "' .. words .. '"')

-- As a finger on him does it: the talk takes camera, steering and windows, and its end gives them back.
Player.wait(1)
Player.game 'classes.EventSys.AddEventNow(classes.EEventType.ClickNpc, 204, 3)'
Player.find 'NPCTalkUIWindow/bar/close'
Player.picture 'talk'
local function textOf(path) return classes.SceneObject.find('NPCTalkUIWindow/bar/' .. path):component('UiLabel').text end
assert(textOf 'words':find 'Rebels', 'he has nothing to say')
assert(textOf 'close/text' == 'Farewell', 'the way out is called ' .. textOf 'close/text')
Player.hit 'Escape'
Player.find 'ride'
local start = place()
Player.press 'S'
Player.waitUntil('the hero walks again', function() return not isNear(start.x, start.z, 1) end)
Player.release 'S'
Player.milestone 'A talk, and the city is back.'

Player.wait(1)
Player.click 'ride'
Player.waitUntil('the hero rides', rides, 5)
-- While he mounts he takes no order.
Player.wait(1)
Player.game [[
  local way = classes.SceneNavRequest.CreateSceneNavRequest(24, 1, 10, nil, nil, 1, 1, 1)
  classes.EventSys.AddEventNow(classes.EEventType.NavGotoPos, way)
]]
Player.wait(0.7)
Player.picture 'riding'
Player.waitUntil('he is at the south end of the square', function() return isNear(24, 10, 2.5) end)
assert(rides(), 'he has lost his horse')
Player.milestone 'Ridden to the south.'

Player.wait(1)
Player.click 'ride'
Player.waitUntil('he is on foot', function() return not rides() end, 5)
Player.milestone 'On foot again.'
