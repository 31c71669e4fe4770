-- Behaviour trees by chance, in place of those of the sample's monsters: checks before deeds, in any order.
local Dice = require 'lib.chance.Dice'
local between, happens, oneOf, some = Dice.between, Dice.happens, Dice.oneOf, Dice.some
local Buffs = require 'lib.chance.Buffs'
local Trees = {}

local operations = {'LessThan', 'LessThanOrEqualTo', 'EqualTo', 'NotEqualTo', 'GreaterThanOrEqualTo', 'GreaterThan'}
local whom = {'Self', 'Player', 'NPC', 'Closest', 'Enemy', 'BuffID', 'MonsterID', 'Friend_Closest', 'Friend_HP_Lowest', 'Friend_HP_Highst'}
local targets = {'None', 'Player', 'MonsterID', 'Building', 'Elite', 'Monster', 'AutoLock', 'SelfHero', 'TeamLeaderTarget'}
local states = {'Idle', 'Move', 'Skill', 'Damage', 'Dead', 'UnControl', 'Block', 'RollUp'}
local clips = {'idle', 'stand', 'victory', 'attack1', 'skill1'}
local function share() return between(1, 9) / 10 end

-- Each with the text of its parameters.
local checks = {
  {'CheckDisToTarget', function() return ('targetType: %s, distance: %d, operation: %s'):format(oneOf(targets), between(2, 15), oneOf(operations)) end},
  {'CheckHPRatio', function() return ('targetType: %s, monsterID: 201, percent: %g, operation: %s'):format(oneOf(whom), share(), oneOf(operations)) end},
  {'CheckHasBuff', function() return ('targetType: %s, targetID: 201, buffID: %d'):format(oneOf(whom), Buffs.any()) end},
  {'CheckBeHitTimes', function() return ('beHitTimes: %d, limitTime: %d'):format(between(1, 4), between(1, 8)) end},
  {'CheckHasScopeAndHpActor', function()
    return ('Radius: %d, HpLimit: %g, operation: %s, chooseFriend: %s, SetTarget: %s'):format(between(3, 15), share(), oneOf(operations), happens(50), happens(50))
  end},
  {'SearchHasTargetObject', function() return ('targetType: %s, TargetID: 201, Radius: %d, operation: %s'):format(oneOf(targets), between(3, 15), oneOf(operations)) end},
  {'CheckTargetIsDead', function() return 'monsterID: 201' end},
  {'CheckTargetActorState', function() return 'stateType: ' .. oneOf(states) end},
  {'CheckCampActorNum', function()
    return ('campType: %s, number: %d, operation: %s'):format(oneOf {'RedCamp', 'GreenCamp', 'DragonCamp', 'WhiteCamp'}, between(0, 5), oneOf(operations))
  end},
  {'CheckHeroJoinAttack', function() return 'checkTime: ' .. between(1, 6) end},
  {'HasSign', function() return 'sign: ' .. between(1, 3) end},
  {'CanRollUp', function() return 'interval: ' .. between(1, 4) end},
  {'CanBlock', function() return 'distance: ' .. between(2, 8) end},
  {'CanScatter', function() return '' end}, {'HasTarget', function() return '' end}, {'CheckScoreValue', function() return '' end},
  {'CheckWillOutOfFight', function() return '' end}, {'CanActive', function() return '' end}, {'IsNeedPatrol', function() return '' end},
  {'IsNeedPath', function() return '' end},
  {'Hitjudgment', function() return 'comboBegin: ' .. oneOf {20101, 20201, 20301} end},
  {'IsTalking', function() return 'checkValue: ' .. tostring(happens(50)) end},
  {'CanFollowPlayer', function() return 'maxFollowDis: ' .. between(2, 9) end},
  {'HasTriggerEnter', function() return ('activeTimes: %d, triggerType: %s'):format(between(1, 4), oneOf {'Player', 'Friend', 'Enemy', 'EveryOne'}) end},
}

local function attack()
  local key = between(1, 3)
  return ('Sequence: {children: [{CanAttack: {key: "%d", needCheckLimit: %s, attackWeight: %g}}, {Attack: {singleKey: "%d", canRotate: %s, moveDistance: %d}}]}')
    :format(key, happens(30), share(), key, happens(50), between(0, 2))
end

local deeds = {
  {'Attack', attack}, {'Attack', attack}, {'Attack', attack},
  {'Peerless', function() return 'Attack: {singleKey: D}' end},
  {'ChaseTarget', function()
    return ('Sequence: {children: [{CanChaseTarget: {compareDistance: %d, needCheckLimit: %s}}, {ChaseTarget: {stopDistance: %d}}]}')
      :format(between(1, 4), happens(50), between(0, 3))
  end},
  {'MoveToTarget', function() return ('MoveToTarget: {offsetX: %d, offsetY: %d}'):format(between(-3, 3), between(-3, 3)) end},
  {'RunAway', function() return ('RunAway: {keepDistance: %d}'):format(between(3, 8)) end},
  {'Vigilant', function() return ('Vigilant: {needCheckLimit: %s, forwardTime: 0.5, backwardTime: 0.6, LRTime: 1}'):format(happens(50)) end},
  {'Block', function() return ('Block: {minStayTime: %d, maxStayTime: 3, vigilant: %s}'):format(between(1, 2), happens(50)) end},
  {'Scatter', function() return 'Scatter' end}, {'FollowCardEnter', function() return 'FollowCardEnter' end},
  {'HandlePatrol', function() return 'HandlePatrol' end}, {'HandlePath', function() return 'HandlePath' end},
  {'OutOfFight', function() return 'OutOfFight' end}, {'ReSetActivePos', function() return 'ReSetActivePos' end},
  {'Active', function() return 'Active' end}, {'RecoverState', function() return 'RecoverState' end},
  {'FollowPlayer', function() return ('FollowPlayer: {maxFollowIdleDis: %d, followType: %s}'):format(between(1, 6), oneOf {'None', 'TeamLeader'}) end},
  {'SetAIState', function()
    return 'SetAIState: {state: ' .. oneOf {'AS_Vigilant', 'AS_Chasing', 'AS_Patrol', 'AS_FollowHero', 'AS_Scatter', 'AS_StandBy'} .. '}'
  end},
  {'PetAction', function() return 'PetAction: {actionType: ' .. oneOf {'RunAwawPet', 'PatrolNpc', 'TouchPet'} .. '}' end},
  {'Talk', function() return 'Talk: {talkType: ' .. between(1, 2) .. ', chineseID: 1001, stayTime: 2}' end},
  {'Combo', function() return 'Attack: {tableKey: ["1", "2", "1"], canRotate: true}' end},
  {'Chain', function() return 'Attack: {canRotate: true}' end},
  {'Random', function() return 'ReturnRandomSelect: {weightList: [1, 2], children: [{Attack: {singleKey: "1"}}, RollUp]}' end},
  {'Aim', function()
    return ('Sequence: {children: [{CanAttack: {key: "1", attackType: %s}}, {Attack: {singleKey: "1"}}]}')
      :format(oneOf {'Distance', 'Ballista', 'NoNeedTarget'})
  end},
  {'RollUp', function() return 'RollUp' end},
  {'Duck', function() return ('Duck: {OffsetAngle: %d}'):format(between(0, 180)) end},
  {'SetIdleState', function() return ('SetIdleState: {m_stayTime: %d}'):format(between(0, 2)) end},
  {'PlayAnimator', function() return ('PlayAnimator: {ActionName: %s}'):format(oneOf(clips)) end},
  {'RandomTimePlayStandbyAnim', function() return 'RandomTimePlayStandbyAnim' end},
  {'PerformSoldiers', function() return ('PerformSoldiers: {leaderAnim: %s, soldierIDs: [201, 202], soldierAnim: [%s, idle]}'):format(oneOf(clips), oneOf(clips)) end},
  {'AddOrRemoveBuff', function() return ('AddOrRemoveBuff: {IsAdd: %s, buffID: %d}'):format(happens(70), Buffs.any()) end},
  {'AddSign', function() return ('AddSign: {addSign: %d, stayTime: %d}'):format(between(1, 3), between(1, 5)) end},
  {'BroadcastSign', function()
    return ('BroadcastSign: {scopeType: Circle, targetType: %s, sign: %d, existTime: %d, paramX: %d}')
      :format(oneOf {'BTT_Self', 'BTT_Enemy', 'BTT_Friends', 'BTT_AllCreature'}, between(1, 3), between(1000, 4000), between(3000, 12000))
  end},
  {'Shout', function() return ('Shout: {shoutDistance: %d}'):format(between(3, 15)) end},
  {'SearchTarget', function() return ('SearchTarget: {m_targetType: %s, m_monsterID: 201, m_forceToRefresh: %s}'):format(oneOf(targets), happens(50)) end},
}

local function tree(number)
  Dice.beginWith(number)
  local lines = {
    'asset: BehaviorTree', 'tree: by chance ' .. number, 'variables:',
    '  SharedFloat: {CanAttackRadius: 3.5, ReadyAttackRadius: 7, NoticeRadius: 20, CanfightminRadius: 3.5, CanfightmaxRadius: 6}',
    'root:', '  Selector:', '    children:', '      - TreeReference: {tree: home}', '      - Sequence:', '          children:',
    '            - CompareAiState: {compareTo: AS_Chasing}', '            - SearchTarget', '            - Selector:', '                children:'}
  for _ = 1, between(3, 8) do
    local steps = some(2, function()
      local check = oneOf(checks)
      local parameters = check[2]()
      return parameters == '' and check[1] or ('{%s: {%s}}'):format(check[1], parameters)
    end)
    local deed = oneOf(deeds)[2]()
    steps[#steps + 1] = deed:find(':') and '{' .. deed .. '}' or deed
    lines[#lines + 1] = ('                  - Sequence: {children: [%s]}'):format(table.concat(steps, ', '))
  end
  lines[#lines + 1] = '                  - Sequence: {children: [{CanChaseTarget: {compareDistance: 2}}, ChaseTarget]}'
  lines[#lines + 1] = '                  - Sequence: {children: [SetIdleState, LookAtTarget]}'
  lines[#lines + 1] = '      - TreeReference: {tree: watch}\n'
  return table.concat(lines, '\n')
end

function Trees.draw()
  for _, number in ipairs {201, 202, 203} do
    host.replaceAsset('trees', ('Assets/Morva/Resources/BehaviorTree/%d.asset'):format(number), tree(number))
  end
end

return Trees
