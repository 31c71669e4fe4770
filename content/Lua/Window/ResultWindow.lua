-- How a battle has ended.
local Result = require('UIFramework.Window').new()

local function fallenCards()
  local cards, fallen = WrapSys.GetCardActorList() or {}, 0
  for i = 0, #cards - 1 do
    if WrapSys.GetActorHpPercent(cards[i]) <= 0 then fallen = fallen + 1 end
  end
  return fallen
end

function Result:InitView(_, outcome)
  -- What was said last would lie over the title.
  UIManager.Close 'HintUIWindow'
  -- Nobody walks on behind it. The next map gives the steering back.
  classes.EventSys.AddEventNow(classes.EEventType.EnableControllerInput, false)
  local rid = classes.CAccMgr.Instance.RID
  self:SetText('sign', outcome.isWon and '胜' or '败')
  self:SetText('title', outcome.isWon and 'Victory' or outcome.isLate and 'The time has run out' or 'Defeat')
  classes.AudioSys.Instance:PlayUIAudio(classes.EnumAudioID[outcome.isWon and 'UI_Victory' or 'UI_Defeat'])
  if not outcome.isWon then
    self:SetColor('sign', '#B0A8A0')
    self:SetColor('title', '#B0A8A0')
  end
  self:SetText('numbers', ('%d\n%d\n%d'):format(WrapSys.CFightInfoSys_GetPlayerKillCount(rid),
                                                WrapSys.CFightInfoSys_GetPlayerTrueDamage(rid),
                                                fallenCards()))
end

function Result.clicks:home() MapManager.EnterMainCityMap() end
function Result.clicks:again() MapManager.EnterMap(MapManager.GetCurrentMapId()) end
Result.clicks.close = Result.clicks.home

return Result
