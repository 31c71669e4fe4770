-- The strategy map: the player's lands in its middle, his neighbours around them, mines and bandits everywhere.

local Event, send = classes.EEventType, classes.EventSys.AddEventNow
local enemy, friend, own, bandits, mine = 1, 2, 3, 4, 5
local names = {"an enemy's land", "a friend's land", 'your land', 'a camp of bandits', 'a mine'}

SLGSys.size = 3000
-- Markers are there for so many cells around the view.
local sight = 18
local shown = {}

local function middle() return SLGSys.size // 2 end

-- Its kind, whether it has a shield, and its group.
local function landAt(x, y)
  local dx, dy = x - middle(), y - middle()
  if math.abs(dx) + math.abs(dy) <= 1 then return own, dx == 0 and dy == 0, 1 end
  if math.abs(dx - 5) + math.abs(dy - 2) <= 1 then return enemy, false, 2 end
  if math.abs(dx + 4) + math.abs(dy + 1) <= 1 then return friend, false, 3 end
  local lot = (dx * 7919 + dy * 104729 + dx * dy * 31) % 37
  if lot < 2 then return lot == 0 and bandits or mine, false, 0 end
end

local function showAround(viewX, viewY)
  for key, cell in pairs(shown) do
    if math.max(math.abs(cell.x - viewX), math.abs(cell.y - viewY)) > sight then
      WrapSys.SLG_ShowOrHideGrid(false, cell.x, cell.y, 0, false, 0)
      shown[key] = nil
    end
  end
  for x = viewX - sight, viewX + sight do
    for y = viewY - sight, viewY + sight do
      local kind, hasShield, group = landAt(x, y)
      if kind then
        WrapSys.SLG_ShowOrHideGrid(true, x, y, kind, hasShield, group)
        shown[x .. ',' .. y] = {x = x, y = y}
      end
    end
  end
end

-- ---- What the client asks and tells

function SLGSys.CS_MaxGridSize() return SLGSys.size end
function SLGSys.CS_GetMaxLandLevel() return 2 end
function SLGSys.GetEnterViewCenterPoint() return {x = middle(), y = middle()} end

function SLGSys.GetSLGViewRange(level)
  local reach = ({2, 7})[level]
  return reach and {downX = middle() - reach, downY = middle() - reach, upX = middle() + reach, upY = middle() + reach}
end

SLGSys.DragEndSLGScene = showAround

function SLGSys.ClickSLGScene(x, y, isChosen)
  local kind, _, group = landAt(x, y)
  SLGSys.chosen = isChosen and {x = x, y = y} or nil
  if isChosen and SLGSys.listener then SLGSys.listener(('Cell %d, %d is %s.'):format(x, y, names[kind] or 'free')) end
  return group or 0
end

-- ---- What the player does

function SLGSys.Enter()
  shown = {}
  send(Event.UI_Msg_EnterSLGMap, true, '1')
  showAround(middle(), middle())
end

function SLGSys.GoHome() WrapSys.SLG_JumpToGrid(middle(), middle()) end

function SLGSys.Leave() send(Event.UI_Msg_EnterSLGMap, false) end
