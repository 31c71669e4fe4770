#pragma once
#include <string>

#include "Ground.h"

namespace engine {
class ScriptTable;
class Texture;
}  // namespace engine

namespace brelm {

/// Login and restart, the platform's services, the guild, settings, ranks and tutorials.
namespace CSCallLua {

// ---- Login, restart, version
/// The list of zones has come, or has not.
void AuthSys_LoginDirCB(bool isSuccess);
void AuthSys_LoginToSvrSuc();
void AuthSys_LogoutCB();
/// Starts the game anew, if told with the platform's account logged out. The scripts own this: without their function
/// nothing restarts.
void RestartMgr_Restart(bool needLogout);
/// `reply` is the server's message, as the scripts have decoded it.
void UpdatePackageSys_SetNewestVersion(int currentVersion, const Ptr<ScriptTable>& reply);

// ---- The platform
void SDKSystem_RefreshVeyraReddot(const Ptr<ScriptTable>& parameters);
void SDKSystem_ShowVeyraEntrance(const Ptr<ScriptTable>& parameters);
void SDKSystem_AddVeyraOpenfunction();
void SDKSystem_ReqPlayerSopenid();
void PopShareWindow(const std::string& text, const Ptr<Texture>& screenshot);

// ---- The guild
int GetSelfGuildID();
int GetSelfGuildZoneID();
void SetGuildID(int gid);

// ---- Settings
/// -1 without an answer.
int SystemSetSys_GetKeyValue(const std::string& key);
/// What the player is banned from: 1 pictures, 2 ranks.
void SystemSetSys_SetBanData(const Ptr<ScriptTable>& data, int kind);

// ---- The kinds of ranks that the player's cards appear in
void InitRankTypeMap();
void InitFightRankTypeMap(int cardId, int zone, int global, int top, int zoneLow, int zoneHigh);

// ---- Tutorials and what else is kept
void RequestGuideInfos();
void OpenGMGuideContent();
void InitClientDataToSer();
void FriendShipSys_ResetFightData();
void BioAchFightInfoSys_Reset();

}  // namespace CSCallLua
}  // namespace brelm
