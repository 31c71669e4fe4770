-- Rows by chance: tables, trees and a map in which everything may appear that a shared battle can hold. The same number
-- draws the same content on every client.
local Rows = {}

-- ---- Chance

local state = 0

-- From 1 to the count.
local function draw(count)
  state = state * 6364136223846793005 + 1442695040888963407
  return (state >> 33) % count + 1
end
local function between(low, high) return low + draw(high - low + 1) - 1 end
local function happens(percent) return draw(100) <= percent end
local function oneOf(list) return list[draw(#list)] end
local function some(most, make)
  local list = {}
  for i = 1, draw(most + 1) - 1 do list[i] = make(i) end
  return list
end
Rows.between, Rows.happens, Rows.oneOf = between, happens, oneOf

-- Kinds that are not drawn for now: "effect 27", "trigger 31", "Attack". An entry says why it is left out.
Rows.leftOut = {}

-- One of the kinds, by name and what makes its row.
local function kindOf(family, kinds)
  while true do
    local kind = oneOf(kinds)
    if not Rows.leftOut[family .. ' ' .. kind[1]] then return kind end
  end
end

-- ---- Buffs

local firstBuff, buffCount = 7001, 40
local lastBuff = firstBuff - 1
local types, kinds = {10, 11, 17, 20, 30}, {1, 2, 3}

-- Any of the sample's or of those that were drawn already: rows that add each other would never end.
local function anyBuff()
  local sample = {9001, 9002, 9003, 9004, 9005, 9006}
  local choice = draw(#sample + lastBuff - firstBuff + 1)
  return sample[choice] or firstBuff + choice - #sample - 1
end
Rows.anyBuff = anyBuff
local function buffOrType() return happens(50) and anyBuff() or oneOf(happens(50) and types or kinds) end
local function share(low, high) return {between(low or 50, high or 800)} end
local skillKeys = {'A', 'B', 'O', 'N', 'D'}

-- What the server calls attributes: health, attack, defence, speed and so on (ResAttributeList).
local attributes = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 40, 41, 43, 50, 51, 55, 56, 60, 101}

local effects = {
  {-1, function() return {} end},
  {4, function() return {effectValue = share()} end},
  {5, function() return {effectChangeType = 1, effectValue = {1}} end},
  {6, function() return {effectChangeType = 1, effectValue = {1}} end},
  {7, function()
    local function after() return happens(40) and anyBuff() or 0 end
    return {effectChangeType = 1, effectType = {0, 0, after(), after()}, effectValue = {between(50, 400), between(0, 2)}}
  end},
  {8, function() return {} end},
  {9, function() return {effectType = {buffOrType()}} end},
  {10, function() return {} end},
  {13, function() return {effectValue = share(-300, 900)} end},
  {16, function() return {effectChangeType = 1, effectType = {happens(50) and anyBuff() or oneOf(types), between(0, 1)}, effectValue = {between(0, 2)}} end},
  {17, function() return {} end},
  {18, function() return {effectType = {between(0, 4), between(0, 1)}, effectValue = share(20, 300)} end},
  {19, function() return {effectType = {between(0, 3)}} end},
  {20, function() return {effectChangeType = 1, effectType = {anyBuff()}, effectValue = {between(0, 2)}} end},
  {21, function() return {} end},
  {22, function() return {} end},
  {23, function() return {} end},
  {24, function() return {effectValue = share(-400, 800)} end},
  {25, function() return {} end},
  {26, function() return {} end},
  {27, function() return {} end},
  {28, function() return {effectType = {oneOf {-1, -2, -3, -4, 10101, 10104, 10105, 10204, 10304, 20101, 20202}, between(0, 1)}} end},
  {30, function() return {effectChangeType = 1, effectType = {anyBuff()}, effectValue = {between(1, 3), between(0, 1)}} end},
  {37, function() return {effectType = {-1, anyBuff(), between(0, 1)}, effectValue = {between(200, 1000), between(0, 2) * 1000}} end},
  {39, function() return {effectType = {happens(30) and 0 or buffOrType(), between(0, 1)}, effectValue = share()} end},
  {40, function() return {effectType = {anyBuff()}, effectValue = share()} end},
  {41, function() return {effectChangeType = between(0, 1), effectType = {buffOrType(), between(0, 1)}, effectValue = {between(200, 3000)}} end},
  {42, function() return {effectChangeType = 1, effectType = {1}, effectValue = {10201}} end},
  {43, function() return {effectChangeType = 1, effectType = {between(1, 3)}, effectValue = {anyBuff()}} end},
  {46, function() return {effectChangeType = 1, effectType = {between(0, 1)}, effectValue = {between(-500, 500)}} end},
  {47, function()
    local isWhole = happens(50)
    return {effectChangeType = isWhole and 1 or 0, effectType = {oneOf(attributes), happens(30) and 1 or 0},
            effectValue = {isWhole and between(-50, 100) or between(-500, 800)}}
  end},
  {48, function() return {effectType = {between(0, 24), between(0, 3)}, effectCondition = between(0, 9), effectValue = share(-300, 800)} end},
  {50, function() return {screentype = between(1, 3), screenValue = {100, 100, 100, 500, 500}} end},
  {51, function()
    return happens(50) and {effectType = {1}, effectValue = {between(50, 300), 1000}}
      or {effectType = {0, 1, oneOf {1, 2, 3}}, effectValue = share(50, 300)}
  end},
  {52, function() return {effectChangeType = 1, effecttext = {oneOf(skillKeys)}, effectValue = {between(-2000, 3000)}} end},
  {53, function() return {effectType = {oneOf {10101, 10105, 20302}}} end},
  {54, function() return {effectChangeType = 1, effecttext = {oneOf(skillKeys)}, effectValue = {between(500, 3000)}} end},
  {55, function() return {effectType = {1, 0}, effectValue = share()} end},
  {56, function() return {} end},
  {57, function() return {} end},
}

local function around()
  return ('%d,%d,%d,%d'):format(between(0, 1), between(2000, 9000), between(2000, 180000), between(0, 90000))
end
local function text(low, high) return function() return {tostring(between(low, high))} end end
local function nothing() return {} end

-- What a buff waits for, with the texts of its parameters.
local conditions = {
  {2, nothing}, {3, text(0, 1)}, {4, nothing}, {5, text(0, 1)}, {6, nothing},
  {7, text(2, 5)}, {8, text(0, 3)}, {9, text(0, 3)}, {10, nothing}, {11, nothing},
  {12, function() return {tostring(anyBuff()), tostring(between(0, 2)), oneOf {'0', '1'}} end},
  {13, function() return {tostring(oneOf(types)), oneOf {'0', '1'}} end},
  {14, text(100, 900)}, {15, text(100, 900)}, {16, text(100, 900)},
  -- Of which side, where, how many, and whether their number counts.
  {17, function()
    return {tostring(between(0, 4)), around(), tostring(between(1, 3)), '0', '0', '', '', tostring(between(0, 1))}
  end},
  {18, nothing}, {19, text(500, 4000)}, {20, text(300, 3000)},
  {21, text(1, 9)}, {22, text(1, 9)}, {23, text(0, 3)},
  {24, function() return {tostring(between(1, 5)), tostring(between(1, 5))} end},
  {25, text(1, 4)}, {26, text(1, 3)},
  {27, function() return {tostring(oneOf(types))} end},
  {28, text(0, 3)}, {29, nothing}, {30, text(0, 5)}, {31, text(1, 5)},
  {32, function() return {tostring(oneOf {0, 2, 3, 5}), tostring(between(0, 1)), tostring(happens(30) and anyBuff() or 0), '1'} end},
  {33, text(2, 5)},
  {34, function() return {tostring(buffOrType()), oneOf {'0', '1'}} end},
  {37, function() return {tostring(between(500, 4000)), tostring(between(20, 300))} end},
  {38, text(0, 1)},
}

local function buff(id, effectRows)
  local row = {ID = id, name = 'Buff ' .. id, effectRate = happens(80) and 1000 or between(200, 900), buffIco = '',
               Lasttime = happens(20) and -1 or between(500, 8000), DeathRemove = between(0, 1), remark = '',
               stacktype = between(0, 7), buffpile = between(1, 4), buffkind = oneOf(kinds), bufftype = some(2, function() return oneOf(types) end),
               changetype = between(0, 3), effecttarget = {oneOf {1, 1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14}}, buffEffect = {},
               buffPool = ('%d,1,%d,3'):format(anyBuff(), anyBuff()), playershare = between(0, 1),
               areacenterType = 0, area = {centerType = happens(70) and 0 or between(0, 3000), type = between(0, 3),
                                           attr = {between(2000, 9000), between(2000, 60000)}}}
  if row.area.type == 0 and happens(50) then row.area.attr = {0, 0} end
  if happens(25) then row.interval = between(200, 2000) end
  if happens(25) then row.cooldown = between(200, 3000) end
  if happens(20) then row.effectamount = between(1, 3) end
  if happens(20) then row.buffgroup, row.buffgrouplevel, row.buffgroupstacktype = between(1, 2), between(1, 3), between(0, 4) end
  local waits = happens(50)
  if waits then
    local kind = kindOf('condition', conditions)
    row.condition = {{type = kind[1], value = kind[2]()}}
  else
    row.condition = {{type = 1}}
  end
  for i = 1, draw(3) do
    local kind = kindOf('effect', effects)
    local effect = kind[2]()
    effect.ID, effect.description, effect.effectKind, effect.lightColor = id * 100 + i, 'By chance', kind[1], ''
    effect.duration = happens(60) and -1 or between(300, 4000)
    if happens(20) then effect.intervalTime = between(200, 2000) end
    if happens(20) then effect.delayTime = between(100, 1500) end
    if happens(10) then effect.interrelatebufftime = 2 end
    effectRows[#effectRows + 1], row.buffEffect[i] = effect, effect.ID
  end
  return row
end

local function buffs(tables)
  tables.ResBuffList, tables.ResBuffEffectList = {}, {}
  lastBuff = firstBuff - 1
  for id = firstBuff, firstBuff + buffCount - 1 do
    local row = buff(id, tables.ResBuffEffectList)
    tables.ResBuffList[#tables.ResBuffList + 1] = row
    lastBuff = id
  end
end

-- ---- Blows

local function stagger()
  return {HardType = kindOf('stagger', {{0}, {1}, {2}, {3}, {4}, {5}, {6}, {7}, {8}, {9}, {12}, {13}, {14}, {15}})[1],
          HardHTime = happens(30) and between(100, 900) or 0, HardHSpeed = between(500, 8000), HardHDistance = between(0, 2500),
          HardVSpeed = between(3000, 10000), HardVFix = between(12000, 24000), HardHightMax = between(1000, 4000)}
end

-- Radius or length, and degrees, width or distance ahead.
local scopes = {
  {1, function() return between(1500, 6000), between(0, 2500) end},
  {2, function() return between(2000, 6000), between(40, 360) end},
  {3, function() return between(2000, 8000), between(800, 3000) end},
  {4, function() return 2000, 0 end}, {5, function() return between(1500, 4000), 0 end},
  {7, function() return between(2000, 6000), between(40, 200) end},
  {8, function() return 3000, 0 end}, {9, function() return 2000, 0 end}, {11, function() return 3000, 0 end},
}

local function addedBuff()
  return {id = anyBuff(), Probability = happens(60) and 1000 or between(100, 900), During = happens(70) and 0 or between(500, 5000), Time = 0}
end

local function damage(id)
  local scope = kindOf('scope', scopes)
  local first, second = scope[2]()
  local row = {ID = id, Effect = 'fx_spark', KillEffect = 'fx_spark', BoxEffect = '', Sound = {'1'}, Formula = 1,
               param = {{formula = 1, coef = {0, between(300, 2500)}}, {formula = 1, coef = {0, 0}}},
               DamageScopeType = scope[1], DamageScopeParam1 = first, DamageScopeParam2 = second,
               skillDir = between(-2, 4), threatCoef = between(0, 2000), DamageSuperArmorLevel = between(0, 4),
               PABodyDamage = between(0, 60), SkillAngerBase = between(0, 20), blockBreakProportion = between(0, 60),
               bitRideOff = 0, Adsorbent = {Type = between(0, 2), Rotate = between(0, 90), Distance = between(0, 3000), PointUpdate = between(0, 2)}}
  for _, shape in ipairs {'small', 'middle', 'large', 'collapse', 'collapseBossFloating', 'floating', 'PVP', 'floatingPVP'} do
    row[shape] = stagger()
  end
  if happens(50) then row.Buff = some(2, addedBuff) end
  if happens(20) then row.pausetime = between(50, 300) end
  if happens(20) then row.Delaytime = between(50, 600) end
  if happens(15) then row.DamageYRange = {-1000, between(500, 3000)} end
  if happens(15) then row.BackReduction, row.VSpeedReduction = between(0, 900), between(0, 900) end
  if happens(15) then row.VSpeedReductionRandom = '200,900' end
  if happens(15) then row.hitteam = 1 end
  if happens(10) then row.IsCriticalDmg = 1 end
  if happens(20) then
    row.trigger = {{Type = 1, strParam = oneOf(skillKeys), intParam = 0, Target = tostring(between(1, 8))}}
  end
  return row
end

-- Of the three heroes and the monsters. The halberdier's hook and throw stay: what is held is told apart by them.
local blows = {10101, 10102, 10103, 10104, 10105, 10107, 10201, 10202, 10203, 10204, 10205, 10207, 10301, 10302, 10303,
               10304, 10307, 20101, 20201, 20202, 20301, 20302, 20501, 199002}

-- ---- Skills

local flights = {{1}, {2}, {3}, {4}, {5}}

local function bullet(id)
  return {ID = id, bulletkind = kindOf('bullet', flights)[1], bulletflyfx = oneOf {'fx_arrow', 'fx_ball'}, bullethitfx = 'fx_spark',
          bulletendfx = '', lifttime = between(500, 4000), bulletspeed = between(4000, 18000), downspeedfix = between(0, 6000),
          shotposition = ('0,%d,%d'):format(between(800, 1800), between(0, 2500)), shotangle = ('%d,%d'):format(between(0, 90), between(-60, 60)),
          targetpoint = '0,1100,0', rotateaxis = '', targetselect = oneOf {'1,2', '2', '3', ''}, scopeType = between(0, 2),
          scopeParam = {between(4000, 16000), between(60, 9000)}, destroykind = between(0, 3), bulletcenter = between(0, 1),
          flyattackindex = between(0, 1), hitattackindex = between(0, 1), endattackindex = between(0, 1),
          flyattackinterval = between(100, 900), attackmutex = between(0, 1), difrentattackmutex = between(0, 1),
          followmode = between(0, 3), bulletRotation = between(0, 1), bulletburndelay = happens(30) and between(50, 600) or 0,
          effecttime = happens(30) and between(50, 500) or 0, bulletTag = between(0, 2), bulletTagMutex = between(0, 1),
          ratio = {{['end'] = 400, speed = between(3000, 12000)}, {['end'] = 1000, speed = between(3000, 12000)}},
          pathposition = {'0,1200,500', ('%d,%d,3500'):format(between(-4000, 4000), between(500, 4000)), '0,1200,7000'}}
end

local function volley(id)
  return {ID = id, groupmutex = between(0, 1), differtarget = between(0, 1),
          bulletID = some(3, function() return between(7001, 7008) end)}
end

-- What appears with a skill: a summon by its number (place 10), the body itself (11), somewhere (12), a stone (13).
local summons = {
  {'ball', function() return {Type = 'fx_ball', Position = 10, BoneName = '1'} end},
  {'bomber', function() return {Type = 'fx_ring', Position = 11} end},
  {'stone', function() return {Type = 'fx_ball', Position = 13} end},
}

-- When each skill is over, and when its blow falls.
local lengths = {
  [10101] = {600, 240}, [10102] = {600, 240}, [10103] = {800, 320}, [10104] = {1000, 400}, [10105] = {1200, 480},
  [10201] = {600, 240}, [10202] = {600, 240}, [10203] = {800, 320}, [10204] = {1000, 400}, [10205] = {1200, 480},
  [10301] = {600, 240}, [10302] = {600, 240}, [10303] = {800, 320}, [10304] = {1000, 400},
  [20101] = {600, 240}, [20201] = {600, 240}, [20301] = {600, 240}, [20302] = {1000, 400}, [20501] = {600, 240},
}
local skills = {10101, 10102, 10103, 10104, 10105, 10201, 10202, 10203, 10204, 10205, 10301, 10302, 10303, 10304, 20101, 20201,
                20301, 20302, 20501}

local function display(id)
  local whole, blow = lengths[id][1], lengths[id][2]
  local isMonster = id > 20000
  local row = {ID = id, HardTime = {0, whole * 3 // 5, whole}, InputTime = {whole // 5, whole}, Attack = {}}
  for i = 1, draw(3) do
    row.Attack[i] = {ID = i == 1 and id or oneOf(blows), Time = {blow, blow + between(30, 400)}, RepeatTime = between(1, 4),
                     RepeatMutex = between(0, 1), MutexGroup = between(0, 1), canstaytime = happens(20) and between(-1, 500) or 0}
  end
  if happens(40) then row.SuperArmorTime, row.SuperArmorLevel = {0, between(100, whole)}, between(1, 3) end
  if happens(40) then row.protecttime = between(100, whole) end
  if happens(40) then row.Buff = some(2, addedBuff) end
  if happens(25) then row.PositionMove = {{Type = oneOf {1, 3}, StartTime = between(0, 200), EndTime = between(200, 500)}} end
  if happens(40) then
    row.BulletID, row.BulletShotTime = {happens(50) and between(7001, 7008) or between(70001, 70004)}, {between(100, blow)}
    row.BulletShotInterval, row.BulletRepeatTimes = {between(50, 300)}, {between(0, 3)}
  end
  if happens(30) then
    local effect = kindOf('summon', summons)[2]()
    effect.Time, effect.BoneName, effect.IsRepeat, effect.disappear, effect.IsThroughResist = {blow, blow + between(300, 4000)}, effect.BoneName or '', 0, 0, 0
    row.Effect = {effect}
  end
  if happens(15) and not isMonster then row.slowframe = {startTime = blow, endTime = blow + 100, rate = 2, recovertime = 100} end
  if happens(15) and not isMonster then row.BulletTime = {{Start = blow, End = blow + 100, Last = between(100, 400)}} end
  if happens(20) then row.LocalHit = {{Starttime = 0, Endtime = whole}} end
  if happens(15) and not isMonster and not Rows.leftOut['summon minion'] then
    row.CallMinion = {{StartTime = blow, EndTime = blow + 100, IntParam = {0, between(2000, 6000), oneOf {201, 202, 205}, between(0, 180), anyBuff(), between(0, 1)},
                       StrParam = {'1', '1', ('%d,%d'):format(between(-2000, 2000), between(500, 2500))}}}
  end
  return row
end

local function each(ids, make)
  local rows = {}
  for i, id in ipairs(ids) do rows[i] = make(id) end
  return rows
end
local function from(first, last, make)
  local rows = {}
  for id = first, last do rows[#rows + 1] = make(id) end
  return rows
end

-- ---- The content of a battle

local function json(value)
  if type(value) ~= 'table' then return type(value) == 'string' and '"' .. value .. '"' or tostring(value) end
  local parts = {}
  if #value > 0 or next(value) == nil then
    for i, item in ipairs(value) do parts[i] = json(item) end
    return '[' .. table.concat(parts, ', ') .. ']'
  end
  for name, member in pairs(value) do parts[#parts + 1] = ('"%s": %s'):format(name, json(member)) end
  return '{' .. table.concat(parts, ', ') .. '}'
end

function Rows.seed(seed)
  state = seed
  for _ = 1, 8 do draw(2) end
end

-- By table, as text for `host.changeRows`.
function Rows.tables()
  local tables = {}
  buffs(tables)
  tables.ResDamageList = each(blows, damage)
  tables.ResBulletEffectList = from(7001, 7008, bullet)
  tables.ResBulleteffectgroupList = from(70001, 70004, volley)
  tables.ResSkillDisplayList = each(skills, display)
  local texts = {}
  for name, rows in pairs(tables) do texts[name] = json(rows) end
  return texts
end

return Rows
