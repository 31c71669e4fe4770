-- Holds when the event carries the condition's first number.

local FirstNumber = {}

function FirstNumber:CheckCondition(_, number, _, config, index)
  return number == config.condition[index].NumParam[0]
end

return FirstNumber
