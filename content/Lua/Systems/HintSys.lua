-- Short messages to the player.
function HintSys.AddHints(text)
  if UIManager.Open then UIManager.Open('HintUIWindow', text) end
end
