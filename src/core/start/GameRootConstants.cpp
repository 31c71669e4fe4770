#include "core/files/BrelmFileUtil.h"
#include "core/files/FilePathTool.h"
#include "core/files/JsonMgr.h"
#include "core/logging/Debugger.h"
#include "core/logging/LogTopics.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/start/GameRoot.h"
#include "engine/data/Cipher.h"
#include "engine/device/FileStore.h"
#include "sdk/SDKManager.h"
#include "update/SmallPkgManager.h"
#include "update/VersionUpdateManager.h"
#include "update/downloads/DownloadFileSizeThreadRequest.h"
#include "update/downloads/FileSizeChecker.h"

/// The part of the game root that reads the client's configuration.
namespace brelm {
namespace {

using Text = const std::string&;

constexpr int kDownloadsOfAnEmulator = 2;

bool isTrue(Text value) { return lowerText(value) == "true"; }

template <class Set>
void ifPositive(Text value, Set set) {
  int number = 0;
  if (parseNumber(value, number) && number > 0) set(number);
}

/// What a test device can set, in the order in which it is applied.
constexpr std::pair<const char*, void (*)(Text)> kPreSettings[] = {
    {"updateUrl",
     [](Text value) { ClientConfig::Shared().UPDATE_URL = ClientConfig::Shared().UPDATE_URL_TEST = value; }},
    {"noticeUrl", [](Text value) { ClientConfig::Shared().NOTICE_URL = value; }},
    {"downloadUrl", [](Text value) { ClientConfig::Shared().CDN_DOWNLOAD_URL = value; }},
    {"downloadTestNum", [](Text value) { ClientConfig::Shared().CDN_DOWNLOAD_NUM = value; }},
    {"GM", [](Text value) { Constants::Shared().m_pre_isShowGM = isTrue(value); }},
    {"Skip", [](Text value) { Constants::Shared().m_pre_showSkipExperienceFight = isTrue(value); }},
    {"FileLog", [](Text value) { Constants::Shared().m_pre_EnableFileLog = isTrue(value); }},
    {"Log", [](Text value) { Debugger::mEnableLog() = isTrue(value); }},
    {"MaxConcurrent", [](Text value) { ifPositive(value, &FileSizeChecker::SetMaxConcurrent); }},
    {"UpdateMaxDownloadNum",
     [](Text value) { ifPositive(value, [](int count) { VersionUpdateManager::m_maxDownloadNum() = count; }); }},
    {"SmallPkgMaxDownloadNum",
     [](Text value) { ifPositive(value, [](int count) { SmallPkgManager::m_maxDownloadNum() = count; }); }},
    {"UseCoroutineMode",
     [](Text value) { DownloadFileSizeThreadRequest::Shared().USE_COROUTINE_MODE = isTrue(value); }},
    {"UseGetRangeFirst",
     [](Text value) { DownloadFileSizeThreadRequest::Shared().USE_GET_RANGE_FIRST = isTrue(value); }},
    {"NET_DEBUGGER", [](Text value) { ClientConfig::Shared().NET_DEBUGGER = value; }},
    {"QVAppId", [](Text value) { Constants::Shared().m_pre_QVAppId = value.empty() ? "" : Cipher::base64(value); }},
};

std::string preConfigPath() { return BrApplication::persistentDataPath() + "/pre_config.cf"; }

/// The settings of the test device; an empty object when there are none. Throws for a file that cannot be understood.
Json readPreConfig() {
  const std::string path = preConfigPath();
  if (!FileStore::isFile(path)) return Json::object();
  Json settings = Json::parse(FileStore::read(path), path);
  if (!settings.isObject()) throw FormatError(path + " must hold a JSON object");
  return settings;
}

}  // namespace

void GameRoot::InitGameConstants() {
  if (std::exchange(Shared().hasInitGameConstants, true)) return;
  ClientConfig::Shared().InitValue();
  Debugger::mEnableLog() = ClientConfig::Shared().Debugger();
  if (SDKManager::CheckEmulator())
    VersionUpdateManager::m_maxDownloadNum() = SmallPkgManager::m_maxDownloadNum() = kDownloadsOfAnEmulator;
  guard([] {
    const Json settings = readPreConfig();
    for (const auto& [key, apply] : kPreSettings) {
      std::string value;
      if (JsonMgr::TryGetJsonString(settings, key, value)) apply(value);
    }
  });
  Debugger::mEnableLog() |= LogTopics::Shared().warnings;
  Log::plain(concat("Debugger.mEnableLog = ", Debugger::mEnableLog()));
  Debugger::Log(concat("Debugger.mEnableLog1 = ", Debugger::mEnableLog()));
  if (!Debugger::mEnableLog()) Log::setErrorsOnly(true);
}

void GameRoot::SetPre(const std::string& key, const std::string& value) {
  guard([&] {
    Json settings = readPreConfig();
    settings.set(key, value);
    BrelmFileUtil::SaveFile(preConfigPath(), settings.write());
  });
}

}  // namespace brelm
