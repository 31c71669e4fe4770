-- Buffs by chance: every kind of effect and condition, and all ways to last, stack and spread.
local Dice = require 'lib.chance.Dice'
local draw, between, happens, oneOf, some = Dice.draw, Dice.between, Dice.happens, Dice.oneOf, Dice.some
local Buffs = {}

local firstBuff, buffCount = 7001, 40
local lastBuff = firstBuff - 1
local types, kinds = {10, 11, 17, 20, 30}, {1, 2, 3}

-- Any of the sample's or of those that were drawn already: rows that add each other would never end.
local function anyBuff()
  local sample = {9001, 9002, 9003, 9004, 9005, 9006}
  local choice = draw(#sample + lastBuff - firstBuff + 1)
  return sample[choice] or firstBuff + choice - #sample - 1
end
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
  Dice.beginWith(id)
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
  if happens(50) then
    local kind = oneOf(conditions)
    row.condition = {{type = kind[1], value = kind[2]()}}
  else
    row.condition = {{type = 1}}
  end
  for i = 1, draw(3) do
    local kind = oneOf(effects)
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

function Buffs.draw(tables)
  tables.ResBuffList, tables.ResBuffEffectList = {}, {}
  lastBuff = firstBuff - 1
  for id = firstBuff, firstBuff + buffCount - 1 do
    local row = buff(id, tables.ResBuffEffectList)
    tables.ResBuffList[#tables.ResBuffList + 1] = row
    lastBuff = id
  end
end

Buffs.any = anyBuff

return Buffs
