#include "core/files/JsonMgr.h"
#include "core/settings/ClientConfig.h"
#include "engine/data/Json.h"
#include "engine/device/DeviceActions.h"
#include "engine/device/Preferences.h"
#include "lua/CLuaSys.h"
#include "net/WWWRequest.h"
#include "sdk/SDKManager.h"
#include "sdk/account/CAccMgr.h"
#include "sdk/channels/HalvernServices.h"
#include "sdk/channels/QVSDKMgr.h"
#include "sdk/device/Native.h"
#include "sdk/device/NativeUtils.h"
#include "update/Version.h"

namespace brelm {
namespace {

constexpr char kEmulatorKey[] = "CheckEmulator", kEmbedsOnEmulatorKey[] = "CheckHvxEmulator";
constexpr int kNoticeSeconds = 10;
constexpr const char* kNoticeMembers[] = {"id",   "rank",  "title",   "timeBegin", "timeEnd",
                                          "type", "state", "context", "ispop"};

bool isForChannel(const Json& notice, const std::string& channel) {
  const std::string channels = JsonMgr::GetStrValue(notice, "channelIDs");
  return channel.empty() || channels.empty() || std::ranges::count(splitText(channels, "_"), channel);
}

Ptr<ScriptTable> noticeTable(const Json& notices, const std::string& channel) {
  const Ptr<ScriptTable> table = CLuaSys::Instance()->NewLuaTable();
  for (int i = 0; i < notices.items().count(); ++i) {
    if (!isForChannel(notices[i], channel)) continue;
    const Ptr<ScriptTable> notice = CLuaSys::Instance()->NewLuaTable();
    for (const char* member : kNoticeMembers) notice->set(member, notices[i][std::string_view(member)].plainText());
    table->set(i + 1, notice);
  }
  return table;
}

/// Some emulators cannot show a page inside the game.
bool mayEmbedPages() {
  if (!SDKManager::CheckEmulator()) return true;
  if (!Preferences::has(kEmbedsOnEmulatorKey)) Preferences::set(kEmbedsOnEmulatorKey, 0);
  return Preferences::integer(kEmbedsOnEmulatorKey) != 0;
}

}  // namespace

void SDKManager::GetNotices(const Delegate<void(const Ptr<ScriptTable>&)>& callback) {
  if (Version::CheckIsHalvern()) return HVSDKMgr::ReqNotice(callback);
  const auto answered = [callback](Text reply) {
    if (reply != WWWRequest::kFailed && callback)
      callback(noticeTable(Json::parse(reply, "the notices"), Version::CheckIsQV() ? GetChannelID() : ""));
  };
  WWWRequest::StartWWW(
      concat(ClientConfig::Shared().NOTICE_URL, "gameNotice/", Version::GetCurrentSdkPlatform(), ".json"), answered,
      nullptr, nullptr, kNoticeSeconds);
}

void SDKManager::OpenURL(Text url, bool needEmbed, int orientation) {
  if (Version::CheckIsHalvern()) return HVSDKMgr::OpenUrl(url, mayEmbedPages() && needEmbed, orientation);
  Version::CheckIsQV() ? QVSDKMgr::OpenURL(url) : DeviceActions::openAddress(url);
}

void SDKManager::CaptureScreen(float width, float height, Text path, const CaptureCallback& done) {
  HVSDKMgr::CaptureScreen(width, height, path, done);
}

int SDKManager::GetBGameCenterStatus() { return HVSDKMgr::GetBGameCenterStatus(); }
void SDKManager::SetAGameCenterStatus(int status) { HVSDKMgr::SetAGameCenterStatus(status); }
void SDKManager::SetBGameCenterStatus(int status) { HVSDKMgr::SetBGameCenterStatus(status); }
void SDKManager::SetGameCenterOpenId(Text openId) { HVSDKMgr::SetGameCenterOpenId(openId); }

void SDKManager::ClearGameCenterStatus() {
  HVSDKMgr::Shared() = {};
  if (CAccMgr::Instance()->PlatformPower) CAccMgr::Instance()->Setplatform_Is_power(false);
}

bool SDKManager::IsOutPackage() { return Version::CheckIsHalvern() && HVSDKSecondaryMgr::IsOutPackage(); }
std::string SDKManager::GetUserAgent() { return Version::CheckIsHalvern() ? NativeUtils::GetUserAgent() : ""; }

bool SDKManager::CheckEmulator() {
  if (!Shared().m_isEmulator) Shared().m_isEmulator = _checkEmulator();
  return *Shared().m_isEmulator;
}

bool SDKManager::_checkEmulator() {
  if (!onAndroid()) return false;
  if (!Preferences::has(kEmulatorKey)) Preferences::set(kEmulatorKey, NativeUtils::CheckEmulator() ? "true" : "false");
  return Preferences::text(kEmulatorKey) == "true";
}

void SDKManager::SetTrevlyUserId(Text rid) {
  try {
    NativeBridge::classOf("TrevlyAgent")->call("SetUserId", rid);
  } catch (const KeyMissing&) {
    // This platform reports no crashes.
  }
}

}  // namespace brelm
