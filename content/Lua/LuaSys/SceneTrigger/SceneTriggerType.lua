-- The kinds of triggers and conditions that are written here rather than in the client. Their numbers are above 10000.

local Event = classes.EEventType

SceneTriggerTable = {
  -- Modules in Triggers/.
  TriggerTypes = {[10002] = 'PlayPlot', [10006] = 'Nothing'},
  -- Modules in Conditions/, each with the event at which it is tested.
  ConditionTypes = {
    [10005] = {eventType = Event.SceneTrigger_FinishTalk, luaFileName = 'FirstNumber'},
    [10019] = {eventType = Event.NPC_TALK_FINISH, luaFileName = 'FirstNumber'},
    [10020] = {eventType = Event.BossComing, luaFileName = 'Begins'},
  },
}
