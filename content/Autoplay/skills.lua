-- In the yard, at the keyboard: the chain of three blows, both skills, a dodge, the Peerless, a blow from the saddle and
-- the next card.

local Player = require 'lib.Player'
local WrapSys = classes.WrapSys

local function hero() return classes.GameActorMgr.Instance:GetHero() end

-- Presses the keys one after the other; the game must then have heard of casts from these slots of the card.
local function cast(what, keys, slots)
  Player.game 'Slots = {}'
  for key in keys:gmatch('.') do
    Player.hit(key)
    Player.wait(0.4)
  end
  Player.wait(1.5)
  local heard = Player.game 'return table.concat(Slots, " ")'
  assert(heard == slots, what .. ': the slots ' .. heard .. ' in place of ' .. slots)
  Player.milestone(what .. '.')
end

Player.reachCity()
Player.click 'yard'
Player.find 'attack'
Player.waitUntil('the hero is in the yard', hero)
Player.wait(3)
-- Also monsters cast.
Player.game [[LuaEvent.Add(classes.EEventType.ActorCastSkill, function(actor, slot)
  if actor.m_isHero then table.insert(Slots, slot) end
end)]]

cast('The chain', 'JJJ', '1 2 3')
cast('The first skill', 'I', '11')
cast('The second skill', 'Y', '19')
cast('A dodge', 'N', '18')

-- The view is then what it was, wherever the hero looks.
local function heading() return classes.Camera.main().transform.eulerAngles.y end
Player.press 'D'
Player.wait(0.5)
Player.release 'D'
Player.wait(0.5)
local before = heading()
cast('The Peerless', 'L', '17')
Player.wait(1)
local turn = (heading() - before + 180) % 360 - 180
assert(math.abs(turn) < 5, 'the Peerless has turned the view by ' .. turn)

-- ---- With soldiers, who first look on

local actors, soldier = classes.GameActorMgr.Instance, 201
actors.EnableAI = false
local function bring(ahead)
  local at = hero():GetPosition()
  return WrapSys.CreateRogueLikeBoxActor(soldier, at.x, at.y, at.z + ahead)
end
-- Whoever is hidden is on a layer that no camera sees.
local function layerOf(actor) return actor.GameObject.transform:find('MeshRenderer').object.layer end

Player.press 'W'
Player.waitUntil('there is room behind the hero', function() return hero():GetPosition().z > 59 end)
Player.release 'W'
local ahead, behind = bring(2), bring(-5)
Player.wait(1)
Player.picture 'behind'
assert(layerOf(ahead) == layerOf(behind), 'who stands between the hero and the camera is hidden')
Player.milestone 'Soldiers before and behind him.'

Player.hit 'X'
Player.waitUntil('the hero rides', function() return WrapSys.m_heroOnMount end, 5)
Player.wait(1)
local health = WrapSys.GetActorCurrentHp(ahead)
cast('A blow from the saddle', 'J', '20')
assert(WrapSys.GetActorCurrentHp(ahead) < health, 'it has missed')
cast('No skill from there', 'I', '')
Player.picture 'saddle'

-- The Peerless, which he would prefer, is ready.
actors.EnableAI = true
Player.click 'auto'
Player.waitUntil('the auto battle has felled both', function() return #actors:GetActorsByMonsterID(soldier) == 0 end)
assert(not WrapSys.m_heroOnMount, 'he has stayed in the saddle')
Player.click 'auto'
Player.wait(2)
Player.milestone 'The auto battle gets off the horse and fells them.'

cast('The next card', '1', '7 8')
