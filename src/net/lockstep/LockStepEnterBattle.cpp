#include "net/lockstep/LockStepEnterBattle.h"

#include "battle/teams/BattleContextMgr.h"
#include "core/logging/FileLog.h"
#include "core/time/LockStep.h"
#include "lua/calls/PvpCalls.h"
#include "net/lockstep/LockStepManager.h"
#include "schema/enums/AreaType.h"
#include "schema/tables/battle_modes.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

constexpr int kDuelAreaType = 7;
/// The duel's row among the places where areas begin.
constexpr int kDuelPlaces = 17;

}  // namespace

void LockStepEnterBattle::_OnEnterScene(const Ptr<Object>&, const Ptr<Object>&) {
  if (!LockStep::IsOn()) return;
  m_EnterFinish = true;
  FileLog::Push("Enter Scene Finish");
}

void LockStepEnterBattle::ReceiveBattlePlayerInfo(const Ptr<SCPackage>& msg) {
  if (!msg || !msg->body || !msg->body->areaEnterPush) return;
  const SCAreaEnterPush& area = *msg->body->areaEnterPush;
  LockStepManager& battle = *LockStepManager::Instance();
  battle.m_areaType = area.area_type;
  battle.m_areaId = static_cast<int>(area.area_id);
  battle.m_voiceTeam = area.team;
  battle.m_createTime = area.create_time;
}

bool LockStepEnterBattle::AddPlayer(const Ptr<AreaDetailInfo>& info) {
  if (!info || info->rid == 0) return false;
  LockStep::Log(info->rid, " AddPlayer idx:", info->role_idx);
  FileLog::Push("AddPlayer:", info->listen_ip, info->listen_port, info->rid, info->role_idx, info->name);
  BattleContextMgr::Instance()->AddPlayerNetData(info);
  LockStepManager::Instance()->PlayerIndex()[info->role_idx] = info->rid;
  return true;
}

void LockStepEnterBattle::InitPosByRid(const Ptr<AreaDetailInfo>& info) {
  if (LockStepManager::Instance()->m_areaType != kDuelAreaType) return;
  const int side = CSCallLua::BattlePK1V1Sys_GetColorByRid(info->rid) == 1 ? 1 : 2;
  const auto places = TableLoader::Instance()->GetEntry<ResAreaTransPosList>(ResAreaTransPosID(kDuelPlaces, 1, side));
  const auto place =
      places ? TableLoader::Instance()->GetEntry<ResPlayPosLibList>(ResPlayPosLibID(places->poslib, 1)) : nullptr;
  if (!place) return;
  constexpr auto kUnit = static_cast<int>(VIntConst::Precision);
  info->pos = GetPosString(place->pos_x / kUnit, place->pos_y / kUnit, place->pos_z / kUnit, 0);
}

std::string LockStepEnterBattle::GetPosString(int x, int y, int z, int w) {
  return concat(VInt(x).i, ";", VInt(y).i, ";", VInt(z).i, ";", VInt(w).i);
}

}  // namespace brelm
