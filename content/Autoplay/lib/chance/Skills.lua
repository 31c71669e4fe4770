-- Skills by chance: when they hit whom and how, what they shoot and summon. Their keys and clips stay those of the sample.
local Dice = require 'lib.chance.Dice'
local draw, between, happens, oneOf, some = Dice.draw, Dice.between, Dice.happens, Dice.oneOf, Dice.some
local Buffs = require 'lib.chance.Buffs'
local Skills = {}

-- ---- Blows

local function stagger()
  return {HardType = oneOf({{0}, {1}, {2}, {3}, {4}, {5}, {6}, {7}, {8}, {9}, {12}, {13}, {14}, {15}})[1],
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
  return {id = Buffs.any(), Probability = happens(60) and 1000 or between(100, 900), During = happens(70) and 0 or between(500, 5000), Time = 0}
end

local function damage(id)
  local scope = oneOf(scopes)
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
    row.trigger = {{Type = 1, strParam = oneOf {'A', 'B', 'O', 'N', 'D'}, intParam = 0, Target = tostring(between(1, 8))}}
  end
  return row
end

-- Of the three heroes and the monsters. The halberdier's hook and throw stay: what is held is told apart by them.
local blows = {10101, 10102, 10103, 10104, 10105, 10107, 10201, 10202, 10203, 10204, 10205, 10207, 10301, 10302, 10303,
               10304, 10307, 20101, 20201, 20202, 20301, 20302, 20501, 199002}

-- ---- Skills

local flights = {{1}, {2}, {3}, {4}, {5}}

local function bullet(id)
  return {ID = id, bulletkind = oneOf(flights)[1], bulletflyfx = oneOf {'fx_arrow', 'fx_ball'}, bullethitfx = 'fx_spark',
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
    local effect = oneOf(summons)[2]()
    effect.Time, effect.BoneName, effect.IsRepeat, effect.disappear, effect.IsThroughResist = {blow, blow + between(300, 4000)}, effect.BoneName or '', 0, 0, 0
    row.Effect = {effect}
  end
  if happens(15) and not isMonster then row.slowframe = {startTime = blow, endTime = blow + 100, rate = 2, recovertime = 100} end
  if happens(15) and not isMonster then row.BulletTime = {{Start = blow, End = blow + 100, Last = between(100, 400)}} end
  if happens(20) then row.LocalHit = {{Starttime = 0, Endtime = whole}} end
  if happens(15) and not isMonster then
    row.CallMinion = {{StartTime = blow, EndTime = blow + 100, IntParam = {0, between(2000, 6000), oneOf {201, 202, 205}, between(0, 180), Buffs.any(), between(0, 1)},
                       StrParam = {'1', '1', ('%d,%d'):format(between(-2000, 2000), between(500, 2500))}}}
  end
  return row
end

local function each(ids, make)
  local rows = {}
  for i, id in ipairs(ids) do
    Dice.beginWith(id)
    rows[i] = make(id)
  end
  return rows
end
local function from(first, last, make)
  local rows = {}
  for id = first, last do
    Dice.beginWith(id)
    rows[#rows + 1] = make(id)
  end
  return rows
end

function Skills.draw(tables)
  tables.ResDamageList = each(blows, damage)
  tables.ResBulletEffectList = from(7001, 7008, bullet)
  tables.ResBulleteffectgroupList = from(70001, 70004, volley)
  tables.ResSkillDisplayList = each(skills, display)
end

return Skills
