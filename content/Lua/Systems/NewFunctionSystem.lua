-- Nothing has to be earned in this game.

function NewFunctionSystem:CheckFunctionOpenById() return true end
