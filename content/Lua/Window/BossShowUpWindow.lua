-- The name of a chief who enters.
local Entrance = require('UIFramework.Window').new()
local names = require 'Window.Parts.Names'

function Entrance.clicks:close() end

-- This game numbers an entrance as it does its chief.
function Entrance:InitView(_, id) self:SetText('name', (names[id] or names[203]).name) end

return Entrance
