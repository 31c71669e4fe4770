#pragma once

#include "core/systems/TCoreSystem.h"
#include "sdk/channels/FriendData.h"
#include "sdk/channels/SDKBaseMgr.h"

namespace engine {
class ScriptTable;
class Texture;
}  // namespace engine

namespace brelm {

// The services of the Halvern platform, as the game expects them. No SDK stands behind them in this program: nothing
// happens, no callback ever comes, and the answers are those that stand here.

struct CorvelPayparams;

/// Login, sharing, friends, guilds' chat groups and the game centres.
class HVSDKMgr {
 public:
  using Text = const std::string&;
  using Params = const OrderedMap<std::string, std::string>&;

  /// From where the player has come.
  struct State {
    bool m_TalkoraGameCenter = false, m_ZuvoGameCenter = false;
  };
  static State& Shared() { return processState<State>(); }

  static void OnLogin(Text /*loginType*/) {}
  static void OnAutoLogin() {}
  static void OnLogout() {}
  static bool NeedAutoLogin(int /*checkRet*/) { return false; }
  static bool CheckDifPlatform() { return false; }
  static bool CheckShowTalkora() { return false; }
  static bool CheckShowGuest() { return false; }
  static bool IsAppInstalled(Text /*appName*/) { return false; }
  static void QueryUserInfo() {}
  static void SetChannelFromPlatform() {}
  static void SetCouldCollectSensitiveInfo() {}
  static int GetLoginPlatID() { return 0; }
  static std::string GetLoginOpenID() { return ""; }
  static std::string GetLoginToken() { return ""; }
  static std::string GetRelationKey() { return ""; }
  static std::string GetChannel() { return ""; }
  static std::string GetPkgChannel() { return ""; }
  static std::string GetChannelFromPlatform() { return ""; }
  static std::string GetHVSDKRegChannelDis() { return ""; }

  static void Share(int /*msgType*/, Params, Text /*channel*/) {}
  static void SendMessage(int /*msgType*/, Params, Text /*channel*/) {}
  static void LinkShare(Text /*urlConfig*/) {}
  static void CaptureScreen(float /*width*/, float /*height*/, Text /*path*/,
                            const Delegate<void(Text, const Ptr<Texture>&)>&) {}
  static void AddFriend() {}
  static void QuestFriends() {}
  static void ReqNotice(const Delegate<void(const Ptr<ScriptTable>&)>&) {}

  static void OpenUrl(Text /*url*/, bool /*needEmbed*/, int /*orientation*/) {}
  static void OpenMiniCommunity() {}
  static void OpenZuvoGameCenterMainPage() {}
  static std::string GetEncodeUrl(Text /*url*/) { return ""; }
  static std::string GetCDNPrefix() { return ""; }
  static std::string GetAvaUrl() { return ""; }
  static std::string GetZuvoGiftUrl() { return ""; }
  static std::string GetTalkoraGiftUrl() { return ""; }
  static std::string GetZuvoGamecenterPrivilegeUrl() { return ""; }
  static MaybeText zuvoGamecenterUrl() { return {}; }

  static void CreateGuildGroup(Text /*guildID*/, Text /*guildName*/, Text /*roleName*/, Text /*zoneID*/,
                               Text /*roleID*/, Text /*param*/) {}
  static void BindGuildGroup(Text /*unionID*/, Text /*zoneID*/, Text /*roleID*/, Text /*groupID*/, Text /*groupName*/,
                             Text /*extraJson*/) {}
  static void JoinGuildGroup(Text /*guildID*/, Text /*zoneID*/, Text /*roleID*/, Text /*groupID*/, Text /*param*/) {}
  static void GetGuildGroupState(Text /*guildID*/, Text /*zoneID*/, Text /*param*/) {}
  static void GetGuildGroupRelation(Text /*guildID*/, Text /*param*/) {}
  static void UnbindGuildGroup(Text /*guildID*/, Text /*guildName*/, Text /*zoneID*/, Text /*roleID*/, Text /*param*/) {
  }
  static void SendGuildGroupMessage(Text /*unionID*/, int /*type*/, int /*actionReport*/, Text /*title*/, Text /*desc*/,
                                    Text /*link*/, Text /*extraJson*/) {}
  static void RemindToBindGroup(Text /*unionID*/, Text /*zoneID*/, Text /*roleID*/, Text /*roleName*/,
                                Text /*leaderOpenID*/, Text /*leaderRoleID*/, Text /*extraJson*/) {}
  static void GetGroupList() {}

  static int GetAGameCenterStatus() { return 0; }
  static int GetBGameCenterStatus() { return 0; }
  static void SetAGameCenterStatus(int) {}
  static void SetBGameCenterStatus(int) {}
  static std::string GetGameCenterOpenId() { return "999"; }
  static void SetGameCenterOpenId(Text) {}
};

class HVSDKSecondaryMgr {
 public:
  static std::string REPORT_URL() { return ""; }
  static std::string CUSTOMERSERVICE_URL() { return ""; }
  static std::string BUTLERCENTER_URL() { return ""; }
  static int QUERY_GAME_ID() { return 0; }
  static bool IsOutPackage() { return false; }
  static void ReqSuperPlayer() {}
  static void OpenCdKeyUrl() {}
  static void ReqFriendList(const Delegate<void(const List<std::string>&)>& /*success*/,
                            const Delegate<void()>& /*failure*/) {}
  static void ReqFriendDataList(const Delegate<void(const List<Ptr<FriendData>>&)>& /*success*/,
                                const Delegate<void()>& /*failure*/) {}
};

/// Settings from the cloud.
class SkyvaneMgr : public TCoreSystem<SkyvaneMgr> {
 public:
  static std::string GetConfig(const std::string& /*key*/) { return ""; }
  static int Get_GAME_ID() { return -1; }
  static std::string Get_KF_Zuvo_URL() { return ""; }
  static std::string Get_PRIVACY_Zuvo_URL() { return ""; }
  static std::string Get_PRIVACY_USER_URL() { return ""; }
  static std::string Get_PRIVACY_GUIDE_URL() { return ""; }
  static std::string Get_PRIVACY_CHILDREN_URL() { return ""; }
  static std::string Get_CLOSE_ACCOUNT_URL() { return ""; }
  static std::string Get_THIRD_PARTY_URL() { return ""; }
  static void OpenUrl(const std::string&) {}
  static void OpenPrivacyUserUrl() {}
  static void OpenPrivacyGuideUrl() {}
  static void OpenPrivacyChildrenUrl() {}
  static void OpenCloseAccountUrl() {}

  void Init() override {}
};

/// Watches the performance.
struct KPMMgr {
  static void PostStartGame() {}
  static std::string GetOAID() { return ""; }
};

/// Pages of activities.
struct VeyraMgr {
  static void SendVeyraEvent(const std::string& /*type*/, const std::string& /*params*/) {}
  static void SendVeyraEventByLuaTB(const std::string& /*type*/, const Ptr<ScriptTable>& /*params*/) {}
};

/// Reports data.
struct HQMMgr {
  static std::string GetCAID() { return ""; }
  static std::string GetDovri36() { return ""; }
};

/// Knows the zones.
struct HvDirMgr {
  static void InitHvDir() {}
  static void GetQueryTree(bool /*isRefresh*/) {}
};

/// Takes the money.
struct CorvelMgr {
  static void Pay(const Purchase&) {}
  static Ptr<CorvelPayparams> GetPayParams();
};

struct CreditMgr {
  static void OpenCreditUrl() {}
  static MaybeText GetCreditUrl() { return {}; }
};

/// The queue before a full zone.
struct QueueMgr {
  using QueueJoinQueueCallback = Delegate<void()>;
  using QueueExitQueueCallback = Delegate<void()>;

  static void JoinQueue(const std::string& /*zoneId*/, const std::string& /*queFlag*/) {}
  static void ExitQueue(bool /*needClose*/) {}
  static void AddJoinEvent(const QueueJoinQueueCallback&) {}
  static void AddExitEvent(const QueueExitQueueCallback&) {}
  static std::string GetQueueToken(int /*zid*/) { return ""; }
  static int QUEUE_LIMIT_NUM() { return 0; }
};

/// The small community.
struct SlugMgr {
  static void Init() {}
  static void OpenMiniCommunity() {}
  static void OnRelease() {}
  static void SlugSDKLog(const std::string& log) { Log::error("SlugSDK  " + log); }
};

}  // namespace brelm
