-- Plays the plot of its first number. This game has no dialogues, so the plot is over at once.

local PlayPlot = {}

function PlayPlot:Execute()
  classes.EventSys.AddEvent(classes.EEventType.SceneTrigger_FinishTalk, self.config.numParam[0])
  return false
end

return PlayPlot
