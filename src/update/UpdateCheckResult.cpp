#include "update/UpdateCheckResult.h"

#include "core/files/JsonMgr.h"
#include "update/downloads/LocalPath.h"

namespace brelm {
namespace {

constexpr std::pair<const char*, std::string UpdateInfo::*> kReplyTexts[] = {
    {"cdnAddr", &UpdateInfo::cdnAddr},
    {"cdnAddrNormal", &UpdateInfo::cdnAddrNormal},
    {"noticeUrl", &UpdateInfo::noticeUrl},
    {"resVersion", &UpdateInfo::resVersion},
    {"forcedVersion", &UpdateInfo::forcedVersion},
    {"forcedUpdateTitle", &UpdateInfo::forcedUpdateTitle},
    {"forcedUpdateDesc", &UpdateInfo::forcedUpdateDesc},
    {"forcedUpdateUrl", &UpdateInfo::forcedUpdateUrl},
    {"sdkLoginUrl", &UpdateInfo::sdkLoginUrl},
    {"serverUrl", &UpdateInfo::serverUrl},
    {"result", &UpdateInfo::result}};
constexpr std::pair<const char*, int UpdateInfo::*> kReplyNumbers[] = {
    {"forcedResUpdate", &UpdateInfo::forcedResUpdate},
    {"silentUpdate", &UpdateInfo::silentUpdate},
    {"skipForcedUpdate", &UpdateInfo::skipForcedUpdate},
    {"prePublish", &UpdateInfo::prePublish},
    {"Vocme", &UpdateInfo::Vocme},
    {"NetTrevly", &UpdateInfo::NetTrevly}};

}  // namespace

std::string NameOf(VersionUpdateErrorCode code) {
  return std::array{"Success",
                    "NetworkError",
                    "TimeOut",
                    "FetchConfigFailed",
                    "InvalidConfig",
                    "DownloadResourceFailed",
                    "DiskSpaceNotEnough",
                    "WebCallbackFailed",
                    "UrlEmpty"}
      .at(static_cast<size_t>(code));
}

UpdateInfo UpdateInfo::From(const Json& reply) {
  if (!reply.isObject()) throw FormatError("the reply is no object");
  UpdateInfo info;
  for (const auto& [key, field] : kReplyTexts) info.*field = JsonMgr::GetStrValue(reply, key);
  for (const auto& [key, field] : kReplyNumbers) {
    const Json* number = reply.find(key);
    if (number && !number->isNull() && !JsonMgr::TryGetJsonInt(reply, key, info.*field))
      throw FormatError(concat("\"", key, "\" is no number"));
  }
  return info;
}

Json UpdateInfo::ToJson() const {
  Json reply;
  for (const auto& [key, field] : kReplyTexts) reply.set(key, this->*field);
  for (const auto& [key, field] : kReplyNumbers) reply.set(key, this->*field);
  return reply;
}

AssetInfo::AssetInfo(std::string address, std::string name, const std::string& value)
    : cdnPath(std::move(address)), path(std::move(name)) {
  localPath(path);
  const auto parts = splitText(value, "_");
  if (parts.size() != 2 || !parseNumber(parts[0], size) || size < 0)
    throw FormatError(concat(path, ": \"", value, "\" is no size and digest"));
  md5 = parts[1];
}

void UpdateCheckResult::ReplaceArchive(const std::string& archive, const List<std::string>& files,
                                       const std::string& folder) {
  changedFiles->remove(localPath(archive));
  for (const std::string& file : files) {
    const std::string path = file.substr(folder.size() + 1);
    if (!changedFiles->contains(path)) changedFiles->add(path);
  }
}

}  // namespace brelm
