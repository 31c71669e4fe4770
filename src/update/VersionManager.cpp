#include "update/VersionManager.h"

#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/start/GameRoot.h"
#include "core/tools/PublicTool.h"
#include "engine/base/Threads.h"
#include "engine/device/HttpClient.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "sdk/SDKManager.h"
#include "sdk/account/BrelmSDKTools.h"
#include "update/Version.h"
#include "update/VersionUpdateManager.h"

namespace brelm {
namespace {

constexpr int kAttemptsPerAddress = 3;
constexpr double kRequestSeconds = 5;
/// Keeps a line of the log off the developers' screen.
constexpr char kUnshownMark[] = "BULLET_SKIP";

/// The query names the player.
std::string withoutQuery(const std::string& url) { return url.substr(0, url.find('?')); }

/// Tells whether the service has answered, if only with null.
bool GetVersionInfoFileThread(UpdateCheckResult& result, const Worker& thread) {
  const std::string text = VersionManager::HttpRequest(result.RequestUrl, /*showError=*/true, thread);
  if (text.starts_with(VersionManager::kRequestFailed)) return result.LogErrorMsg = text, false;
  if (text.empty()) return false;
  try {
    if (const Json reply = Json::parse(text); !reply.isNull()) result.updateInfo = UpdateInfo::From(reply);
    return true;
  } catch (const std::exception& error) {
    result.LogErrorMsg = concat("GetVersionInfoFile error : ", error.what());
    return false;
  }
}

void RequsetUpdateConfigThread(UpdateCheckResult& result, const List<std::string>& addresses, const Worker& thread) {
  for (int attempt = 0; attempt < addresses.count() * kAttemptsPerAddress && !thread.shouldStop(); ++attempt) {
    result.RequestUrl = addresses[attempt / kAttemptsPerAddress];
    if (GetVersionInfoFileThread(result, thread)) return;
  }
  result.ErrorCode = VersionUpdateErrorCode::FetchConfigFailed;
}

}  // namespace

std::string VersionManager::HttpRequest(const std::string& url, bool showError, const Worker& thread) {
  try {
    return HttpClient::fetch({.url = url,
                              .headers = {{"Cache-Control", "no-cache, no-store"}},
                              .answerLimit = kRequestSeconds,
                              .readLimit = kRequestSeconds,
                              .worker = &thread});
  } catch (const std::exception& error) {
    return showError ? concat(kRequestFailed, " url:", withoutQuery(url), ": ", error.what()) : "";
  }
}

std::string VersionManager::GetUpdateConfigUrl(bool useBackup) {
  const ClientConfig& config = ClientConfig::Shared();
  const Version& version = *Version::Instance();
  const IGameStart& package = Constants::GameStart_Instance();
  const std::pair<const char*, std::string> query[] = {
      {"?packageVersion=", version.GetPackageVersion()},
      {"&openid=", version.GetOpenID()},
      {"&platform=", Version::GetOSName()},
      {"&zid=", concat(version.GetZID())},
      {"&bid=", package.GetBuildNum()},
      {"&version_type=", package.GetVersionType()},
      {"&game_id=", BrelmSDKTools::Instance()->GetGameDataConfigByType(GameDataConfig::eGameID)},
      {"&only_json=", "1"}};
  std::string url = Constants::RELEASE() ? (useBackup ? config.UPDATE_URL_BAK : config.UPDATE_URL)
                                         : (useBackup ? config.UPDATE_URL_TEST_BAK : config.UPDATE_URL_TEST);
  for (const auto& [key, value] : query) url += key + HttpClient::escape(value);
  return url;
}

std::string VersionManager::GetPlatformStr(bool isNormalChannel) {
  return concat(Version::GetOSName(), "_", BrApplication::identifier(), "_",
                isNormalChannel ? "0" : SDKManager::GetPkgChannel());
}

Routine VersionManager::RequsetUpdateConfig(CheckCallback callback) {
  const List<std::string> addresses{GetUpdateConfigUrl(/*useBackup=*/false), GetUpdateConfigUrl(/*useBackup=*/true)};
  Ptr<UpdateCheckResult> result;
  for (bool isNormalChannel = false; !result || result->ErrorCode == VersionUpdateErrorCode::UrlEmpty;
       isNormalChannel = true) {
    result = make<UpdateCheckResult>();
    const Worker thread("version check",
                        [&](const Worker& self) { RequsetUpdateConfigThread(*result, addresses, self); });
    while (!thread.isDone()) co_yield endOfFrame;
    if (result->Success()) CheckNeedUpdate(*result, isNormalChannel);
  }
  callback(result);
}

void VersionManager::CheckNeedUpdate(UpdateCheckResult& result, bool isNormalChannel) {
  using enum VersionUpdateErrorCode;
  if (!result.updateInfo) return void(result.ErrorCode = InvalidConfig);
  UpdateInfo& info = *result.updateInfo;
  Version& version = *Version::Instance();
  if (!info.result.empty()) {
    result.ErrorCode = WebCallbackFailed;
  } else if (textLength(info.sdkLoginUrl) < 5) {
    info.result = concat("sdkLoginUrl is null \n platform:", GetPlatformStr(isNormalChannel),
                         " \n packageVersion:", version.GetPackageVersion());
    result.ErrorCode = isNormalChannel ? WebCallbackFailed : UrlEmpty;
  }
  result.ErrorMsg = info.result;
  if (!result.Success()) return;

  version.SetVocme(info.Vocme);
  version.SetNetTrevly(info.NetTrevly);
  Version::SetPrePublish(result.IsPrePublish());
  if (result.IsPrePublish()) return;
  try {
    result.IsPackageUpdate =
        PublicTool::GetVerInit(version.GetPackageVersion()) < PublicTool::GetVerInit(info.forcedVersion);
    result.IsResourceUpdate =
        PublicTool::GetVerInit(version.GetVersion(VersionType::Resource)) < PublicTool::GetVerInit(info.resVersion);
  } catch (const FormatError& error) {
    result.ErrorCode = InvalidConfig;
    result.LogErrorMsg = error.what();
  }
}

// ---- At the start

void VersionManager::StartFetchUpdateConfig(const Ptr<Component>& host) {
  if (!Constants::RELEASE() && ClientConfig::Shared().UPDATE_URL.empty()) {
    const auto nothingNew = make<UpdateCheckResult>();
    nothingNew->updateInfo.emplace();
    return VersionUpdateManager::Instance()->CheckUpdateSuccess(nothingNew);
  }
  BrApplication::Init();
  host->startRoutine(RequsetUpdateConfig(&UpdateVersionInfoFile));
}

void VersionManager::UpdateVersionInfoFile(const Ptr<UpdateCheckResult>& result) {
  const Ptr<VersionUpdateManager> flow = VersionUpdateManager::Instance();
  if (result->Success()) {
    flow->CheckUpdateSuccess(result);
    SDKManager::PostCheckUpdateSucEvent();
  } else {
    if (!result->LogErrorMsg.empty()) Log::error(result->LogErrorMsg);
    flow->ErrorHandle(*result);
  }
  flow->ShowEditorInfo(*result);
}

// ---- In the main city

void VersionManager::RequsetUpdateConfigEnterMainCity() {
  if (m_startRequsetUpdateMainCity) return Log::error(concat("Thread is running!", kUnshownMark));
  if (!GameRoot::Instance()) return;
  m_startRequsetUpdateMainCity = true;
  GameRoot::StartMonoCoroutine(RequsetUpdateConfig(bind(this, &VersionManager::UpdateVersionInfoFileInMainCity)));
}

void VersionManager::UpdateVersionInfoFileInMainCity(const Ptr<UpdateCheckResult>& result) {
  if (!std::exchange(m_startRequsetUpdateMainCity, false)) return;
  if (!result->Success()) {
    if (!result->LogErrorMsg.empty()) Log::error(result->LogErrorMsg + kUnshownMark);
    return;
  }
  const bool needsResources = result->IsResourceUpdate && result->IsForcedResUpdate();
  const bool isWorthTelling =
      result->IsPackageUpdate || needsResources || (result->IsResourceUpdate && result->NoticeResUpdate());
  if (isWorthTelling && CacheLuaVariable::Shared().m_isInCity)
    CSCallLua::ShowUpdateTips(needsResources || (result->IsPackageUpdate && result->NeedForcedUpdate()),
                              result->updateInfo->resVersion);
}

void VersionManager::Dispose() {
  m_startRequsetUpdateMainCity = false;
  TSingleton::Dispose();
}

}  // namespace brelm
