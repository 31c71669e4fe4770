-- The guild's one boss.

function GuildBossSystem.GetCurBossInfo() return {level = 1, difficult = 1, chapter = 1, line = 1} end
