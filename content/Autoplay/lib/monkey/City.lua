-- The way back to the city, from wherever and whatever, and how it looks there.
local Player = require 'lib.Player'
local Deeds = require 'lib.monkey.Deeds'
local City = {}

local function place() return classes.GameActorMgr.Instance:GetHero():GetPosition() end

local function travel()
  local hasSetOut = false
  Player.waitUntil('he is in the city', function()
    Player.wait(1)
    local here = Deeds.place()
    if here == 'the login' then
      Deeds.logIn()
      hasSetOut = true
    elseif here ~= 'the restart' and not (hasSetOut and here == 'map 1') then
      Deeds.travel(1)
      hasSetOut = true
    end
    return here == 'map 1' and host.placeOf 'MainCityUIWindow/bottomRight/fight'
  end, 120)
end

-- While he mounts he takes no order; and whoever left the city on horseback mounts again a while after his return.
local function dismount()
  local secondsOnFoot = 0
  Player.waitUntil('he is on foot', function()
    local rides = classes.WrapSys.m_heroOnMount
    if rides then Player.game 'WrapSys.RideOffMount()' end
    secondsOnFoot = rides and 0 or secondsOnFoot + 1
    Player.wait(1)
    return secondsOnFoot == 4
  end)
end

local function walk()
  local from = place()
  Player.press 'W'
  Player.waitUntil('he walks', function() return (place().x - from.x) ^ 2 + (place().z - from.z) ^ 2 > 0.2 end, 5)
  Player.release 'W'
end

-- To where a player begins; he can walk there.
function City.reach()
  travel()
  dismount()
  local toStart = 'WrapSys.TranferActor(classes.GameActorMgr.Instance:GetHero(), 24, 1, 18)'
  Player.game(toStart)
  walk()
  Player.game(toStart)
end

-- Nobody sees an empty node, a silent source, or how widgets are drawn; and his tower stays as he has built it.
local function counts(line)
  return not (line:find '^/[^,]*$' or line:find 'is silent' or line:find '^/UiDraws' or line:find 'DrumTower')
end

local function linesNow()
  local lines, looks = {}, host.looks()
  for i = 0, looks.Count - 1 do
    local line = looks[i]
    if counts(line) then lines[line] = (lines[line] or 0) + 1 end
  end
  return lines
end

local function censusNow()
  local census = {}
  host.census(census)
  return census
end

function City.look() return {lines = linesNow(), census = censusNow()} end

-- Of a tree that is there too often, or not at all, only the root.
local function differingLines(wanted)
  local found, changes, paths = linesNow(), {}, {}
  local function compare(line)
    local is, was = found[line] or 0, wanted[line] or 0
    if is == was then return end
    table.insert(changes, ('%s (%d, not %d)'):format(line, is, was))
    paths[line:match '[^,]*'] = true
  end
  for line in pairs(wanted) do compare(line) end
  for line in pairs(found) do
    if not wanted[line] then compare(line) end
  end
  local differences = {}
  for _, change in ipairs(changes) do
    if not paths[change:match '^(/[^,]*)/'] then table.insert(differences, change) end
  end
  table.sort(differences)
  return differences
end

-- Some services come with their first use, and stay.
local leeway = {timers = 0, threads = 0, handlers = 20, ['open files'] = 5}

local function differences(fresh)
  local found, census = differingLines(fresh.lines), censusNow()
  for what, more in pairs(leeway) do
    if census[what] > fresh.census[what] + more then
      table.insert(found, ('%d %s, not %d'):format(census[what], what, fresh.census[what]))
    end
  end
  return found
end

-- Gives in words what differs even after a while: some things come and go by themselves.
function City.compare(fresh)
  local found
  for _ = 1, 20 do
    Player.wait(1)
    found = differences(fresh)
    if #found == 0 then break end
  end
  return found
end

return City
