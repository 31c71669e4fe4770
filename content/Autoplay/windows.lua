-- The roll of heroes, by touches alone: tabs, a thousand cards, a model that turns, and a question on top of it all.
local Player = require 'lib.Player'

local function find(path) return classes.SceneObject.find('HeroesWindow/' .. path) end
local function textOf(path) return find(path):component('UiLabel').text end

local function look(name)
  Player.wait(0.5)
  Player.picture(name)
end

-- Until the creation that was asked for last has ended with that model.
local function awaitModel(name)
  Player.waitUntil(name .. ' is shown', function()
    return Player.game(([[
      local model = (UIManager.ScriptOf 'HeroesWindow' or {}).model
      return model and model.name:find('%s', 1, true) == 1
    ]]):format(name))
  end)
end

Player.reachCity()
Player.click 'heroes'
awaitModel 'hero_spear'
look 'heroes'
Player.milestone(textOf 'chosenName' .. ' heads the roll.')

Player.click 'tabs/tab3'
awaitModel 'spear'
look 'weapon'
Player.click 'tabs/tab2'
awaitModel 'hero_spear'
assert(find 'tabs/tab2/selected' and not find 'tabs/tab3/selected', 'the tabs show another choice')
look 'riding'
Player.milestone 'His weapon, and he on his horse.'

-- ---- The list

local x, top = Player.find 'card_1'
local strokes = 0
Player.waitUntil('the last card is in view', function()
  Player.drag(x, top * 0.2, x, top, 4)
  strokes = strokes + 1
  return host.placeOf 'card_999'
end, 60)
Player.wait(1.5)
assert(find('roll/UseItems').transform.childCount < 40, 'the list keeps cards that nobody sees')
Player.click 'tabs/tab1'
Player.wait(0.5)
Player.click 'card_998'
awaitModel 'hero_halberd'
assert(find 'roll/UseItems/card_998/chosen', 'the card is not marked')
look 'end'
Player.milestone(('After %d strokes %s is chosen.'):format(strokes, textOf 'roll/UseItems/card_998/number'))

-- ---- The model

local middleX, middleY = Player.find 'HeroesWindow/portrait'
Player.drag(middleX + 100, middleY, middleX - 100, middleY, 10)
local turn = classes.SceneObject.find('modelRoot').transform.localEulerAngles.y
assert(math.abs(turn - 100) < 1, 'he has turned by ' .. turn)
look 'turned'
Player.milestone 'He turns under the finger.'

-- ---- One window over the other

Player.click 'enlist'
Player.find 'sheet/right'
assert(not host.placeOf 'HeroesWindow/topRight/close', 'the finger reaches through the question')
look 'covered'
Player.click 'sheet/right'
Player.wait(0.5)
Player.hit 'Escape'
Player.find 'heroes'
Player.wait(0.5)
assert(not host.isShown 'HeroesWindow' and not host.isShown 'modelRoot', 'something is left of the roll')
look 'closed'
Player.milestone 'Both are closed, by a finger and by Esc, and the city answers again.'
