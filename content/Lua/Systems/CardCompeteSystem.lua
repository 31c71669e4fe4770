-- The one boss room.

function CardCompeteSystem.GetCurrentBossRoomId() return 1 end
function CardCompeteSystem.GetCurrentBossId() return 203 end
