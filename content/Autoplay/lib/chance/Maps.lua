-- More of what lies on a map, by chance: monsters of all types, props, and triggers with their conditions.
local Dice = require 'lib.chance.Dice'
local between, happens, oneOf, some = Dice.between, Dice.happens, Dice.oneOf, Dice.some
local Buffs = require 'lib.chance.Buffs'
local Maps = {}

-- Of the sample's and of those that are drawn below.
local firstMonster, monsterCount = 7101, 6
local function anyMonster() return oneOf {201, 202, 203, 205, firstMonster, firstMonster + 1, firstMonster + 2, firstMonster + 3} end

-- What a thing or a body is.
local bodies = {{0}, {1}, {3}, {24}, {25}, {30}, {31}, {32}, {33}, {34}, {35}, {37}, {39}, {40}, {44}, {45}, {46}, {49}, {51}, {52}}

local function monster(tables, id)
  Dice.beginWith(id)
  local like = oneOf {201, 202, 203, 205}
  table.insert(tables.ResMonsterList, {
    ID = id, name = 'Monster ' .. id, soundsID = 1, monsterAttrID = like, monsterModelResourcesID = id, quality = between(1, 5), weaponID = like,
    monsterBattleID = like == 205 and 201 or like, aiNumber = {oneOf {201, 202, 203, 205}}, Aiview = between(5000, 30000), outoffight = 40000,
    maxVigilantDis = 6000, minVigilantDis = 3000, hurtType = happens(15) and 1 or 0, BuffId = some(2, Buffs.any), team = between(0, 2)})
  local looks = {[201] = 'soldier', [202] = 'archer', [203] = 'boss', [205] = 'follower'}
  local body = happens(50) and 0 or oneOf(bodies)[1]
  -- What rolls and blows are effects.
  table.insert(tables.ResMonsterModelResourcesList, {ID = id, modelPath = (body == 33 or body == 34) and 'fx_ball' or looks[like], title = '',
                                                     shape = between(1, 3), type = body})
end

-- ---- Points

local function place(area)
  return {x = between(area[1], area[2]), y = 1, z = between(area[3], area[4])}
end
local nextPoint
local function point(type, id, area, more)
  nextPoint = nextPoint + 1
  local item = {m_pointType = type, m_uid = nextPoint, m_id = id, m_pass = -1, m_batch = -1, m_position = place(area),
                m_rotation = {x = 0, y = between(0, 3) * 90, z = 0}, m_scale = {x = 1, y = 1, z = 1}}
  for name, value in pairs(more or {}) do item[name] = value end
  return item
end

local function size() return {x = between(2, 6), y = 4, z = between(2, 6)} end
local lines = {
  {'monster', function(area)
    return point(1, anyMonster(), area, {
      m_level = between(1, 5), m_areaRedius = between(4, 20), m_visionField = between(5, 25), m_chaseField = between(10, 50),
      m_camp = happens(20) and between(1, 2) or 0, m_ifPlayShowAni = happens(20), m_isInvincible = happens(5),
      m_birthBuffInts = some(2, Buffs.any), m_isPhantom = happens(5), SlinkMonster = happens(10), m_openExempt = happens(10),
      m_exemptType = between(0, 3), m_exemptInts = {between(-1, 3)}, m_isLoopCreate = happens(5)})
  end},
  -- The first kind is also a thing to pick up.
  {'range buff', function(area) return point(oneOf {10013, 10015}, 401, area, {m_range_buffId = Buffs.any(), m_scale = size()}) end},
  {'collider', function(area)
    return point(32, between(1, 3), area, {m_scale = size(), m_trapType = between(-1, 1), m_trapAttackIntervalTime = between(0, 2), m_customInts = {201, 202}})
  end},
  {'stop', function(area) return point(53, nextPoint, area, {m_scale = size()}) end},
  {'door', function(area)
    return point(3, nextPoint, area, {m_level = between(0, 1), m_pass = between(1, 3), m_batch = 1, m_triggerType = between(0, 1),
                                      m_navMeshObstacle = happens(50), m_scale = size()})
  end},
  -- Monsters of all stages, hidden ones, things to break, and people who help.
  {'reserve', function(area)
    return point(oneOf {1, 4, 9, 10}, anyMonster(), area, {
      m_level = between(1, 5), m_pass = between(-1, 3), m_batch = between(-1, 2), m_areaRedius = between(4, 20),
      m_visionField = between(5, 25), m_chaseField = between(10, 50)})
  end},
  {'block', function(area) return point(10025, nextPoint, area, {m_scale = size()}) end},
  {'stronghold', function(area) return point(10012, nextPoint, area, {m_scale = size()}) end},
  {'mark', function(area) return point(10026, between(1, 3), area, {m_scale = size()}) end},
}

-- ---- Triggers

local function monsterAnd(...)
  local more = {...}
  return function()
    local numbers = {anyMonster()}
    for i = 1, #more, 2 do numbers[#numbers + 1] = between(more[i], more[i + 1]) end
    return numbers
  end
end
local function numbers(...)
  local limits = {...}
  return function()
    local list = {}
    for i = 1, #limits, 2 do list[#list + 1] = between(limits[i], limits[i + 1]) end
    return list
  end
end
local none = numbers()

-- Without that of the storm, as below.
local conditions = {
  {0, none}, {1, monsterAnd()}, {2, numbers(0, 3)}, {3, none, {'1;1'}}, {4, none}, {11, none}, {12, none, {'open'}}, {13, none, {'victory'}},
  {14, none, {'face'}}, {15, numbers(0, 3)}, {18, none, {'victory'}}, {19, monsterAnd()}, {20, monsterAnd()}, {21, monsterAnd(10, 90)},
  {22, numbers(-1, 1, 7001, 7020, 0, 1)}, {23, monsterAnd()}, {25, monsterAnd()}, {26, monsterAnd(0, 1)}, {27, none, {'any'}}, {28, numbers(1, 4, 2, 20)}, {29, numbers(1, 3, 1, 10)},
  {30, none}, {31, numbers(1, 5)}, {32, function() return {Buffs.any()} end}, {33, none}, {34, monsterAnd(2000, 9000)}, {35, none, {'203'}},
  {36, monsterAnd(1, 4, 0, 5, 0, 1)}, {37, function() return {anyMonster(), Buffs.any(), between(0, 2), between(0, 5)} end}, {38, monsterAnd(1, 3)}, {39, monsterAnd(1, 3)},
  {40, numbers(0, 60)}, {41, numbers(0, 1)}, {42, monsterAnd()}, {43, numbers(0, 1), {'MainCamera', 'any'}}, {44, numbers(0, 1, 0, 2)},
  {45, numbers(10101, 10105, 1, 3)}, {46, numbers(0, 2)}, {47, monsterAnd(10, 200)}, {48, numbers(10, 200)}, {49, numbers(1, 3, 10101, 10105)}, {50, numbers(1, 3)},
  {51, numbers(10, 90, 0, 1)}, {52, numbers(1, 5, 1, 3)}, {53, monsterAnd(1, 3)}, {55, numbers(1, 3)}, {10001, monsterAnd(1, 3)},
  {10005, numbers(1, 2)}, {10007, numbers(0, 9)}, {10008, numbers(0, 9)}, {10009, numbers(0, 3)}, {10019, numbers(1, 2)},
}

-- With their numbers and texts. Without the one that ends the battle, and that of the storm, whose waves the scripts of one
-- player count.
local triggers = {
  {1, numbers(2, 20, 0, 1)}, {2, function() return {between(50, 400), anyMonster(), 0} end, {'victory', '0,180,0', '16,1,64'}}, {3, numbers(0, 0, 201, 203)},
  {6, none, {'', ''}}, {7, function() return {between(0, 1), happens(80) and 1 or 0, happens(50) and 0 or anyMonster()} end},
  {10, numbers(100, 900), {'fx_ball'}}, {11, numbers(0, 0), {'MainCamera', 'MainCamera'}}, {12, numbers(1, 2)}, {13, numbers(100, 800, 100, 900)},
  {15, monsterAnd(), {''}}, {16, numbers(0, 1)}, {21, numbers(0, 1), {'face'}}, {29, function() return {0, anyMonster()} end, {'victory'}},
  {29, function() return {between(1, 3), anyMonster(), between(0, 100), 0} end, {'idle,victory,idle', '20,1,20', '18,1,16'}},
  {31, numbers(0, 1), {'open', '', 'MainCamera'}}, {32, function() return {between(0, 1), 0, happens(50) and 0 or anyMonster()} end}, {33, none}, {34, none},
  {36, numbers(0, 1)}, {37, none}, {38, numbers(0, 1)}, {39, monsterAnd(0, 3, 0, 3)}, {40, monsterAnd(0, 1)}, {41, none},
  {43, numbers(0, 1, 0, 1, 0, 2), {'MainCamera', 'any'}}, {45, none}, {48, none, {'scenebgm/fort'}}, {55, none, {'x'}}, {56, none}, {57, none, {'any'}},
  {58, monsterAnd(5, 20), {'scenebgm/fort'}}, {59, none}, {60, none}, {61, numbers(1, 4)},
  {62, numbers(-1, 1, 0, 1, 0, 1, 0, 2, 0, 500), {'', 'MainCamera', '1,0,201'}}, {62, numbers(-1, 1, 0, 1, 0, 1, 0, 2, 0, 500), {'', 'MainCamera', '2,1'}},
  {63, numbers(0, 3, 1, 5, 1, 5), {'open', '', 'MainCamera'}}, {64, none}, {65, none, {'a'}}, {66, monsterAnd()},
  {70, function() return {between(0, 1), anyMonster()} end}, {71, numbers(0, 1, 5000, 30000)}, {72, function() return {0, 0, between(1, 3), anyMonster()} end},
  {73, function() return {between(0, 1), happens(30) and 0 or anyMonster(), Buffs.any()} end}, {80, monsterAnd(0, 1, 2000, 6000, 1000, 3000)},
  {81, none}, {82, none}, {83, none}, {84, none}, {85, none, {'x'}}, {86, monsterAnd(5000, 20000, 500, 3000)}, {87, numbers(1, 4, 1, 5), {'boss'}},
  {88, numbers(0, 1)}, {89, monsterAnd(0, 1)}, {90, numbers(1, 3, 500, 3000)}, {91, monsterAnd(1, 3, 1000, 4000)}, {92, none},
  {93, numbers(1, 2)}, {94, numbers(1, 3), {'401', '', '18,1,18;22,1,12'}}, {95, none}, {96, numbers(3, 3, 2, 2)}, {97, numbers(0, 1, 0, 1), {'1'}},
  {98, function() return {between(1, 2), between(1, 2), 0} end}, {99, function() return {between(1, 10), Buffs.any()} end, {'203'}},
  {100, function() return {between(1, 10), Buffs.any()} end, {'-1'}}, {101, numbers(5, 40, 3, 5)}, {102, numbers(0, 0, 0, 1)},
  {103, numbers(1, 3, 1, 5, 1, 5), {'open', '', 'MainCamera'}}, {104, monsterAnd(), {'20,20'}}, {105, monsterAnd(1, 2, 1, 5, 0, 2)},
  {107, monsterAnd(1, 4, 1000, 4000)}, {108, numbers(1, 3)}, {109, numbers(0, 1, 201, 203), {'10,20', 'a,b'}}, {10002, numbers(1, 5)}, {10006, none},
}

-- So many times as often as the rest: shows and what waits for their end, and new monsters.
local function weigh(kinds, weights)
  for i = 1, #kinds do
    for _ = 2, weights[kinds[i][1]] or 1 do kinds[#kinds + 1] = kinds[i] end
  end
end
weigh(conditions, {[18] = 5, [19] = 3})
weigh(triggers, {[29] = 4, [91] = 4})

-- A dungeon must not move on before its players are there.
local movesOn = {[33] = true, [34] = true, [88] = true}
-- Two at a time are an error: monsters that are kept ready, and shots of the camera.
local alone = {[15] = 'monster', [62] = 'shot', [63] = 'shot', [103] = 'shot'}

local function trigger(id)
  Dice.beginWith(id)
  local kind, condition = oneOf(triggers), happens(40) and {oneOf {0, 11, 15}, numbers(0, 3)} or oneOf(conditions)
  return {ID = id, name = 'Trigger ' .. id, type = kind[1], numParam = kind[2](), strParam = kind[3] or {}, Difficulty = '',
          m_RemoveType = alone[kind[1]] and 0 or between(-1, 3), isComplete = 1,
          excuteInterval = happens(50) and between(200, 3000) or 1000, delayTriggerTime = (movesOn[kind[1]] or happens(30)) and between(1000, 3000) or 0,
          condition = {{type = condition[1], NumParam = condition[2](), StrParam = condition[3] or {}}}}
end

-- ----

-- Adds to the tables, and gives the points for a map with this free floor: from and to in x, then in z.
function Maps.draw(tables, area)
  tables.ResMonsterList, tables.ResMonsterModelResourcesList, tables.ResSceneTriggerList = {}, {}, {}
  for id = firstMonster, firstMonster + monsterCount - 1 do monster(tables, id) end
  Dice.beginWith(1)
  nextPoint = 7000
  local points = {}
  for i = 1, between(8, 20) do points[i] = (happens(30) and lines[1] or oneOf(lines))[2](area) end
  -- The last stage, to which one kind of trigger skips.
  points[#points + 1] = point(1, anyMonster(), area, {m_level = 1, m_pass = 3, m_batch = 2, m_areaRedius = 10, m_visionField = 15, m_chaseField = 30})
  local taken = {}
  for id = 7001, 7000 + between(15, 40) do
    local row = trigger(id)
    local what = alone[row.type] or id
    if taken[what] then row.type = 10006 end
    taken[what] = true
    table.insert(tables.ResSceneTriggerList, row)
    Dice.beginWith(id + 100)
    -- Where monsters gather, how often, and how many; and one kind of trigger brings the monster of its point.
    local gathers = row.type == 60 and {m_customInts = {between(1, 2), 1, between(1, 3)}, m_rendezvouToPos = place(area)} or {}
    gathers.m_isTrigger, gathers.m_triggerId, gathers.m_level = true, id, 1
    if happens(40) then gathers.m_pass, gathers.m_batch = between(1, 3), between(1, 2) end
    table.insert(points, point(row.type == 60 and 10006 or 31, (row.type == 60 or row.type == 90) and anyMonster() or -1, area, gathers))
  end
  return points
end

return Maps
