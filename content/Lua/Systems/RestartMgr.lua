-- The way back to the start, after a logout or an update.

function RestartMgr.Restart(_, needLogout) classes.RestartMgr.ReStart(needLogout == true) end
-- By the name under which the system asks for it.
RestartMgr.ReStart = RestartMgr.Restart
