-- What the scripts of all windows have in common. A window is a template in BrelmUI/View and a module of its name:
--
--   local Shop = require('UIFramework.Window').new()
--   function Shop:InitView(state, parameters) self:SetText('title', 'Shop') end
--   function Shop.clicks:buy() ... end     -- a click on the object "buy"; "close" closes unless told otherwise
--   return Shop
--
-- Each opening gets a table of its own, with the window's component as `csobj`.
local Window = {}
Window.__index = Window

function Window.new()
  return setmetatable({clicks = {close = Window.Close}}, Window)
end

function Window:Close() self.csobj:DisableSelf(false) end

function Window:HandleWidgetClick(widget, data)
  local click = self.clicks[widget.name]
  if click then click(self, widget, data) end
end

-- ---- Nodes, by a name or path anywhere in the window, or as they are

function Window:Node(node)
  return type(node) == 'string' and assert(self.csobj:GetTrans(node), 'there is no node ' .. node) or node
end

function Window:Get(node, component) return self:Node(node).object:component(component) end
function Window:SetText(node, text) classes.BrelmUITools.SetLabel(self:Node(node), tostring(text)) end
function Window:SetShown(node, isShown) self:Node(node).object:setActive(isShown and true or false) end
function Window:SetBar(node, amount) self.csobj:SetFillSprite(self:Node(node):find('fill'), amount) end
function Window:SetColor(node, color) classes.BaseUIViewComponent.SetColor(self:Node(node), color) end

-- A copy of a hidden row, so many units below the first. It is named as told.
function Window:AddRow(original, name, down, onClick)
  local node = self:Node(original)
  local row = node.object:clone(node.parent)
  row.name, row.transform.localPosition = name, classes.Vector3(0, -down, 0)
  row:setActive(true)
  if onClick then classes.WindowEventLister.Instance:RegisterOnClick(row, onClick) end
  return row.transform
end

-- ---- Events, for as long as the window is shown

function Window:Listen(event, listener)
  self.listeners = self.listeners or {}
  table.insert(self.listeners, {event, listener})
  LuaEvent.Add(event, listener)
end

-- A window that has one of its own calls this too.
function Window:OnDisableView()
  for _, entry in ipairs(self.listeners or {}) do LuaEvent.Remove(entry[1], entry[2]) end
  self.listeners = nil
end

return Window
