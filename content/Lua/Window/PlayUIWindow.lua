-- Over a battle: health, the cards, the stick and the skills.
local Window = require 'UIFramework.Window'
local Battle = Window.new()
local Event = classes.EEventType
local Maps, names = require 'Maps', require 'Window.Parts.Names'

local rowHeight, standBy = 64, 1
local red, green, wood, lacquer, dark, ash = '#D0452F', '#62B870', '#5A4234', '#A8382A', '#1E1714', '#3C3A38'
local gold, white = '#E8C27A', '#FFFFFF'
local faint = 0.7
-- The key of the combos that each button presses.
local keys = {attack = 'A', skill = 'B', art = 'O', peerless = 'D', dodge = 'N', together = 'H'}
local rideKey = 'G'

local function nameOf(id) return names[id] or {name = 'No. ' .. id} end
-- While the level stands by, the system refuses every skill and every change of the card.
local function standsBy() return WrapSys.GameState_GetLevelStateType() == standBy end
local function tell(...) classes.EventSys.AddEventNow(...) end
local function here() return Maps.byId[MapManager.GetCurrentMapId()] end

function Battle:InitView()
  require 'Window.Parts.Stick' (self)
  self.aim = require 'Window.Parts.Aim' (self)
  self.rows, self.rage, self.teamRage, self.nextWave = {}, 0, 0, {left = 0}
  self:SetColor('topLeft/health/fill', green)
  self:SetColor('boss/fill', red)
  self:Listen(Event.FightTimeTrigger_UI, function(seconds)
    self:SetShown('clock', true)
    self:SetText('clock/text', ('%d:%02d'):format(seconds // 60, seconds % 60))
    self.isLate = seconds <= 0
  end)
  self:Listen(Event.UI_Msg_NextWaveCountDown, function(seconds, title)
    self.nextWave = {title = title, left = seconds}
  end)
  -- A boss makes his entrance, say, or a skill has shots of its own. The end of the one does not show it in the other.
  local hiders = {}
  local function hide(who, isHidden)
    hiders[who] = isHidden or nil
    self:Get('controls', 'UiWidget').alpha = next(hiders) and 0 or 1
  end
  self:Listen(Event.UI_Msg_HideOrShowPlayUI, function(isHidden) hide('level', isHidden) end)
  -- In shared battles skills have no shots.
  self:Listen(Event.UI_Msg_PlayUIHide, function(isShown)
    hide('skill', not isShown and not WrapSys.GetIsLockStepServer())
  end)
  self:Listen(Event.Handle_Msg_RideBtn, function() WrapSys.RideOnMount() end)
  self:Listen(Event.UI_Msg_Attack, function(_, key) self:ExplainRefusal(key) end)
  WrapSys.InitDamagePopupMgr(self:Node 'popups', {4}, {2})
  self:Update(0)
end

function Battle:OnDisableView()
  WrapSys.ClearDamagePopupMgr()
  Window.OnDisableView(self)
end

-- ---- What it shows

function Battle:ShowHero(hero)
  self:SetText('topLeft/name', nameOf(hero.m_cardID).name)
  self:SetText('portrait/sign', nameOf(hero.m_cardID).sign or '将')
  self:SetBar('topLeft/health', WrapSys.GetActorHpPercent(hero))
  self:SetText('topLeft/health/text', ('%.0f / %.0f'):format(WrapSys.GetActorCurrentHp(hero), WrapSys.GetActorMaxHp(hero)))
  self.rage, self.teamRage = WrapSys.GetHeroRageProgress(hero), WrapSys.GetCurrentCombineSkillRageProgress()
  self:SetBar('rage', self.rage)
  self:SetColor('peerless', self.rage >= 1 and lacquer or dark)
  self:SetColor('together', self.teamRage >= 1 and WrapSys.CheckCanCastCombineSkill() and lacquer or dark)
end

-- Where nobody can be hit, the gauges are full.
function Battle:FillGauges(hero)
  if self.rage < 1 then WrapSys.AddRageComponentValue(hero, 1000) end
  if self.teamRage < 1 then WrapSys.FillCombineValue() end
end

function Battle:ShowCard(place, card, isFighting)
  local row = self.rows[place]
  if not row then
    row = {node = self:AddRow('cards/card', 'card' .. place, (place - 1) * rowHeight)}
    self:SetColor(row.node:find 'health/fill', green)
    self:Get(row.node:find 'health/fill', 'UiSprite').depth = 7
    self.rows[place] = row
  end
  row.id = card.m_cardID
  local rest, health = isFighting and 0 or WrapSys.GetCardSwitchCD(row.id), WrapSys.GetActorHpPercent(card)
  row.hasFallen = health <= 0
  -- The keys count the cards that wait, and the one that fights comes first.
  local key = place > 1 and place - 1 .. '  ' or ''
  local words = key .. (rest > 0 and ('rests %.0f s'):format(rest + 0.5) or nameOf(row.id).name)
  self:SetText(row.node:find 'text', row.hasFallen and nameOf(row.id).name .. ' (fallen)' or words)
  self:SetBar(row.node:find 'health', health)
  self:SetColor(row.node, row.hasFallen and ash or isFighting and lacquer or wood)
end

function Battle:ShowBoss(boss)
  local health = boss and WrapSys.GetActorHpPercent(boss) or 0
  self:SetShown('boss', health > 0)
  if health <= 0 then return end
  self:SetBar('boss', health)
  self:SetText('boss/text', nameOf(WrapSys.GetActorMonsterData(boss).m_ID).name)
end

-- The noise of the battle counts the groups that were asked for last, so it needs somebody who keeps asking.
function Battle:ShowFoes(hero)
  local found = classes.MinimapPointHelper.GetEnemyPointData(hero.attrCompCamp)
  local groups, count = found.m_enemySoldierGroupData, 0
  for i = 0, #groups - 1 do count = count + groups[i].enemyCount end
  self:SetText('foes', count > 0 and not MapManager.GetIsBattlePVP() and 'Soldiers: ' .. count or '')
end

function Battle:ShowOrders()
  local orders = here().orders or {}
  local stage = tonumber(WrapSys.GetCurrentPassState():match '^%d+')
  local words = stage == 1 and standsBy() and orders.before or orders[stage]
  local wave = self.nextWave
  if wave.left > 0 then words = ('%s in %d s'):format(wave.title, math.ceil(wave.left)) end
  self:SetShown('orders', words)
  self:SetText('orders/text', words or '')
  -- Whoever the hero aims at has his bar there too, below them.
  self:Node('boss').localPosition = classes.Vector3(0, words and -128 or -88, 0)
end

-- Without a caption it keeps the one it has. The captions of faint ones are white, so that they can still be read.
function Battle:ShowButton(button, isReady, caption)
  self:Get(button, 'UiSprite').alpha = isReady and 1 or faint
  self:SetColor(button .. '/text', isReady and gold or white)
  if caption then self:SetText(button .. '/text', caption) end
end

-- A skill that rests counts the seconds in place of its caption. A guard that was broken takes a while to come back. A
-- rider has only his blow.
function Battle:ShowRests(hero)
  local rides = WrapSys.m_heroOnMount
  for _, button in ipairs {'peerless', 'together', 'dodge'} do self:ShowButton(button, not rides) end
  local isBroken = classes.BattleWrapSys.ActorAttributeComponent_IsRecoveringBlock(hero)
  self:ShowButton('guard', not (rides or isBroken), isBroken and 'Broken' or 'Guard')
  for button, caption in pairs {skill = 'Skill', art = 'Art'} do
    local rest = WrapSys.GetHeroSkillCDLeft(keys[button]).scalar
    self:ShowButton(button, not rides and rest <= 0, rest > 0 and math.ceil(rest) .. ' s' or caption)
  end
end

-- It goes by the last frame's rage, since a key that was not refused may have spent it already.
function Battle:ExplainRefusal(key)
  if standsBy() then return HintSys.AddHints 'Weapons and cards rest until the next fight. Walk on.' end
  if WrapSys.m_heroOnMount and key and key ~= keys.attack and key ~= rideKey then
    return HintSys.AddHints 'From the saddle you can only strike. X gets you off.'
  end
  if key == keys.peerless and self.rage < 1 then return HintSys.AddHints 'Hit enemies until the yellow bar is full.' end
  if key ~= keys.together then return end
  if self.teamRage < 1 then
    HintSys.AddHints(('Strike on: the combined skill is %d%% ready.'):format(math.floor(self.teamRage * 100)))
  elseif not WrapSys.CheckCanCastCombineSkill() then
    HintSys.AddHints 'The spearman leads the combined skill, with the swordswoman at his side.'
  end
end

-- Auto battle fights where there are enemies. It does not find the way to them.
function Battle:ShowAuto()
  local isOn = classes.AutoBattleSys.Instance.IsAutoState
  self:SetColor('auto', isOn and lacquer or wood)
  local waits = isOn and standsBy()
  if waits and not self.autoWaits then HintSys.AddHints 'Auto fights, but you lead the way: follow the band on the ground.' end
  self.autoWaits = waits
end

function Battle:Update(deltaTime)
  self.nextWave.left = self.nextWave.left - deltaTime
  local hero = WrapSys.GetCurHeroActorByRID(classes.CAccMgr.Instance.RID)
  if not hero then return end
  self.aim(hero)
  self:ShowHero(hero)
  if here().isPractice then self:FillGauges(hero) end
  local cards = WrapSys.GetCardActorList() or {}
  for i = 1, #cards do self:ShowCard(i, cards[i - 1], cards[i - 1] == hero) end
  self:ShowBoss(WrapSys.GetCurrentTargetBoss())
  self:ShowFoes(hero)
  self:ShowOrders()
  self:ShowRests(hero)
  self:ShowAuto()
end

-- ---- What it does. Skills answer as the finger comes down; so do the cards and Auto, since a click does not count right
-- after another, and the other thumb keeps striking.

function Battle:ChangeTo(card)
  self:ExplainRefusal()
  if card.hasFallen then HintSys.AddHints('The ' .. nameOf(card.id).name .. ' has fallen.') end
  if WrapSys.CheckCanSwitchFightCard() then WrapSys.ChangeFightCard(card.id, 0) end
end

function Battle:SwitchAuto()
  local autoBattle = classes.AutoBattleSys.Instance
  if not autoBattle.CanAutoState then return HintSys.AddHints 'Here you fight by yourself.' end
  autoBattle:ChangeAutoBattleState(not autoBattle.IsAutoState)
end

function Battle:HandleWidgetPressed(widget)
  local button = widget.name
  if keys[button] then tell(Event.UI_Msg_Attack, false, keys[button]) end
  if button == 'dodge' then tell(Event.UI_Msg_ActorCastRollUp, true) end
  if button == 'guard' then tell(Event.UI_Msg_ActorCastBlock, true) end
  if button == 'auto' then self:SwitchAuto() end
  local card = self.rows[tonumber(button:match '^card(%d+)$')]
  if card then self:ChangeTo(card) end
end

function Battle:HandleWidgetReleased(widget)
  if widget.name == 'guard' then tell(Event.UI_Msg_ActorCastBlock, false) end
end

function Battle.clicks:close() end

function Battle.clicks:leave()
  local question = here().isPractice and 'Do you want to go back to the city?' or 'Do you want to give this battle up?'
  UIManager.Ask('Leave', question, MapManager.EnterMainCityMap)
end

return Battle
