-- The steering is one switch for all, and who speaks last decides. Windows behind which the hero is to stand speak here:
-- he stands until the last of them lets him go, and can then be steered if all others want it by that time.
local Steering = {}

local Event, send = classes.EEventType.EnableControllerInput, classes.EventSys.AddEventNow
local holders, others, isSpeaking, isOverruled = {}, {isOn = true}, false, false

LuaEvent.Add(Event, function(isOn, lock)
  if isSpeaking then return end
  others = {isOn = isOn, lock = lock}
  isOverruled = isOn
end)

local function speak()
  isSpeaking, isOverruled = true, false
  if next(holders) then send(Event, false) else send(Event, others.isOn, others.lock) end
  isSpeaking = false
end

function Steering.Hold(window)
  holders[window] = true
  GameManager.EnableLuaEntityUpdateFunc(Steering)
  speak()
end

function Steering.Release(window)
  holders[window] = nil
  if not next(holders) then GameManager.DisableLuaEntityUpdateFunc(Steering) end
  speak()
end

-- Some switch it on whoever holds it, as the camera does that has come back from the tower.
function Steering:Update()
  if isOverruled then speak() end
end

return Steering
