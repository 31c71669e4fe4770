-- The launcher's own script, which runs before the game's: while the player waits, it tells him a line or two.
local secondsPerLine = 5
local label, lines, shown, seconds = nil, {}, 0, 0

-- As all windows of this game do, from its first question on.
classes.WrapSys.ChangeLanguage(LOCATION_TABLE.LANGUAGE.ENGLISH)

local function languageName()
  for name, number in pairs(LOCATION_TABLE.LANGUAGE) do
    if number == LOCATION_TABLE.CURRENT_LANGUAGE then return name end
  end
end

local function showNext()
  shown, seconds = shown % #lines + 1, 0
  label.text = lines[shown]:match('"' .. languageName() .. '": "(.-)"') or ''
end

-- Each introduction names one of the texts.
function awake(root, introductions, texts)
  for id in introductions:gmatch('"text": (%d+)') do lines[#lines + 1] = texts:match('{"ID": ' .. id .. ',.-}') end
  local introduction = root.transform:find('introduction')
  label = introduction:find('line').object:component('UiLabel')
  classes.VerUpdateUIeventListenerHelper.RegisterOnClick(introduction, nil, showNext)
end

start = showNext

function update(deltaTime)
  seconds = seconds + deltaTime
  if seconds >= secondsPerLine then showNext() end
end

function destroy() label.text = '' end
