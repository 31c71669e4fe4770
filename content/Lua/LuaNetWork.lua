-- Answers and pushes of the server whose commands scripts have asked for. They arrive as bytes.

local pb = require 'pb'

LuaNetWork = {}

local handlers = {}

-- Also for what the server sends unasked.
function LuaNetWork.Register(command, handler)
  handlers[command] = handler
  WrapSys.RegisterLuaCMD(command)
end

function LuaNetWork.Decode(bytes) return pb.decode('brelm.SCPackage', bytes or '') end

function LuaNetWork.HandleMsg(command, sequence, errorCode, isSuccess, bytes)
  local handler = handlers[command]
  if handler then handler(isSuccess and LuaNetWork.Decode(bytes) or nil, errorCode, sequence) end
end

return LuaNetWork
