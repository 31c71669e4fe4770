-- For the step of a dungeon's entrance that is left to the scripts.

return {Execute = function() return false end}
