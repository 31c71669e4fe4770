#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/compete/CompetePlay.h"
#include "engine/script/Lenient.h"
#include "lua/interface/Families.h"

namespace brelm {
namespace {

/// What the battle window asks of the boss room, the clash and the guard's gauge. There are no instances.
struct BattleWrapSys {
  BattleWrapSys() = delete;
};

/// A script that keeps the list sees it change.
template <auto list>
Value liveRoomList() {
  const CardCompeteTeamMgr& room = *CardCompeteTeamMgr::Instance();
  return make<SharedList<int64_t>>(&room, (room.*list)());
}

}  // namespace

void registerBattleWrapSys() {
  TypeBuilder<BattleWrapSys>("BattleWrapSys")
      .facet(make<Lenient>())
      .function("CardCompeteTeamMgr_GetFightState", forwarded<&CardCompeteTeamMgr::GetFightState>)
      .function("CardCompeteTeamMgr_GetAllPlayerRid", &liveRoomList<&CardCompeteTeamMgr::GetAllPlayerRid>)
      .function("CardCompeteTeamMgr_GetResultData", &liveRoomList<&CardCompeteTeamMgr::GetResultData>)
      .function("CardCompeteTeamMgr_GetBossOwnerRid", forwarded<&CardCompeteTeamMgr::GetBossOwnerRid>)
      .function("CardCompeteTeamMgr_GetOwnerBuffAdd", forwarded<&CardCompeteTeamMgr::GetOwnerBuffAdd>)
      .function("CardCompeteTeamMgr_GetCurTargetRid", forwarded<&CardCompeteTeamMgr::GetCurTargetRid>)
      .function("CardCompeteTeamMgr_GetCombineRid", forwarded<&CardCompeteTeamMgr::GetCombineRid>)
      .function("CardCompeteTeamMgr_CheckIsCombineTarget", forwarded<&CardCompeteTeamMgr::CheckIsCombineTarget>)
      .function("CardCompeteTeamMgr_IsSameGuild", forwarded<&CardCompeteTeamMgr::IsSameGuild>)
      .function("CardCompeteTeamMgr_IsEliminate", forwarded<&CardCompeteTeamMgr::IsEliminate>)
      .function("CardCompeteTeamMgr_HasPickedBox", forwarded<&CardCompeteTeamMgr::HasPickedBox>)
      .function("CardCompeteTeamMgr_RebirthCount", forwarded<&CardCompeteTeamMgr::RebirthCount>)
      .function("CardCompeteTeamMgr_SendBossRoomOperation", forwarded<&CardCompeteTeamMgr::SendBossRoomOperation>)
      .function("CardCompeteTeamMgr_SendBossRoomPickUpBox", forwarded<&CardCompeteTeamMgr::SendBossRoomPickUpBox>)
      .function("CardCompeteTeamMgr_SendRebirthPlayer", forwarded<&CardCompeteTeamMgr::SendRebirthPlayer>)
      .function("CompetePlay_state", forwarded<&CompetePlay::m_state>)
      .function("CompetePlay_playerValue", forwarded<&CompetePlay::m_playerValue>)
      .function("CompetePlay_monsterValue", forwarded<&CompetePlay::m_monsterValue>)
      .function("CompetePlay_AddPlayerValue", forwarded<&CompetePlay::AddPlayerValue>)
      .function(
          "ActorAttributeComponent_GetBlockRage",
          +[](const Ptr<SceneActor>& actor) { return actor->attributeComponent->GetBlockRage(); })
      .function(
          "ActorAttributeComponent_IsRecoveringBlock",
          +[](const Ptr<SceneActor>& actor) { return actor->attributeComponent->IsRecoveringBlock(); });
}

}  // namespace brelm
