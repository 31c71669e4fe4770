-- Every card knows all its skills.

function CardSkillSys.GetSkillLevel() return 1 end
function CardSkillSys.GetSkillLevelBySite() return 1 end

-- By card: the adjustments of its skills (1) and of its damage (2), each with its stacks.
local adjustments = {[102] = {[1] = {[10201] = 1}}}

function CardSkillSys.GetSkillAdjust(cardId) return adjustments[cardId] end
