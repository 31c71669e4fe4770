-- Battles that several clients compute together. The server's area comes first, then its map.
function BattleFieldSys:Enter(area, map, camp)
  WrapSys.ReqEnterFrameAsyncArea(area, {x = 0, y = 0, z = 0}, function() MapManager.EnterMap(map) end, false, nil, camp, 0)
end

-- In the ring everybody fights for himself.
function BattleFieldSys:CheckIsTeamByRid(rid) return rid == classes.CAccMgr.Instance.RID end
