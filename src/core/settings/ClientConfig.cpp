/*
 * Fills the configuration from the JSON file in the package and takes server lists apart.
 * `InitValue` copies the known keys into their fields and passes the shipped server text to
 * `InitReleaseValue`. That method also takes later lists, and a text with servers replaces the
 * whole earlier list.
 */
#include "core/settings/ClientConfig.h"

#include "core/files/FilePathTool.h"
#include "core/files/JsonMgr.h"
#include "core/settings/BrApplication.h"

namespace brelm {
namespace {

constexpr char kShippedFile[] = "ResClientImportValueList.json";
/// They count until the update service names others.
constexpr char kShippedServers[] = "SERVERS";

// Ties a key of the file to the field that takes its text. A new shipped setting needs a row here,
// or `InitValue` passes over it.
constexpr std::pair<const char*, std::string ClientConfig::*> kShipped[] = {
    {"PROXY_URL", &ClientConfig::PROXY_URL},
    {"TREVLY_APPID", &ClientConfig::TREVLY_APPID},
    {"UPDATE_URL", &ClientConfig::UPDATE_URL},
    {"UPDATE_URL_BAK", &ClientConfig::UPDATE_URL_BAK},
    {"CDN_DOWNLOAD_URL", &ClientConfig::CDN_DOWNLOAD_URL},
    {"LOG_BOT_URL", &ClientConfig::LOG_BOT_URL},
    {"LOG_BOT_KEY", &ClientConfig::LOG_BOT_KEY},
    {"DIR_APPKEY", &ClientConfig::DIR_APPKEY},
    {"CLIENT_SCRIPT_KEY", &ClientConfig::CLIENT_SCRIPT_KEY},
    {"ATTRIBUTION_URL", &ClientConfig::ATTRIBUTION_URL},
    {"IOS_DEBUG_IDENTIFIER", &ClientConfig::IOS_DEBUG_IDENTIFIER},
    {"ZUVO_PACKAGE", &ClientConfig::ZUVO_PACKAGE},
    {"TALKORA_PACKAGE", &ClientConfig::TALKORA_PACKAGE},
    {"LAUNCHER_BOT_KEY", &ClientConfig::LAUNCHER_BOT_KEY},
    {"NOTICE_URL", &ClientConfig::NOTICE_URL},
    {"UPDATE_URL_TEST", &ClientConfig::UPDATE_URL_TEST},
    {"UPDATE_URL_TEST_BAK", &ClientConfig::UPDATE_URL_TEST_BAK},
    {"CDN_DOWNLOAD_URL_TEST", &ClientConfig::CDN_DOWNLOAD_URL_TEST},
};

}  // namespace

void ClientConfig::InitValue() {
  // Without this file the job number is not read either.
  if (!JsonMgr::HasFile(kShippedFile)) return;
  // A failure in here ends this block alone. Fields copied before it keep their new text, and the
  // job number below is still read.
  guard([this] {
    const Json shipped = JsonMgr::GetJsonObByFileName(kShippedFile);
    for (const auto& [key, field] : kShipped) {
      if (JsonMgr::JsonDataContainsKey(shipped, key)) this->*field = JsonMgr::GetStrValue(shipped, key);
    }
    if (shipped.has(kShippedServers)) InitReleaseValue(JsonMgr::GetStrValue(shipped, kShippedServers));
  });
  // A missing file leaves the number at its default. The line break goes, so "57" followed by a
  // new line becomes "57" and fits into an address.
  if (const auto number = FilePathTool::ReadFile(FilePathTool::StreamPath() + "/jobNum.cf"))
    CDN_DOWNLOAD_NUM = trimText(replaceText(*number, "\n", ""));
}

bool ClientConfig::IsBrelmIos() const {
  // Without the check for empty, an unset identifier would match an application whose own
  // identifier is empty.
  return !IOS_DEBUG_IDENTIFIER.empty() && BrApplication::identifier() == IOS_DEBUG_IDENTIFIER;
}

void ClientConfig::InitReleaseValue(const std::string& servers) {
  // Returns before the maps are cleared, so the servers known so far stay.
  if (servers.empty()) {
    USE_HVDIR = true;
    return;
  }
  RELEASE_ADDR.clear();
  RELEASE_IP.clear();
  RELEASE_PORT.clear();
  for (const std::string& entry : splitText(servers, ";")) {
    const auto parts = splitText(entry, ":");
    const std::string name = lowerText(parts[0]);
    // The first entry of a name wins. "Alpha:host:8001" is filed under "alpha" with address "host"
    // and port 8001; a later "ALPHA:other:8002" is skipped, as both names become "alpha".
    if (parts.size() != 3 || RELEASE_ADDR.contains(name)) {
      Log::error(concat("server config error :", entry, " Length must be three when split the str with ':'."));
      continue;
    }
    RELEASE_ADDR[name] = RELEASE_IP[name] = parts[1];
    parseNumber(parts[2], RELEASE_PORT[name]);
  }
}

}  // namespace brelm
