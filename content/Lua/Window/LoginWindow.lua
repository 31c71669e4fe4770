-- The way in: the account brings the zones, and a zone leads into the city.
local Login = require('UIFramework.Window').new()

local rowHeight = 70

-- The name that this device logged in with last.
local function nameFile(mode) return io.open(classes.BrApplication.persistentDataPath .. '/lastName.txt', mode) end
local function readName()
  local file = nameFile 'r'
  if not file then return end
  local name = file:read 'a'
  file:close()
  return name ~= '' and name or nil
end
local function keepName(name)
  local file = nameFile 'w'
  if not file then return end
  file:write(name)
  file:close()
end

-- There is nothing behind it.
Login.clicks.close = nil

function Login:InitView()
  local field = self:Get('field', 'UiInputField')
  field.defaultText = readName() or field.defaultText
  self:SetText('field/text', field.defaultText)
  classes.ViewChores.AddUIInputSubmitCB(self:Get('field', 'UiInputField'), function() self.clicks.logIn(self) end)
end

-- Who types nothing gets the name that the field offers.
function Login.clicks:logIn()
  local field = self:Get('field', 'UiInputField')
  local name = field.value ~= '' and field.value or field.defaultText
  keepName(name)
  AuthSys:Login(name)
end

-- To another account.
function Login.clicks:back() RestartMgr:Restart(true) end

function Login:ShowZones(zones)
  self.zones = zones
  self:SetShown('account', false)
  self:SetShown('zones', true)
  for i = 0, #zones - 1 do
    local zid = zones[i].zid
    local row = self:AddRow('rows/zone', 'zone' .. zid, i * rowHeight, function()
      self.hasChosen = true
      AuthSys:EnterZone(zid)
    end)
    self:SetText(row:find 'text', zones[i].name)
  end
end

function Login:Update()
  if AuthSys.zones and not self.zones then self:ShowZones(AuthSys.zones) end
  if self.hasChosen and AuthSys.isInZone then
    self.hasChosen = false
    MapManager.EnterMainCityMap()
  end
end

return Login
