-- Data tables that only scripts read. The system hands over their bytes, part by part.

local pb = require 'pb'

LuaTableSys = {}

local rows = {}

-- The rows of a table, by their key.
function LuaTableSys.Get(name)
  rows[name] = rows[name] or {}
  return rows[name]
end

function LuaTableSys.Clear() rows = {} end

function LuaTableSys.PreLoadGameTable() end

classes.CLuaSystemManager.InitLuaTableDecodeFunc(function(bytes, name)
  local known = LuaTableSys.Get(name)
  for _, row in ipairs(pb.decode('brelm_resource.' .. name, bytes).list) do
    -- Rows with a key of several members are only counted.
    known[type(row.ID) == 'number' and row.ID or #known + 1] = row
  end
end)

return LuaTableSys
