-- Aiming, which Tab switches on and off: the hero's blows then turn to the nearest enemy, whose health is shown at the
-- top. The system only tells of the key. A battle that others compute too must not hear of it.
local sight = 12

local function nearestEnemy(hero)
  local enemies, here = classes.GameActorMgr.Instance:GetEnemys(hero), hero:GetPosition()
  local nearest, least = nil, sight ^ 2
  for i = 0, #enemies - 1 do
    local there = enemies[i]:GetPosition()
    local distance = (there.x - here.x) ^ 2 + (there.z - here.z) ^ 2
    if distance < least and WrapSys.GetActorHpPercent(enemies[i]) > 0 then nearest, least = enemies[i], distance end
  end
  return nearest
end

-- Gives a function to call with the hero in every frame.
return function(window)
  local isOn, hasAimed = false, false
  -- With an actor it says that he can no longer be aimed at.
  window:Listen(classes.EEventType.UpdateTarget, function(gone)
    if gone or WrapSys.GetIsLockStepServer() then return end
    isOn = not isOn
    HintSys.AddHints(isOn and 'Your blows seek the nearest enemy.' or 'Your blows go where you face.')
  end)
  return function(hero)
    local aims = isOn and not classes.AutoBattleSys.Instance.IsAutoState
    if aims or hasAimed then WrapSys.SetAIAttackTarget(hero, aims and nearestEnemy(hero) or nil) end
    hasAimed = aims
  end
end
