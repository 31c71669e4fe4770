-- Fills the window: who is in the list, and what the portrait says.
local heroes = {
  {"刘备", "Liu Bei", "蜀", 75}, {"关羽", "Guan Yu", "蜀", 97}, {"张飞", "Zhang Fei", "蜀", 98},
  {"赵云", "Zhao Yun", "蜀", 96}, {"曹操", "Cao Cao", "魏", 72}, {"张辽", "Zhang Liao", "魏", 92},
  {"孙权", "Sun Quan", "吴", 67}, {"周瑜", "Zhou Yu", "吴", 71}, {"甘宁", "Gan Ning", "吴", 94},
  {"吕布", "Lü Bu", "群", 100},
}
local colors = {["蜀"] = "#3F7D4E", ["魏"] = "#3E5FA8", ["吴"] = "#B8402E", ["群"] = "#6A5A78"}

local window = {}

local function label(parent, name)
  return parent:find(name).object:component("UiLabel")
end

function window.open(object)
  local rows = object.transform:find("list/rows")
  local first = rows:child(0).object
  for _, hero in ipairs(heroes) do
    local row = first:clone(rows)
    row.name = hero[2]
    label(row.transform, "name").text = hero[1] .. "  " .. hero[2]
    label(row.transform, "sign").text = hero[3]
    label(row.transform, "might").text = "武 " .. hero[4]
    row.transform:find("seal").object:component("UiSprite").color = colors[hero[3]]
    row:setActive(true)
  end
  rows.object:component("UiGrid"):layOut()
  window.list = rows.parent.object:component("UiScrollView")
  window.list:contentChanged()
  window.greeting = label(object.transform, "greeting")
end

function window.tick(seconds)
  window.greeting.text = string.format("[FFE2A0]春眠不觉晓，\n处处闻啼鸟。[-]\nIt is [b]%.1f[/b] seconds\nsince I woke up.", seconds)
  -- Slowly down and up again, as somebody reads it.
  window.list:showPart(0, (1 - math.cos(seconds / 3)) / 2)
end

return window
