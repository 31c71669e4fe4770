/*
 * Passes questions and orders about buildings, areas, tasks and people on to the script systems
 * that own them. Questions go through Ask with a fallback, orders through Tell without a result.
 * The state, such as the transfer position or the person being talked to, stays in the scripts.
 */
#include "lua/calls/CityCalls.h"

#include "lua/calls/Ask.h"

namespace brelm::CSCallLua {

int GetMainCityBuildingLevel(int buildingId) {
  return Ask<i_i>("MainBuildingMgr", "GetMainCityBuildingLevel", 0, buildingId);
}
bool CheckMainCityBuildingInUpOrCreate(int buildingId) {
  return Ask<i_b>("MainBuildingMgr", "CheckMainCityBuildingInUpOrCreate", false, buildingId);
}
bool CheckBuildingAreaIsUnlockByID(int buildingId) {
  return Ask<i_b>("MainBuildingMgr", "CheckAreaIsUnlock", false, buildingId);
}
bool CheckNPCHaveBuild(int npcId) { return Ask<i_b>("MainBuildingSys", "CheckNPCHaveBuild", false, npcId); }
void InitManorBuildingInfo() { Tell<v_v>("BuildingSys", "InitHomeBuild"); }
bool ManorSys_CheckIsHaveBuild(int position) { return Ask<i_b>("BuildingSys", "CheckIsHaveBuild", false, position); }

bool CheckShowActorByAreaType(int areaType) {
  // The only check here that falls back to true. Area type 0 or -2 gives true without a call; area
  // type 3 is asked, and gives true if no answer comes.
  return areaType <= 0 || Ask<i_b>("MainBuildingMgr", "CheckShowActorByAreaType", true, areaType);
}
// Reads back what SetMainCityTransfertID has stored in the same script system.
int GetMainCityTransfertID() { return Ask<v_i>("MainBuildingSys", "GetMainCityTransfertPosID", 0); }
void SetMainCityTransfertID(int id) { Tell<i_v>("MainBuildingSys", "SetMainCityTransfertPosID", id); }

void NavNpcSuccess(int npcId, int taskId, int talkKind) {
  // Three ints in a row: their order must match the script function's, as the compiler cannot
  // check it.
  Tell<i_i_i_v>("TaskSys", "HandleNPCNavSuc", npcId, taskId, talkKind);
}
bool CheckNoNeedCamera(int taskId) { return Ask<i_b>("TaskSys", "CheckNoNeedCamera", false, taskId); }
bool CheckNpcCanShow(int npcId, int taskId) { return Ask<i_i_b>("TaskSys", "CheckNpcCanShow", false, npcId, taskId); }
void PlayNPCStory(const Ptr<Object>& parameter) { Tell<o_v>("NPCStorySys", "PlayNPCStory", parameter); }

int NpcTalkSys_GetCurrentInActionNPC() { return Ask<ltb_i>("NpcTalkSys", "GetCurrentInActorNPCID", -1); }
void NpcTalkSys_Reset() { Tell<ltb_v>("NpcTalkSys", "Reset"); }
void NPC_Reset() { Tell<v_v>("NpcMgr", "Reset"); }
void NPC_InitNpcByID(int npcId) { Tell<i_v>("NpcMgr", "InitNpcByID", npcId); }

}  // namespace brelm::CSCallLua
