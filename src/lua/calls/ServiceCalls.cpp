/*
 * Passes events and questions of the C++ side on to script functions, which are found by the name
 * of a system and of a function. Tell hands nothing back to the caller; Ask returns the script's
 * answer or the fallback written in the call. Nothing is kept here: each function is a single such
 * call, and the type in angle brackets describes what crosses over and what comes back.
 */
#include "lua/calls/ServiceCalls.h"

#include "engine/render/surfaces/Texture.h"
#include "lua/calls/Ask.h"

namespace brelm::CSCallLua {

void AuthSys_LoginDirCB(bool isSuccess) { Tell<ltb_b_v>("AuthSys", "LoginDirCB", isSuccess); }
void AuthSys_LoginToSvrSuc() { Tell<ltb_v>("AuthSys", "LoginToSvrSuc"); }
void AuthSys_LogoutCB() { Tell<ltb_v>("AuthSys", "LogoutCB"); }
void RestartMgr_Restart(bool needLogout) { Tell<ltb_b_v>("RestartMgr", "ReStart", needLogout); }
// The script takes the two in the other order: the reply first, then the number. Its signature
// ends in a truth value, which is not passed on to the caller.
void UpdatePackageSys_SetNewestVersion(int currentVersion, const Ptr<ScriptTable>& reply) {
  Tell<ltb_i_b>("UpdatePackageSys", "SetNewesetVersion", reply, currentVersion);
}

void SDKSystem_RefreshVeyraReddot(const Ptr<ScriptTable>& parameters) {
  Tell<ltb_v>("SDKSystem", "RefreshVeyraReddot", parameters);
}
void SDKSystem_ShowVeyraEntrance(const Ptr<ScriptTable>& parameters) {
  Tell<ltb_v>("SDKSystem", "EnableVeyraEntrance", parameters);
}
void SDKSystem_AddVeyraOpenfunction() { Tell<v_v>("SDKSystem", "AddVeyraOpenfunction"); }
void SDKSystem_ReqPlayerSopenid() { Tell<v_v>("SDKSystem", "ReqPlayerSopenid"); }
void PopShareWindow(const std::string& text, const Ptr<Texture>& screenshot) {
  Tell<s_tex>("SDKSystem", "PopShareWindow", text, screenshot);
}

// Without an answer the id is 0, and so is the zone below.
int GetSelfGuildID() { return Ask<v_i>("GuildSys", "GetGuildId", 0); }
int GetSelfGuildZoneID() { return Ask<v_i>("GuildSys", "GetGuildZoneID", 0); }
void SetGuildID(int gid) { Tell<i_v>("GuildSys", "CS_SetGuildID", gid); }

int SystemSetSys_GetKeyValue(const std::string& key) { return Ask<s_i>("SystemSetSys", "GetKeyValue", -1, key); }
void SystemSetSys_SetBanData(const Ptr<ScriptTable>& data, int kind) {
  Tell<ltb_i_v>("SystemSetSys", "SetBanData", data, kind);
}

void InitRankTypeMap() { Tell<v_v>("RankSys", "InitRankTypeMap"); }
// Six plain ints in a row: two that are swapped still compile, so the order here must stay that of
// the script's parameters.
void InitFightRankTypeMap(int cardId, int zone, int global, int top, int zoneLow, int zoneHigh) {
  Tell<i_i_i_i_i_i_v>("RankSys", "InitFightRankTypeMap", cardId, zone, global, top, zoneLow, zoneHigh);
}

void RequestGuideInfos() { Tell<v_v>("GameConditionalEventManager", "RequestGuideData"); }
void OpenGMGuideContent() { Tell<v_v>("GameConditionalEventManager", "OpenGMGuideContent"); }
void InitClientDataToSer() { Tell<ltb_v>("ClientSaveDataMgr", "InitClientSaveData"); }
void FriendShipSys_ResetFightData() { Tell<ltb_v>("FriendShipSys", "ResetFightData"); }
void BioAchFightInfoSys_Reset() { Tell<ltb_v>("BioAchFightInfoSys", "Reset"); }

}  // namespace brelm::CSCallLua
