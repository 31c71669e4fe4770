-- This game has no tasks, but its people can be talked to.
local withoutCamera = 7

-- The hero has come to somebody on whom the player has tapped.
function TaskSys.HandleNPCNavSuc(npcId, _, kind)
  if kind == withoutCamera then return end
  WrapSys.LoadFullLuaTable 'ResNPCList'
  UIManager.Open('NPCTalkUIWindow', LuaTableSys.Get('ResNPCList')[npcId])
end
