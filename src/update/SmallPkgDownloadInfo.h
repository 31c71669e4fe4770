#pragma once
#include "Ground.h"
#include "engine/data/Json.h"

namespace brelm {

/// One archive of what a small package has left out.
struct SmallPkgInfo {
  std::string md5, file;
  /// Packed and unpacked.
  int64_t size = 0, originalSize = 0;
  int level = 0;
  /// It has been fetched and unpacked.
  bool isDone = false;
  /// What it brings, by paths from the cache.
  List<std::string> fileList;
};

/// All of them, as the content server describes them and as the client remembers them.
struct SmallPkgDownloadInfo {
  /// Throws for what is no description, and for an archive that is named twice or would lie outside the cache.
  static SmallPkgDownloadInfo From(const std::string& text);
  Json ToJson() const;

  std::string version;
  /// The build of the content.
  int jobNum = 0;
  List<SmallPkgInfo> fullPkgs;
};

/// The archives of a range of levels.
struct StreammingLevelConfig {
  bool CheckFileIsInConfig(int level) const { return minLevel <= level && level <= maxLevel; }
  bool CheckFileIsInConfig(const SmallPkgInfo& archive) const { return CheckFileIsInConfig(archive.level); }
  bool AddConfig(const SmallPkgInfo& archive);
  void SetFileDone(const std::string& file);
  /// Once done, always done.
  bool CheckIsDone() { return isDone = isDone || std::ranges::all_of(list, &SmallPkgInfo::isDone); }

  int ID, minLevel, maxLevel;
  List<SmallPkgInfo> list;
  bool isDone = false;
};

}  // namespace brelm
