-- To the login, a soft restart called by a script, and to the login again.

local Player = require 'lib.Player'

Player.reachLogin()
Player.milestone 'At the login.'

Player.game 'BeforeTheRestart = true; RestartMgr:Restart(false)'
assert(classes.RestartMgr.Restarting, 'the restart has not begun')
Player.milestone 'The restart has begun.'

Player.reachLogin()
assert(Player.game 'return GameManager ~= nil and BeforeTheRestart == nil', 'the scripts have not begun anew')
Player.milestone 'At the login again, with new scripts.'
