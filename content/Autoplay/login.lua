-- In at the account service and into a zone of the stand-in; the link breaks and comes back; and out again.
local Player = require 'lib.Player'

Player.reachLogin()
Player.game 'AuthSys:Login("Guan Yu")'
Player.waitUntil('the zones have come', function() return Player.game 'return AuthSys.zones ~= nil' end)
local zone = classes.ServersListMgr.Instance:GetServerDataByZid(2)
Player.milestone('The account service has answered. One of the zones is ' .. zone.name .. '.')

Player.game 'AuthSys:EnterZone(2)'
Player.waitUntil('the player is in the zone', function() return Player.game 'return AuthSys.isInZone' end)
local role = classes.CAccMgr.Instance.RID
assert(role ~= 0 and classes.CNetSys.Instance.m_loginZid == 2, 'there is no role in the chosen zone')
Player.milestone('In the zone, as role ' .. role .. '.')

-- On the login screen a lost link would be the player's business; in the city it is the client's.
Player.game('Account.PlayAlone(' .. role .. '); MapManager.EnterMainCityMap()')
Player.waitUntil('the hero is in the city', function()
  return Player.isInState('MainCityState') and classes.GameActorMgr.Instance:GetHero()
end)
Player.game 'LuaEvent.Add(classes.EEventType.ReconnectDataRefresh, function() IsBack = true end)'
host.cutLinks()
Player.waitUntil('the link is lost', function() return not classes.CNetSys.CheckConnected() end)
Player.milestone 'The link is lost.'
Player.waitUntil('the link is back', function() return Player.game 'return IsBack' end, 60)
assert(classes.CAccMgr.Instance.RID == role, 'somebody else has come back')
Player.milestone 'The link is back, with the same role.'

classes.SDKManager.SDKLogout()
assert(not classes.CNetSys.CheckConnected() and not Player.game 'return AuthSys.isInZone', 'the player is still there')
Player.milestone 'Logged out.'
