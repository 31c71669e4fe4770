-- What the windows over a map share: the stick, whose knob follows the finger and the keys, the area that turns the view
-- meanwhile, and their fading below a window that covers them.
local reach = 60

return function(window)
  WrapSys.SetWidgetTouch(window:Node 'stick')
  window:Listen(classes.EEventType.UI_Msg_TouchAlpha, function(_, way)
    local share = math.min(1, reach / math.max(1, math.sqrt(way.x ^ 2 + way.y ^ 2)))
    window:Node('knob').localPosition = classes.Vector3(way.x * share, way.y * share, 0)
  end)
  -- Only then: else it would keep touches from whoever stands on the map.
  window:Listen(classes.EEventType.UI_Msg_OpenDragNot, function(isHeld) window:SetShown('lookAround', isHeld) end)
  window.csobj:AddDynamicTweens {window.csobj.object:component 'TweenAlpha'}
end
