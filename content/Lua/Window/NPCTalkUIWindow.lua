-- What somebody in the city has to say. For the talk the system has taken camera, steering and all other windows.
local Window = require 'UIFramework.Window'
local Talk = Window.new()

function Talk:InitView(_, npc)
  self.npc = npc
  self:SetText('close/text', 'Farewell')
  self:SetText('words', ('[E8C27A]%s:[-] %s'):format(npc.name, npc.chatContent))
end

function Talk:OnDisableView()
  Window.OnDisableView(self)
  WrapSys.NpcShowingCallBack()
  classes.EventSys.AddEventNow(classes.EEventType.EnableControllerInput, true)
  -- What waits for it may take camera and steering again, so it hears of it when the window is gone.
  classes.EventSys.AddEvent(classes.EEventType.NPC_TALK_FINISH, self.npc.ID)
end

function Talk.clicks:close()
  WrapSys.RotateBackNpc(self.npc.ID)
  self:Close()
end

return Talk
