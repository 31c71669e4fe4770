#include "update/Version.h"

#include "core/files/FilePathTool.h"
#include "core/files/HeadUtil.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/start/GameRoot.h"
#include "engine/data/Json.h"
#include "engine/device/FileStore.h"
#include "sdk/account/BrSDKMgr.h"

namespace brelm {
namespace {

ENUM_SDK_PLATFORM editionOf(const std::string& channelLabel) {
  using enum ENUM_SDK_PLATFORM;
  constexpr std::pair<const char*, ENUM_SDK_PLATFORM> kEditions[] = {
      {"debug", ESP_Debug}, {"vmk", ESP_Halvern}, {"vmk_release", ESP_Halvern}, {"plix", ESP_PLIX}, {"qv", ESP_QV}};
  for (const auto& [label, edition] : kEditions) {
    if (channelLabel == label) return edition;
  }
  return ESP_General;
}

VersionData versionDataOf(const Json& json) {
  if (!json.isObject()) throw FormatError("the version file holds no object");
  VersionData data;
  if (const Json* versions = json.find("versions")) {
    for (int i = 0; i < std::min<int>(versions->count(), data.versions.size()); ++i) {
      if (!(*versions)[i].isNull()) data.versions[i] = (*versions)[i].text();
    }
  }
  if (const Json* id = json.find("platformID")) data.platformID = static_cast<int>(id->integer());
  if (const Json* name = json.find("m_appName")) data.m_appName = static_cast<EnumAppName>(name->integer());
  if (const Json* id = json.find("openid")) data.openid = id->plainText();
  if (const Json* id = json.find("zid")) data.zid = static_cast<int>(id->integer());
  return data;
}

Json jsonOf(const VersionData& data) {
  Json versions;
  for (const MaybeText& version : data.versions) versions.add(version.isMissing() ? Json() : Json(version.str()));
  return Json::object({{"versions", versions},
                       {"platformID", data.platformID},
                       {"m_appName", static_cast<int>(data.m_appName)},
                       {"openid", data.openid},
                       {"zid", data.zid}});
}

}  // namespace

const Ptr<Version>& Version::Instance() {
  Ptr<Version>& instance = Shared().instance;
  if (instance) return instance;
  // First of all: reading the configuration may ask for the record.
  instance = make<Version>();
  GameRoot::InitGameConstants();
  instance->SetVersion(VersionType::Resource, ClientConfig::Shared().RESS_VERSION);
  instance->m_data.platformID = static_cast<int>(ENUM_SDK_PLATFORM::ESP_Debug);
  instance->m_verFilePath = FilePathTool::CachePath() + "/version_1_5.brelm";
  instance->ReadVersionInfoFromFile();
  return instance;
}

void Version::ReadVersionInfoFromFile() {
  const std::string bytes = FileStore::tryRead(m_verFilePath).value_or("");
  if (int offset = 0, length = 0; HeadUtil::IsContains(bytes, offset, length)) {
    try {
      m_data = versionDataOf(Json::parse(bytes.substr(offset, length)));
      return;
    } catch (const std::exception& error) {
      Log::warning(concat("version file error:", error.what()));
    }
  }
  WriteVersionInfoToFile();
}

void Version::WriteVersionInfoToFile() const {
  if (m_verFilePath.empty()) return;
  try {
    FileStore::write(m_verFilePath, concat(HeadUtil::head(), jsonOf(m_data).write(), HeadUtil::head()));
  } catch (const std::exception& error) {
    Log::error(concat("version file error:", error.what()));
  }
}

void Version::SetVersion(VersionType type, const std::string& version) {
  m_data.versions.at(static_cast<size_t>(type)) = version;
  WriteVersionInfoToFile();
}

void Version::SetOpenID(const std::string& openId) {
  m_data.openid = openId;
  WriteVersionInfoToFile();
}

void Version::SetZID(int zid) {
  m_data.zid = zid;
  WriteVersionInfoToFile();
}

void Version::SetPlatformID() {
  BrSDKMgr::Instance()->InitBrSDK(/*isDebug=*/false);
  const std::string label = BrSDKMgr::Instance()->GetBrSDKChannelLabelKey();
  if (label.empty()) return Log::error("GameData.cf is Null");
  m_data.platformID = static_cast<int>(editionOf(label));
  SetAppName();
  WriteVersionInfoToFile();
}

bool Version::CheckIsHalvernRelease() { return CheckIsHalvern() && Constants::RELEASE(); }
bool Version::CheckIsQVRelease() { return CheckIsQV() && Constants::RELEASE(); }
bool Version::CheckIsPrePublish() { return m_isPrePublish() && BrApplication::platform() == Platform::IPhone; }
bool Version::CheckIsAndroid() {
  return m_isPrePublish() && BrApplication::platform() == Platform::Android && Constants::RELEASE();
}

int Version::GetOSTypeNum() {
  const Platform platform = BrApplication::platform();
  return platform == Platform::IPhone ? 0 : platform == Platform::Android ? 1 : -1;
}

std::string Version::GetOSName() { return BrApplication::platform() == Platform::IPhone ? "ios" : "android"; }

}  // namespace brelm
