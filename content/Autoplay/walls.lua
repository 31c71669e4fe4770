-- Along the walls of the drawn maps. From free places beside a wall the hero runs in eight directions, and by himself to
-- three far places: he moves on or stands before a wall that bars his way, and arrives. Each round has some places of
-- each map; with --rounds 0 he tries all of them.

local Player = require 'lib.Player'
local actors = classes.GameActorMgr

local placesInARound = 3
local radius, slack = 0.5, 0.03
-- The fort's doors are thinner than their cells.
local depthOnMap = {Dungeon = 0.35}

local function hero() return actors.Instance:GetHero() end
local function place()
  local at = hero():GetPosition()
  return at.x, at.z
end
local function cellOf(x) return math.floor(x + 0.5) end
local function distance(x, z, toX, toZ) return math.sqrt((toX - x) ^ 2 + (toZ - z) ^ 2) end

-- ---- The ground, in cells of a metre

-- What can be reached from the hero, in a fixed order.
local function freeCells()
  local x, z = place()
  local cells, known = {{cellOf(x), cellOf(z)}}, {[cellOf(x) * 1000 + cellOf(z)] = true}
  for _, cell in ipairs(cells) do
    for _, step in ipairs {{1, 0}, {-1, 0}, {0, 1}, {0, -1}} do
      local nextX, nextZ = cell[1] + step[1], cell[2] + step[2]
      local key = nextX * 1000 + nextZ
      if not known[key] and not host.isWall(nextX, nextZ) then
        known[key], cells[#cells + 1] = true, {nextX, nextZ}
      end
    end
  end
  return cells
end

local function wallsAround(x, z)
  local walls = {}
  for wallX = cellOf(x) - 1, cellOf(x) + 1 do
    for wallZ = cellOf(z) - 1, cellOf(z) + 1 do
      if host.isWall(wallX, wallZ) then walls[#walls + 1] = {wallX, wallZ} end
    end
  end
  return walls
end

-- The ways out of all walls that touch him, as directions.
local function waysOut(x, z)
  local ways, nearest = {}, math.huge
  for _, wall in ipairs(wallsAround(x, z)) do
    local toX = x - math.max(wall[1] - 0.5, math.min(wall[1] + 0.5, x))
    local toZ = z - math.max(wall[2] - 0.5, math.min(wall[2] + 0.5, z))
    local gap = math.sqrt(toX ^ 2 + toZ ^ 2)
    nearest = math.min(nearest, gap)
    if gap > 0 and gap < radius + slack then ways[#ways + 1] = {toX / gap, toZ / gap} end
  end
  return ways, nearest
end

-- How much of a direction walls leave him: 1 for all, 0 for nothing.
local function shareLeft(x, z, wayX, wayZ)
  local ways, best = waysOut(x, z), 0
  local choices = {{wayX, wayZ}}
  for _, out in ipairs(ways) do
    choices[#choices + 1], choices[#choices + 2] = {out[2], -out[1]}, {-out[2], out[1]}
  end
  for _, choice in ipairs(choices) do
    local isFree = true
    for _, out in ipairs(ways) do isFree = isFree and choice[1] * out[1] + choice[2] * out[2] > -0.02 end
    if isFree then best = math.max(best, choice[1] * wayX + choice[2] * wayZ) end
  end
  return best
end

-- ---- What he tries

local complaints = {}
local function complain(map, x, z, ...)
  complaints[#complaints + 1] = ('%s, from (%g, %g): %s'):format(map, x, z, table.concat({...}, ' '))
  if #complaints <= 40 then Player.milestone(complaints[#complaints]) end
end

-- He looks north, and so does the camera.
local function putAt(x, z)
  hero().moveComponent:SetForword(classes.Vector3(0, 0, 1))
  classes.WrapSys.TranferActor(hero(), x, 1, z)
  Player.wait(0.1)
end

local directions = {'W', 'WD', 'D', 'SD', 'S', 'SA', 'A', 'WA'}
local function run(map, fromX, fromZ, keys)
  putAt(fromX, fromZ)
  for key in keys:gmatch '.' do Player.press(key) end
  local x, z = place()
  local steps = {}
  for frame = 1, 16 do
    Player.frame()
    local nowX, nowZ = place()
    steps[frame] = {nowX - x, nowZ - z}
    x, z = nowX, nowZ
    local _, gap = waysOut(x, z)
    if gap < radius - (depthOnMap[map] or slack) then complain(map, fromX, fromZ, keys, 'leads into a wall at', x, z) break end
  end
  local angle = math.rad(hero():GetViewEulerAngelY())
  for key in keys:gmatch '.' do Player.release(key) end
  Player.frame()

  local sumX, sumZ, length = 0, 0, 0
  for frame = #steps - 7, #steps do
    local step = steps[frame] or {0, 0}
    sumX, sumZ, length = sumX + step[1], sumZ + step[2], length + math.sqrt(step[1] ^ 2 + step[2] ^ 2)
  end
  local progress = math.sqrt(sumX ^ 2 + sumZ ^ 2)
  if length > 0.1 and progress < length / 2 then
    complain(map, fromX, fromZ, keys, 'throws him back and forth at', x, z)
  elseif progress < 0.02 and shareLeft(x, z, math.sin(angle), math.cos(angle)) > 0.1 then
    complain(map, fromX, fromZ, keys, 'leaves him standing at', x, z)
  end
end

local function walk(map, fromX, fromZ, goal)
  putAt(fromX, fromZ)
  local request = classes.SceneNavRequest.CreateSceneNavRequest(goal[1], 1, goal[2], nil, nil, 0.5, 1, 1)
  classes.EventSys.AddEventNow(classes.EEventType.NavGotoPos, request)
  local finish = host.time() + 40
  local x, z, restsSince = fromX, fromZ, host.time()
  while true do
    Player.frame()
    local nowX, nowZ = place()
    if distance(nowX, nowZ, goal[1], goal[2]) < 1.5 then return end
    if distance(nowX, nowZ, x, z) > 0.3 then x, z, restsSince = nowX, nowZ, host.time() end
    if host.time() > restsSince + 1.5 or host.time() > finish then
      return complain(map, fromX, fromZ, 'on his way to', goal[1], goal[2], 'he stays at', nowX, nowZ)
    end
  end
end

-- ---- Map by map

-- The farthest towards three corners, with room around.
local function farPlaces(cells)
  local goals = {}
  for i, corner in ipairs {{1, 1}, {-1, 0.9}, {0.1, -1}} do
    local best = -math.huge
    for _, cell in ipairs(cells) do
      local far = cell[1] * corner[1] + cell[2] * corner[2]
      if far > best and #wallsAround(cell[1], cell[2]) == 0 then best, goals[i] = far, cell end
    end
  end
  return goals
end

local function try(map)
  actors.Instance.EnableAI = false
  Player.wait(1)
  local cells, beside = freeCells(), {}
  for _, cell in ipairs(cells) do
    if #wallsAround(cell[1], cell[2]) > 0 then beside[#beside + 1] = cell end
  end
  local goals = farPlaces(cells)
  local count = host.rounds == 0 and #beside or math.min(#beside, host.rounds * placesInARound)
  for i = 1, count do
    local cell = beside[(i - 1) * #beside // count + 1]
    for _, keys in ipairs(directions) do run(map, cell[1], cell[2], keys) end
    for _, goal in ipairs(goals) do walk(map, cell[1], cell[2], goal) end
  end
  Player.milestone(('%s: %d of %d places beside walls.'):format(map, count, #beside))
end

Player.reachLogin()
Player.game 'Account.PlayAlone()'
-- Without triggers nobody comes to fight.
Player.game "local yard = require('Maps').byId[9]; yard.more = {}"
for _, map in ipairs {'City', 'Yard', 'Dungeon', 'Arena'} do
  Player.game(map == 'City' and 'MapManager.EnterMap(1)' or ("require('Maps').byId[9].file = %q; MapManager.EnterMap(9)"):format(map))
  Player.wait(1)
  Player.waitUntil('the hero is there', function() return classes.WrapSys.GetProgressFromScene() == 0 and hero() end)
  try(map)
end
assert(#complaints == 0, #complaints .. ' complaints')
