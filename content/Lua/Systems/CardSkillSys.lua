-- Every card knows all its skills.

function CardSkillSys.GetSkillLevel() return 1 end
function CardSkillSys.GetSkillLevelBySite() return 1 end
