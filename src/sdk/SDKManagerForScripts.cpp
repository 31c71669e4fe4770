/*
 * Gives scripts the operations they may call, each under a text name on the one type SDKManager.
 * Register runs eight offer functions, one for each subject, and they add their names and function
 * pointers to the same FacadeBuilder. A script's call then goes straight to a service, or through
 * a thin wrapper that checks the edition, asks the channel, or fills in the player's role and
 * guild zone. Registering runs none of these operations, so the edition, the platform and the
 * channel are not looked at until a call comes.
 */
#include "core/events/EventSys.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/text/TextData.h"
#include "engine/base/TypeRegistry.h"
#include "engine/device/Preferences.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/text/UiLabel.h"
#include "lua/CSCallLua.h"
#include "lua/TextTables.h"
#include "sdk/SDKManager.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/CAccMgr.h"
#include "sdk/channels/HalvernServices.h"
#include "sdk/channels/OverSeaSDKMgr.h"
#include "sdk/device/CustomiOSPlugin.h"
#include "sdk/device/Native.h"
#include "sdk/device/NativeUtils.h"
#include "sdk/device/SDKSys.h"
#include "sdk/text/DirtyMgr.h"
#include "update/Version.h"

namespace brelm {
namespace {

using FacadeBuilder = TypeBuilder<SDKManager>;
using TextArg = const std::string&;

constexpr int kNoCdKeyText = 10001500, kReleaseTaskId = 17010;
// GetPlatformIDWithoutOS gives this in every edition; GetPlatformID falls back on it.
constexpr int kOtherPlatformId = 3;

// Declared without a body, so that a value that is not a plain function pointer fails to compile.
template <auto operation>
struct OnlyInHalvern;
// R and A are read off the pointer's own type, so a signature is never written twice. For the same
// reason an overloaded function needs a cast here, or a small function around it.
template <class R, class... A, R (*operation)(A...)>
struct OnlyInHalvern<operation> {
  // Outside Halvern the operation is not even called. R() is then a value-initialised result:
  // false for a bool, 0 for an int, nothing at all for void. The parameters keep the operation's
  // own types, so a reference is passed on as a reference.
  static R call(A... arguments) { return Version::CheckIsHalvern() ? operation(arguments...) : R(); }
};
/// The operation in the Halvern edition; nothing, false or the empty text in the others.
template <auto operation>
constexpr auto inHalvern = &OnlyInHalvern<operation>::call;

template <auto operation>
struct AtChannel;
// Matches non-const member functions of SDKBaseMgr. A const method has another type, and would
// need a specialisation of its own.
template <class R, class... A, R (SDKBaseMgr::*operation)(A...)>
struct AtChannel<operation> {
  // The star is applied before the .* operator, so this first takes the channel object and then
  // calls the method on it. A virtual method still runs the channel's own override. The channel is
  // fetched at each call, so no pointer to it is kept here.
  static R call(A... arguments) { return (*SDKManager::GetSdkMgr().*operation)(arguments...); }
};
/// An operation of the edition's channel.
template <auto operation>
constexpr auto atChannel = &AtChannel<operation>::call;

// ---- The account

int halvernPlatformId() {
  // In the Halvern edition the number of the system is passed on if it is zero or more: 1 gives 1,
  // and -1 gives 3. Every other edition gives 3.
  return !Version::CheckIsHalvern() || Version::GetOSTypeNum() < 0 ? kOtherPlatformId : Version::GetOSTypeNum();
}

// The text names are what scripts depend on, and some differ from the C++ names: GetRegChannel,
// for one, runs GetHVSDKRegChannelDis. Entries without inHalvern are called in every edition, so
// adding or removing that wrapper changes what the other editions get. GetPlatform answers with a
// text, GetPlatformID with a number.
void offerAccount(FacadeBuilder& facade) {
  facade.function("SDKLogin", &SDKManager::SDKLogin)
      .function("SDKAutoLogin", &SDKManager::SDKAutoLogin)
      .function("NeedAutoLogin", &SDKManager::NeedAutoLogin)
      .function("SDKLogout", &SDKManager::SDKLogout)
      .function("SDKLogoutOnly", &SDKManager::SDKLogoutOnly)
      .function("SwitchGameAccount", &SDKManager::SwitchGameAccount)
      .function("SwitchAccount", &SDKManager::SwitchAccount)
      .function("SwitchAccountOnly", &SDKManager::SwitchAccountOnly)
      .function("ExitGame", &SDKManager::ExitGame)
      .function("QuitGame", &SDKManager::QuitGame)
      .function("GetSdkMgr", &SDKManager::GetSdkMgr)
      .function("SetUserid", &SDKManager::SetUserid)
      .function("GetUserid", &SDKManager::GetUserid)
      .function("GetLoginOpenId", &SDKManager::GetLoginOpenId)
      .function("SetChannelID", &SDKManager::SetChannelID)
      .function("GetChannelID", &SDKManager::GetChannelID)
      .function("GetPkgChannel", &SDKManager::GetPkgChannel)
      .function("GetLoginToken", inHalvern<&HVSDKMgr::GetLoginToken>)
      .function("GetRelationKey", inHalvern<&HVSDKMgr::GetRelationKey>)
      .function("GetLoginChannel", &HVSDKMgr::GetChannel)
      .function("GetRegChannel", &HVSDKMgr::GetHVSDKRegChannelDis)
      .function("GetQueryUserInfo", &HVSDKMgr::QueryUserInfo)
      .function("GetChannelFromPlatform", &SDKManager::GetChannelFromPlatform)
      .function("SetChannelFromPlatform", inHalvern<&HVSDKMgr::SetChannelFromPlatform>)
      .function("GetPlatformID", &halvernPlatformId)
      .function(
          "GetPlatformIDWithoutOS", +[] { return kOtherPlatformId; })
      .function(
          "GetPlatform", +[] { return onAndroid()  ? "1"
                                      : onIPhone() ? "2"
                                                   : "0"; })
      .function("GetOSLanguage", atChannel<&SDKBaseMgr::GetOSLanguage>)
      .function("Pay", &SDKManager::Pay)
      .function("GetPayChannel", &SDKManager::GetPayChannel);
}

// The setters go through SDKManager, while the getters of the login's values read OverSeaSDKMgr
// directly. The last two entries ask the channel only in the PLIX edition; in the others
// PLIXFeeInfo answers "CNY" and GetPLIXChannelSortId the empty text, without touching the channel.
void offerPlix(FacadeBuilder& facade) {
  facade.function("SetPLIXUserid", &SDKManager::SetPLIXUserid)
      .function("GetPLIXUserid", &OverSeaSDKMgr::GetUserid)
      .function("SetPLIXTimestamp", &SDKManager::SetPLIXTimestamp)
      .function("GetPLIXTimestamp", &OverSeaSDKMgr::GetTimestamp)
      .function("SetPLIXSign", &SDKManager::SetPLIXSign)
      .function("GetPLIXSign", &OverSeaSDKMgr::GetSign)
      .function("SetPLIXVipLevel", &SDKManager::SetPLIXVipLevel)
      .function("GetPLIXVipLevel", &OverSeaSDKMgr::PlixVIPLevel)
      .function("OnLanguageChange", &SDKManager::OnLanguageChange)
      .function("OpenAppraiseGuide", &OverSeaSDKMgr::OpenAppraiseGuide)
      .function(
          "PLIXFeeInfo",
          +[] { return Version::CheckIsPLIX() ? SDKManager::GetSdkMgr()->GetFeeInfo(OverSeaSDKMgr::kFeeKey) : "CNY"; })
      .function(
          "GetPLIXChannelSortId",
          +[] { return Version::CheckIsPLIX() ? SDKManager::GetSdkMgr()->GetChannelSortId() : ""; });
}

// Joining goes through SDKManager, which also deals with the case of no queue. Leaving, the events
// and the token concern a queue that is already there, so they go to QueueMgr directly.
void offerZones(FacadeBuilder& facade) {
  facade.function("IsNeedHvDir", &SDKManager::IsNeedHvDir)
      .function("RequestServerList", &SDKManager::RequestServerList)
      .function("GetAddr", &SDKManager::GetAddr)
      .function("AsynGetAddrByName", &SDKManager::AsynGetAddrByName)
      .function("QueueJoin", &SDKManager::QueueJoin)
      .function("QueueExit", &QueueMgr::ExitQueue)
      .function("AddJoinEvent", &QueueMgr::AddJoinEvent)
      .function("AddExitEvent", &QueueMgr::AddExitEvent)
      .function("GetQueueToken", &QueueMgr::GetQueueToken)
      .function("GetQueueLimitNum", &QueueMgr::QUEUE_LIMIT_NUM);
}

// ---- Pages and sharing

void saveScreen(float width, float height) {
  // The photo is saved from the callback, since only there is the path of the finished file known.
  // Everything that is not Android takes the iOS branch.
  SDKManager::CaptureScreen(width, height, "", [](TextArg path, const Ptr<Texture>&) {
    onAndroid() ? SDKSys::SaveToPhoto(path) : CustomiOSPlugin::SaveToPhoto(path);
  });
}

// Unlike saveScreen this uses the texture and ignores the path. The share window opens from the
// callback, so it is never shown before there is a picture.
void shareScreen(float width, float height) {
  SDKManager::CaptureScreen(width, height, "",
                            [](TextArg, const Ptr<Texture>& picture) { CSCallLua::PopShareWindow("", picture); });
}

// Having the function as a template argument leaves a plain function pointer with no state, which
// is what inHalvern can wrap. One body thus serves both Share and SendMessage.
template <auto send>
void withScriptParams(int msgType, const Ptr<ScriptTable>& params, TextArg channel) {
  // Turns the script's table into a dictionary before the call. The edition is checked outside
  // this function, so in the other editions no table is converted.
  send(msgType, BrelmTools::LuaTBToDict(params), channel);
}

void openCdKeyPage() {
  // The other editions have no such page, so the player gets a hint and the call still has a
  // visible effect.
  Version::CheckIsHalvern() ? HVSDKSecondaryMgr::OpenCdKeyUrl()
                            : CSCallLua::AddHintTips(TextData::GetText(kNoCdKeyText));
}

// GetCDNPrefix runs against the usual direction: it gives nothing in the Halvern edition and the
// prefix in all others. The first loop's names answer with an empty text, the later one's with a
// missing value, so moving a name from one list to the other changes what scripts receive.
void offerPages(FacadeBuilder& facade) {
  facade.function("GetNotices", &SDKManager::GetNotices)
      .function("OpenURL", &SDKManager::OpenURL)
      .function("OpenCdKeyUrl", &openCdKeyPage)
      .function("OpenZuvoGameCenterMainPage", &HVSDKMgr::OpenZuvoGameCenterMainPage)
      .function("OpenMiniCommunity", &HVSDKMgr::OpenMiniCommunity)
      .function(
          "GetCDNPrefix", +[] { return Version::CheckIsHalvern() ? MaybeText() : MaybeText(HVSDKMgr::GetCDNPrefix()); })
      .function("CaptureScreen", &SDKManager::CaptureScreen)
      .function("SaveScreen", &saveScreen)
      .function("GMScreenShot", &shareScreen)
      .function("LinkShare", &HVSDKMgr::LinkShare)
      .function("SocialShare", inHalvern<&withScriptParams<&HVSDKMgr::Share>>)
      .function("SocialSendMessage", inHalvern<&withScriptParams<&HVSDKMgr::SendMessage>>);

  // Pages that no edition has.
  for (const char* name :
       {"GetReportUrl", "GetZuvoGameCenterUrl", "GetCustomerServiceUrl", "GetBulterCenterUrl", "GetDeepLinkURL"})
    facade.function(name, +[] { return ""; });
  // Registered through the SDKManager functions and not through a shared lambda, so an address
  // filled in there reaches scripts too.
  facade.function("GetPrivacyUserUrl", &SDKManager::GetPrivacyUserUrl)
      .function("GetPrivacyGuideUrl", &SDKManager::GetPrivacyGuideUrl)
      .function("GetPrivacyChildrenUrl", &SDKManager::GetPrivacyChildrenUrl)
      .function("GetThirdPartyUrl", &SDKManager::GetThirdPartyUrl);
  for (const char* name : {"GetCustomerUrl", "GetPrivacyUrl", "GetCloseAccountUrl", "GetCreditUrl", "GetZuvoGiftUrl",
                           "GetTalkoraGiftUrl", "GetZuvoGamecenterPrivilegeUrl"})
    facade.function(name, +[] { return MaybeText(); });
  // These names stay registered although they do nothing, so a script can call them in every
  // edition.
  for (const char* name :
       {"OpenPrivacyUserUrl", "OpenPrivacyGuideUrl", "OpenPrivacyChildrenUrl", "OpenCloseAccountUrl", "OpenCreditUrl"})
    facade.function(name, +[] {});
}

// ---- Game centres, friends and guilds

bool comesFromGameCenter(bool isMarked, const char* app) {
  // The mark alone is enough, and then neither the channel nor the zone list is asked. Without it
  // both other conditions must hold: a privileged player whose channel is "Talkora" counts for
  // "Talkora" but not for "Zuvo".
  return isMarked || (HVSDKMgr::GetChannel() == app && ServersListMgr::Instance()->GetPlayerIsPrivilege());
}

bool isInstalled(const char* app, TextArg androidPackage) {
  // Android is asked by package name, the iPhone by the app's own name. On any other platform, and
  // outside Halvern, the answer is false and no query is made.
  return Version::CheckIsHalvern() && (onAndroid() || onIPhone()) &&
         HVSDKMgr::IsAppInstalled(onAndroid() ? androidPackage : app);
}

/// A mark that the device keeps for each account of the platform.
template <const char* prefix, int elsewhere>
struct AccountMark {
  static int get() {
    // Each account has its own key, made of the prefix and the open id: for the id "42" the red
    // dot is kept under "halvern_superPlayerRedDot_42". Outside Halvern nothing is read and the
    // fixed answer is given.
    return Version::CheckIsHalvern() ? Preferences::integer(prefix + HVSDKMgr::GetLoginOpenID()) : elsewhere;
  }
  static void set() {
    // The mark can only be set to 1; there is no way here to take it back. The open id is read at
    // this moment, so the mark belongs to whoever is logged in now.
    if (Version::CheckIsHalvern()) Preferences::set(prefix + HVSDKMgr::GetLoginOpenID(), 1);
  }
};
// Named arrays, because a string literal cannot be a template argument. The texts are part of keys
// already stored on devices, so changing one loses the marks saved under it.
constexpr char kRealNamePrefix[] = "halvern_", kRedDotPrefix[] = "halvern_superPlayerRedDot_";
using RealNameMark = AccountMark<kRealNamePrefix, 1>;
using RedDotMark = AccountMark<kRedDotPrefix, 0>;

// CheckShowApple wraps the platform test itself, so it is true only on an iPhone in the Halvern
// edition. The package names are read from ClientConfig at each call, not when the entries are
// registered. GetTaskID gives 17010 in a release build and 0 in any other.
void offerGameCenters(FacadeBuilder& facade) {
  facade.function("GetAGameCenterStatus", &HVSDKMgr::GetAGameCenterStatus)
      .function("SetAGameCenterStatus", &SDKManager::SetAGameCenterStatus)
      .function("GetBGameCenterStatus", &SDKManager::GetBGameCenterStatus)
      .function("SetBGameCenterStatus", &SDKManager::SetBGameCenterStatus)
      .function("GetGameCenterOpenId", &HVSDKMgr::GetGameCenterOpenId)
      .function("SetGameCenterOpenId", &SDKManager::SetGameCenterOpenId)
      .function("ClearGameCenterStatus", &SDKManager::ClearGameCenterStatus)
      .function(
          "IsZuvoGameCenter", +[] { return comesFromGameCenter(HVSDKMgr::Shared().m_ZuvoGameCenter, "Zuvo"); })
      .function(
          "IsTalkoraGameCenter", +[] { return comesFromGameCenter(HVSDKMgr::Shared().m_TalkoraGameCenter, "Talkora"); })
      .function(
          "IsZuvoInstalled", +[] { return isInstalled("Zuvo", ClientConfig::Shared().ZUVO_PACKAGE); })
      .function(
          "IsTalkoraInstalled", +[] { return isInstalled("Talkora", ClientConfig::Shared().TALKORA_PACKAGE); })
      .function("CheckShowTalkora", inHalvern<&HVSDKMgr::CheckShowTalkora>)
      .function("CheckShowGuest", inHalvern<&HVSDKMgr::CheckShowGuest>)
      .function("CheckShowApple", inHalvern<&onIPhone>)
      .function("GetRealNameData", &RealNameMark::get)
      .function("SaveRealNameData", &RealNameMark::set)
      .function("GetSuperPlayerRedDotData", &RedDotMark::get)
      .function("SaveSuperPlayerRedDotData", &RedDotMark::set)
      .function("ReqSuperPlayer", inHalvern<&HVSDKSecondaryMgr::ReqSuperPlayer>)
      .function("IsOutPackage", &SDKManager::IsOutPackage)
      .function("GetQueryGameID", &HVSDKSecondaryMgr::QUERY_GAME_ID)
      .function("SetCouldCollectSensitiveInfo", inHalvern<&HVSDKMgr::SetCouldCollectSensitiveInfo>)
      .function("GetTaskID", +[] { return Constants::RELEASE() ? kReleaseTaskId : 0; });
}

// The braces turn the id into a plain 64-bit number, and refuse to compile if that would narrow
// it. HVSDKMgr is given the id as text.
std::string ownRoleId() { return concat(int64_t{CAccMgr::Instance()->RID}); }
std::string guildZoneId() { return concat(CSCallLua::GetSelfGuildZoneID()); }

void createGuildGroup(TextArg guild, TextArg name, TextArg param) {
  // The player's name, the zone and the role are filled in here, so scripts need not pass them.
  // They are read at each call and follow a change of role or guild.
  HVSDKMgr::CreateGuildGroup(guild, name, CAccMgr::Instance()->Name, guildZoneId(), ownRoleId(), param);
}
void bindGuildGroup(TextArg guild, TextArg group, TextArg name, TextArg param) {
  // Guild, zone, role and group are all texts, so a swapped pair would still compile. The order
  // also differs from that of CreateGuildGroup, where the names come before the zone.
  HVSDKMgr::BindGuildGroup(guild, guildZoneId(), ownRoleId(), group, name, param);
}
void joinGuildGroup(TextArg guild, TextArg group, TextArg param) {
  HVSDKMgr::JoinGuildGroup(guild, guildZoneId(), ownRoleId(), group, param);
}
void askGuildGroupState(TextArg guild, TextArg param) { HVSDKMgr::GetGuildGroupState(guild, guildZoneId(), param); }

// Every entry here is wrapped in inHalvern. In the other editions the guild functions above
// therefore never run, and neither the role nor the zone is looked up.
void offerFriends(FacadeBuilder& facade) {
  facade.function("SocialAddFriend", inHalvern<&HVSDKMgr::AddFriend>)
      .function("GetSocialFriends", inHalvern<&HVSDKMgr::QuestFriends>)
      .function("ReqFriendList", inHalvern<&HVSDKSecondaryMgr::ReqFriendList>)
      .function("ReqFriendDataList", inHalvern<&HVSDKSecondaryMgr::ReqFriendDataList>)
      .function("CreateGuildGroup", inHalvern<&createGuildGroup>)
      .function("BindGuildGroup", inHalvern<&bindGuildGroup>)
      .function("JoinGuildGroup", inHalvern<&joinGuildGroup>)
      .function("GetGuildGroupState", inHalvern<&askGuildGroupState>)
      .function("GetGuildGroupRelation", inHalvern<&HVSDKMgr::GetGuildGroupRelation>)
      .function("UnbindGuildGroup", inHalvern<&HVSDKMgr::UnbindGuildGroup>)
      .function("SendGuildGroupMessage", inHalvern<&HVSDKMgr::SendGuildGroupMessage>)
      .function("RemindToBindGroup", inHalvern<&HVSDKMgr::RemindToBindGroup>)
      .function("GetGroupList", inHalvern<&HVSDKMgr::GetGroupList>);
}

// ---- The device

void askDefaultPermissions() {
  onAndroid() ? SDKSys::ReqDefaultPermissions() : CustomiOSPlugin::ReqDefaultPermission();
  // Sent as soon as the request call returns. Nothing here looks at what the player has granted,
  // so a listener must not take the event as proof of a permission.
  EventSys::AddEventNow(EEventType::UI_Msg_AgreeUserPrivacy);
}

bool isPermitted(PrivateType kind) {
  using enum PrivateType;
  // A kind that is missing from this table counts as not permitted, so a new PrivateType needs its
  // row here.
  constexpr std::pair<PrivateType, bool (*)()> kQuestions[] = {{Mic, &NativeUtils::MicIsOpen},
                                                               {Push, &NativeUtils::PushIsOpen},
                                                               {Phone, &NativeUtils::PhoneIsOpen},
                                                               {Storage, &NativeUtils::StorageIsOpen},
                                                               {LocalNetWork, &NativeUtils::LocalNetWorkIsOpen},
                                                               {BlueTooth, &NativeUtils::BlueToothIsOpen},
                                                               {Photo, &NativeUtils::PhotoIsOpen}};
  // The kind is compared first, so only the matching question is put to the device. For Photo six
  // comparisons fail, and then PhotoIsOpen alone is called.
  return std::ranges::any_of(kQuestions,
                             [=](const auto& question) { return question.first == kind && question.second(); });
}

void setLabelsNeedInitText(const Ptr<SceneObject>& root, bool needsInitText) {
  // Includes labels on inactive objects, which would otherwise keep the old setting when they are
  // shown later.
  for (const Ptr<UiLabel>& label : root->componentsInChildren<UiLabel>(/*inactiveToo=*/true))
    label->needsInitText = needsInitText;
}

// Away from Android GetNetWorkStatus does not measure anything; it answers LocalNetwork.
void offerDevice(FacadeBuilder& facade) {
  facade.function("CheckEmulator", &SDKManager::CheckEmulator)
      .function("GetUserAgent", &SDKManager::GetUserAgent)
      .function("GetOAID", &SDKManager::GetOAID)
      .function(
          "GetNetWorkStatus", +[] { return onAndroid() ? SDKSys::NetworkReachability() : Reachability::LocalNetwork; })
      .function("ReqDefaultPermissions", &askDefaultPermissions)
      .function("GetPrivateIsOpen", &isPermitted)
      .function("ReqPhoto", &NativeUtils::ReqPhoto)
      .function(
          "GoToAppSetting",
          +[](PrivateType kind) {
            // Push has a settings page of its own; every other kind leads to the general page of
            // the app.
            kind == PrivateType::Push ? NativeUtils::GoToPushSetting() : NativeUtils::GoToAppSetting();
          })
      .function("SetLabelNeedInitText", &setLabelsNeedInitText);
}

// The download entries ask the edition's channel, while the reports go to SDKManager, where most
// are empty bodies. TalkCheckPost answers with the four letters "null" as a text, which is not the
// same as a missing value.
void offerServices(FacadeBuilder& facade) {
  facade.function("PostCheckUpdateEvent", &SDKManager::PostCheckUpdateEvent)
      .function("PostCheckUpdateSucEvent", &SDKManager::PostCheckUpdateSucEvent)
      .function("PostStartDownload", &SDKManager::PostStartDownload)
      .function("PostDownloadUpdateFail", &SDKManager::PostDownloadUpdateFail)
      .function("PostDownloadFinish", &SDKManager::PostDownloadFinish)
      .function("InitTrevlySDK", &SDKManager::InitTrevlySDK)
      .function("SetTrevlyUserId", &SDKManager::SetTrevlyUserId)
      .function("SendVeyraEvent", &VeyraMgr::SendVeyraEvent)
      .function("SendVeyraEventByLuaTB", &VeyraMgr::SendVeyraEventByLuaTB)
      .function("CreateSkyvaneSDK", inHalvern<&NativeUtils::CreateSkyvaneSDK>)
      .function("GetConfig", inHalvern<&SkyvaneMgr::GetConfig>)
      .function(
          "TalkCheckPost", +[](const Ptr<ScriptTable>&) { return "null"; })
      .function(
          "GMCheckDirty",
          +[](TextArg label, bool needFixLabel, const DirtyMgr::Accepted& success, const DirtyMgr::Verdict& failure) {
            // The outcome reaches the script through the two callbacks; the lambda itself returns
            // nothing.
            DirtyMgr::FixTxt(label, needFixLabel, success, failure);
          })
      .function("isDownloadFinished", atChannel<&SDKBaseMgr::isDownloadFinished>)
      .function("getTotalSize", atChannel<&SDKBaseMgr::getTotalSize>)
      .function("getCurrentDlSize", atChannel<&SDKBaseMgr::getCurrentDlSize>)
      .function("openDownload", atChannel<&SDKBaseMgr::openDownload>)
      .function("closeDownload", atChannel<&SDKBaseMgr::closeDownload>)
      .function("isSmallPkg", atChannel<&SDKBaseMgr::isSmallPkg>)
      .function("downloadFullRes", atChannel<&SDKBaseMgr::downloadFullRes>);
}

}  // namespace

void SDKManager::Register() {
  FacadeBuilder facade("SDKManager");
  // All groups fill the same builder. A new group must be added to this list, or its names never
  // reach scripts.
  for (const auto offer :
       {offerAccount, offerPlix, offerZones, offerPages, offerGameCenters, offerFriends, offerDevice, offerServices})
    offer(facade);
}

}  // namespace brelm
