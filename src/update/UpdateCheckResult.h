#pragma once
#include <optional>

#include "Ground.h"
#include "engine/data/Json.h"

namespace brelm {

enum class VersionUpdateErrorCode {
  Success,
  NetworkError,
  TimeOut,
  FetchConfigFailed,
  InvalidConfig,
  DownloadResourceFailed,
  DiskSpaceNotEnough,
  WebCallbackFailed,
  UrlEmpty
};
std::string NameOf(VersionUpdateErrorCode code);

/// What the update service answers.
struct UpdateInfo {
  /// Throws for anything but an object whose numbers are numbers.
  static UpdateInfo From(const Json& reply);
  Json ToJson() const;

  /// Content servers, separated by "&". Of two that list a file the later counts.
  std::string cdnAddr;
  /// In place of the package's own addresses, unless empty.
  std::string cdnAddrNormal, noticeUrl;
  /// The resources to run on, and the oldest package that may.
  std::string resVersion, forcedVersion;
  std::string forcedUpdateTitle, forcedUpdateDesc, forcedUpdateUrl;
  /// Account services and game servers.
  std::string sdkLoginUrl, serverUrl;
  /// The service's complaint.
  std::string result;
  int forcedResUpdate = 0, silentUpdate = 0, skipForcedUpdate = 0, prePublish = 0, Vocme = 1, NetTrevly = 1;
};

/// A file of the resources, as a content server lists it.
struct AssetInfo {
  /// The value is "<size>_<md5>". Throws FormatError for another, and for a path that leads out of the cache.
  AssetInfo(std::string cdnPath, std::string path, const std::string& value);

  std::string cdnPath, path;
  int64_t size = 0;
  std::string md5;
};

/// What one look for updates has found.
struct UpdateCheckResult : Object {
  bool IsPrePublish() const { return updateInfo->prePublish == 1; }
  bool NeedForcedUpdate() const { return updateInfo->skipForcedUpdate == 0; }
  bool IsSilentUpdate() const { return updateInfo->silentUpdate == 1; }
  bool IsForcedResUpdate() const { return updateInfo->forcedResUpdate == 2; }
  bool NoticeResUpdate() const { return updateInfo->forcedResUpdate == 1; }
  bool Success() const { return ErrorCode == VersionUpdateErrorCode::Success; }

  VersionUpdateErrorCode ErrorCode = VersionUpdateErrorCode::Success;
  /// For the player, and for the log.
  std::string ErrorMsg, LogErrorMsg;
  std::string RequestUrl;
  /// There after every success.
  std::optional<UpdateInfo> updateInfo;
  bool IsPackageUpdate = false, IsResourceUpdate = false;

  // ---- Once the lists have been compared
  /// What has to be fetched.
  List<AssetInfo> AssetInfoList;
  int64_t TotalSize = 0;
  /// That, and what an earlier run has fetched whole. None when there was no list to compare with.
  std::optional<List<std::string>> changedFiles;
  /// An archive has been unpacked into the folder and is gone: what it has brought has changed in its place.
  void ReplaceArchive(const std::string& archive, const List<std::string>& files, const std::string& folder);
};

}  // namespace brelm
