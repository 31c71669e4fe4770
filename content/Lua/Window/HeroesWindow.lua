-- The roll of heroes. The tabs say how the chosen one is shown: on foot, riding, or his weapon alone.
local Window, Steering = require 'UIFramework.Window', require 'UIFramework.Steering'
local Heroes = Window.new()
local Vector2, Vector3 = classes.Vector2, classes.Vector3

local count, vertical, atEase, horse = 1000, 1, 1, {301}
local wood, lacquer = '#5A4234', '#A8382A'
local kinds = {
  {id = 101, weapon = 'spear', color = '#35507E'},
  {id = 102, weapon = 'sword', color = '#35664A'},
  {id = 103, weapon = 'halberd', color = '#54407A'},
}
local families = {
  {'赵', 'Zhao'}, {'关', 'Guan'}, {'张', 'Zhang'}, {'马', 'Ma'}, {'黄', 'Huang'}, {'孙', 'Sun'}, {'周', 'Zhou'},
}
local givenNames = {'Ping', 'Xing', 'Bao', 'Dai', 'Gai', 'Huan', 'Tai', 'Suo', 'Yi', 'Shao', 'Cang'}

-- Those whom the player has put on his list, until the game ends. They do not join his battles.
local enlisted = {}

-- Nobody keeps a thousand records: the number says who it is.
local function heroAt(number)
  local family = families[(number - 1) % #families + 1]
  return kinds[(number - 1) % #kinds + 1], family[2] .. ' ' .. givenNames[(number - 1) % #givenNames + 1], family[1]
end

local function views() return classes.Brelm3DUIRendererMgr.Instance end

-- ---- The model, by tab. Flags, backgrounds and extras stay away.

local zero, one, flat = Vector3(0, 0, 0), Vector3(1, 1, 1), Vector2(0, 0)
local planeShadow = classes.ShadowType.PlaneShadow
local shows = {
  function(widget, kind, done)
    views():Create3DView_Hero(widget, 'hero_ui_view_root', true, nil, kind.id, '', atEase, planeShadow, nil,
                              0, 1, false, 0, '', zero, zero, 1, nil, flat, flat, done, nil)
  end,
  function(widget, kind, done)
    views():Create3DView_HeroWithMount(widget, 'mount_ui_view_root', true, nil, kind.id, true, '', atEase,
                                       horse, Vector3(0, 235, 0), one, planeShadow, nil,
                                       Vector3(-0.2, 2.1, -7.8), Vector3(5, 0, 0), 0.3, 30, 30,
                                       0, 1, false, 0, '', zero, zero, 1, nil, flat, flat, done, nil)
  end,
  function(widget, kind, done)
    views():Create3DView_Weapon(widget, kind.id, kind.weapon, '', '', '', 0, true, nil, false, nil, flat, flat, done)
  end,
}

function Heroes:ShowEnlisted() self:SetColor('enlist', enlisted[self.chosen] and wood or lacquer) end

function Heroes:ShowChosen()
  local kind, name = heroAt(self.chosen)
  self:SetText('chosenName', name .. ' of the ' .. kind.weapon)
  self:ShowEnlisted()
  self.model = nil
  shows[self.tab](self:Node 'portrait', kind, function(model) self.model = model end)
end

-- ---- The list

function Heroes:FillCard(card, number)
  local kind, name, sign = heroAt(number)
  self:SetText(card:find 'sign', sign)
  self:SetText(card:find 'who', name)
  self:SetText(card:find 'number', enlisted[number] and 'Enlisted' or 'No. ' .. number)
  self:SetColor(card:find 'face', kind.color)
  self:SetShown(card:find 'chosen', number == self.chosen)
end

function Heroes:Choose(number)
  local before = self.chosen
  self.chosen = number
  for _, changed in ipairs {before, number} do self.roll:RunInitCallBackByName('card', changed - 1) end
  self:ShowChosen()
end

-- Buttons click as the finger comes down. Here it may have come to move the roll.
function Heroes:TapCard(number)
  classes.AudioSys.Instance:PlayUIAudio 'ui/click'
  self:Choose(number)
end

function Heroes:InitView()
  Steering.Hold(self)
  self.chosen, self.tab = 1, 1
  self.roll = self:Get('roll', 'BrelmScrollView')
  -- The list's template, who fills an item, who hears of a click. Items are counted from 0.
  self.roll:Init(self:Node('card').object, function(card, index) self:FillCard(card, index + 1) end,
                 function(_, index) self:TapCard(index + 1) end, nil, vertical)
  -- How many; from the start; none to be brought into view, be it at once; without the items' opening tweens.
  self.roll:RefreshScroll(count, true, -1, false, false)
  self:Get('tabs', 'BrelmBtnTab'):InitBtnTab(self:Node 'tabs', function(tab)
    self.tab = tab
    self:ShowChosen()
  end, nil, 0.15, true)
  self:ShowChosen()
end

-- The bar beside the roll: how far down its middle is.
local cardsInRow, cardHeight, rollHeight, barTop, barWay = 4, 120, 540, 192, 500
function Heroes:Update()
  local way = math.ceil(count / cardsInRow) * cardHeight - rollHeight
  self.start = self.start or self:Node('UseItems').localPosition.y
  local share = math.max(0, math.min(1, (self:Node('UseItems').localPosition.y - self.start) / way))
  self:Node('place').localPosition = Vector3(-44, barTop - barWay * share, 0)
end

function Heroes:OnDisableView()
  Steering.Release(self)
  views():DestroyRenderer(self:Node 'portrait')
  Window.OnDisableView(self)
end

function Heroes.clicks:enlist()
  local number, _, name = self.chosen, heroAt(self.chosen)
  if enlisted[number] then return HintSys.AddHints(name .. ' is on your list already.') end
  UIManager.Ask('Enlist', 'Shall ' .. name .. ' be on your list?', function()
    enlisted[number] = true
    -- The window may have been closed meanwhile, and opened anew.
    local shown = UIManager.ScriptOf 'HeroesWindow'
    if shown then
      shown.roll:RunInitCallBackByName('card', number - 1)
      shown:ShowEnlisted()
    end
    HintSys.AddHints(name .. ' is on your list.')
  end)
end

return Heroes
