-- Holds when the event says that something begins, and not that it ends.

local Begins = {}

function Begins:CheckCondition(_, isOn) return isOn end

return Begins
