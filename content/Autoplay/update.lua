-- The stand-in offers a newer script, table and bundle. At its next start the client asks, fetches them, and runs on them.
local Player = require 'lib.Player'
local greeting = 11041417

-- What the three show, in the city.
local function content()
  Player.reachLogin()
  Player.game 'Account.PlayAlone(); MapManager.EnterMainCityMap()'
  Player.waitUntil('the hero is in the city', function()
    return Player.isInState('MainCityState') and classes.GameActorMgr.Instance:GetHero() and classes.WrapSys.GetProgressFromScene() == 0
  end)
  Player.wait(0.5)
  return ('%s script, the text "%s", %s'):format(Player.game 'return Edition or "the first"', classes.TextData.GetText(greeting),
                                                  host.isShown 'watchtower' and 'a watchtower' or 'no tower')
end

local before = content()
Player.milestone('As installed: ' .. before .. '.')
assert(not before:find('second') and not before:find('Chronicle') and before:find('no tower'), 'the package is the new one already')

host.changeScript('Systems.WorldEventSys', 'Edition = "the second"; function WorldEventSys:GetSeasonID() return 1 end')
host.changeRows('ResTextList', ('- {ID: %d, text: Chronicle}'):format(greeting))
host.changeAsset('city', 'City.scene', 'objects:\n',
                 'objects:\n  - {object: watchtower, pos: [24, 1, 30], components: [{MeshRenderer: {mesh: $tower.mesh, material: $scenery.mat}}]}\n')
host.offerChanges '1'

Player.game 'RestartMgr:Restart(false)'
Player.waitUntil('the player is asked', function() return host.isShown 'update_daily' end)
Player.frame()
Player.picture 'question'
Player.milestone 'The launcher asks whether to fetch the update.'
-- The button that says yes.
Player.tap(817, 255)

local after = content()
Player.milestone('After the update: ' .. after .. '.')
assert(after == 'the second script, the text "Chronicle", a watchtower', 'something old is still running')
