-- The way in, for a login window to call: first the account, which brings the zones, then one of them.

local zones = function() return classes.ServersListMgr.Instance end

-- This game's package takes everybody's word for who they are.
function AuthSys:Login(name)
  classes.EventSys.AddEventNow(classes.EEventType.PlayerLogin, name, 'debug')
end

function AuthSys:LoginDirCB()
  self.zones = zones():GetServerListData().servers
end

function AuthSys:EnterZone(zid)
  zones().CurZoneID = zid
  classes.SDKManager.QueueJoin(tostring(zid), '')
end

-- The system ends its wait for the zone only after a failure.
local waitForZone = 2
function AuthSys:LoginToSvrSuc()
  self.isInZone = true
  WrapSys.ShowNetLoading(false, waitForZone)
end

function AuthSys:LogoutCB() self.zones, self.isInZone = nil, nil end
