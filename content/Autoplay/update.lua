-- The stand-in offers newer resources. At its next start the client asks, fetches them, and runs on them.
local Player = require 'lib.Player'

Player.reachLogin()
assert(Player.game 'return AuthSys.edition == nil', 'the package has the new script already')
host.offerScript('1', 'Systems.AuthSys', 'AuthSys.edition = "the second"')
Player.milestone 'At the login. The stand-in has a newer script now.'

Player.game 'RestartMgr:Restart(false)'
Player.waitUntil('the player is asked', function() return host.isShown 'update_daily' end)
Player.frame()
Player.picture 'question'
Player.milestone 'The launcher asks whether to fetch it.'
-- The button that says yes.
Player.tap(817, 255)

Player.reachLogin()
assert(Player.game 'return AuthSys.edition' == 'the second', 'the old script is still running')
Player.milestone 'At the login again, on the new script.'
