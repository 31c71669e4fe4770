-- Events of the system that scripts listen to, by their numbers.

LuaEvent = {}

local listeners = {}

function LuaEvent.Add(event, listener)
  if not listeners[event] then
    listeners[event] = {}
    classes.EventSys.AddLuaEventHandler(event)
  end
  table.insert(listeners[event], listener)
end

function LuaEvent.Remove(event, listener)
  for i, known in ipairs(listeners[event] or {}) do
    if known == listener then return table.remove(listeners[event], i) end
  end
end

-- The system calls this for every event that it was asked for.
function LuaEvent.HandleEvent(event, first, second)
  local problems = {}
  -- They may come and go meanwhile. Each hears of it, whatever the others raise; the system gets all errors as one.
  for _, listener in ipairs({table.unpack(listeners[event] or {})}) do
    local isDone, raised = pcall(listener, first, second)
    if not isDone then table.insert(problems, tostring(raised)) end
  end
  if #problems > 0 then error(table.concat(problems, '\n'), 0) end
end

return LuaEvent
