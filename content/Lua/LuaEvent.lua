-- Events of the system that scripts listen to, by their numbers.

LuaEvent = {}

local listeners = {}

function LuaEvent.Add(event, listener)
  listeners[event] = listeners[event] or {}
  table.insert(listeners[event], listener)
end

function LuaEvent.Remove(event, listener)
  for i, known in ipairs(listeners[event] or {}) do
    if known == listener then return table.remove(listeners[event], i) end
  end
end

-- The system calls this for every event that a script asked it for.
function LuaEvent.HandleEvent(event, first, second)
  for _, listener in ipairs(listeners[event] or {}) do listener(first, second) end
end

return LuaEvent
