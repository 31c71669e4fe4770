#include "update/AssetUpdateMgr.h"

#include "core/files/FilePathTool.h"
#include "engine/base/Threads.h"
#include "engine/data/Cipher.h"
#include "engine/device/FileStore.h"
#include "update/Version.h"
#include "update/VersionManager.h"
#include "update/downloads/DownloadLog.h"
#include "update/downloads/LocalPath.h"
#include "update/downloads/Stopwatch.h"

namespace brelm {
namespace {

constexpr int kListAttempts = 3, kFilesPerLogLine = 100;

/// The cache's list or, when that is missing or damaged, the package's.
std::optional<Json> localAssetList() {
  for (const std::string& root : {FilePathTool::CachePath(), FilePathTool::StreamPath()}) {
    const std::string path = concat(root, "/", AssetUpdateMgr::CONFIG_NAME),
                      text = FileStore::tryRead(path).value_or("");
    Json list;
    if (!text.empty() && guard([&] { (list = Json::parse(text, path)).members(); })) return list;
  }
  return {};
}

/// Names, line by line, the files of every move that has begun and not ended.
std::string moveJournal() { return concat(AssetUpdateMgr::TempFolder(), "/", AssetUpdateMgr::CONFIG_NAME, ".moving"); }

/// Such a file may be the old one or the new one, so it must match no server's entry: not even one that goes back to
/// what the list says.
void doubtHalfMoved(Json& list) {
  for (const std::string& path : splitText(FileStore::tryRead(moveJournal()).value_or(""), "\n")) {
    for (const std::string& key : {path, "/" + path}) {
      if (list.has(key)) list.set(key, "0_0");
    }
  }
}

}  // namespace

/// One compare, on its thread.
struct AssetCompare {
  /// Tells whether the server's list could be had.
  bool CompareAsset(const std::string& address) {
    const std::string url = concat(address, "/", AssetUpdateMgr::CONFIG_NAME);
    const Stopwatch total;
    DownloadLog::Info("[CompareAsset] 开始请求资源列表 - URL:", url, " [0ms]");
    for (int attempt = 1; attempt <= kListAttempts && !thread->shouldStop(); ++attempt) {
      DownloadLog::Info("[CompareAsset] 第", attempt, "次请求 - URL:", url, " [", total.Ms(), "ms]");
      const auto assets = Fetch(address, url, total, *thread);
      if (!assets) continue;
      DownloadLog::Info("[CompareAsset] 开始比对资源 - 配置条目数:", assets->count(), ", URL:", url, " [", total.Ms(),
                        "ms]");
      for (const AssetInfo& asset : *assets) {
        if (thread->shouldStop()) return false;
        Take(asset);
      }
      DownloadLog::Info("[CompareAsset] 比对完成 - 需要下载:", wanted.count(), "个文件, ", total.Closing(url));
      return true;
    }
    DownloadLog::Error("[CompareAsset] 获取配置失败 - ", total.Closing(url));
    return false;
  }

  static std::optional<List<AssetInfo>> Fetch(const std::string& address, const std::string& url,
                                              const Stopwatch& total, const Worker& thread) {
    const Stopwatch request;
    const std::string text = VersionManager::HttpRequest(url, /*showError=*/true, thread);
    if (text.empty()) {
      DownloadLog::Warning("[CompareAsset] HttpRequest返回空 - 耗时:", request.Ms(), "ms, ", total.Closing(url));
      return {};
    }
    DownloadLog::Info("[CompareAsset] HttpRequest完成 - 内容长度:", textLength(text), ", 耗时:", request.Ms(), "ms, ",
                      total.Closing(url));

    const Stopwatch parsing;
    try {
      if (text.starts_with(VersionManager::kRequestFailed)) throw IoError(text);
      const Json list = Json::parse(text);
      List<AssetInfo> assets;
      for (const auto& [path, value] : list.members()) assets.emplace_back(address, path, value.text());
      DownloadLog::Info("[CompareAsset] JSON解析完成 - 条目数:", assets.count(), ", 解析耗时:", parsing.Ms(), "ms, ",
                        total.Closing(url));
      return assets;
    } catch (const std::exception& error) {
      DownloadLog::Error("[CompareAsset] JSON解析失败 - Error:", error.what(), ", 耗时:", parsing.Ms(),
                         "ms, URL:", url);
      return {};
    }
  }

  void Take(const AssetInfo& asset) {
    const std::string path = localPath(asset.path), value = concat(asset.size, "_", asset.md5);
    // The list is no file of its own: it goes into the cache last.
    if (!m_updateConfig.add(path) || path == AssetUpdateMgr::CONFIG_NAME) return;
    const std::string key = local.has(path) ? path : local.has("/" + path) ? "/" + path : asset.path;
    if (local.has(key) && local[key].plainText() == value) return;
    local.set(key, value);
    // A move that never ended has brought it already.
    if (IsAsListed(concat(FilePathTool::CachePath(), "/", path), asset)) return;
    changed.add(path);
    // One that lies there whole may not have been unpacked. The download fetches nothing of it again.
    if (isArchive(path) || !IsAsListed(concat(folder, "/", path), asset)) wanted.add(asset);
  }
  static bool IsAsListed(const std::string& file, const AssetInfo& asset) {
    return FileStore::size(file) == asset.size && Cipher::hex(Cipher::md5OfFile(file)) == asset.md5;
  }

  /// Becomes the list after the update.
  Json local;
  std::string folder;
  const Worker* thread = nullptr;
  OrderedSet<std::string> m_updateConfig;
  List<std::string> changed;
  List<AssetInfo> wanted;
};

bool AssetUpdateMgr::IsHalfMoved() { return FileStore::isFile(moveJournal()); }

std::string AssetUpdateMgr::TempFolder() { return concat(FilePathTool::CachePath(), "/", TEMP_PATH); }

Routine AssetUpdateMgr::GetAssetInfo(Ptr<UpdateCheckResult> result) {
  result->IsResourceUpdate = false;
  std::optional<Json> local = localAssetList();
  if (!local) co_return;
  doubtHalfMoved(*local);

  AssetCompare compare{std::move(*local), TempFolder()};
  const auto addresses = splitText(result->updateInfo->cdnAddr, "&");
  bool isCompared = false;
  const Worker thread("asset compare", [&](const Worker& self) {
    compare.thread = &self;
    isCompared = std::all_of(addresses.rbegin(), addresses.rend(),
                             [&](const std::string& address) { return compare.CompareAsset(address); });
  });
  while (!thread.isDone()) {
    co_yield endOfFrame;
    DownloadLog::PrintLog();
  }
  if (!isCompared) {
    result->ErrorCode = VersionUpdateErrorCode::InvalidConfig;
  } else {
    result->AssetInfoList = std::move(compare.wanted);
    result->changedFiles = std::move(compare.changed);
    result->IsResourceUpdate = !result->AssetInfoList.empty();
    for (const AssetInfo& asset : result->AssetInfoList) result->TotalSize += asset.size;
    SaveCfg(TempFolder(), CONFIG_NAME, compare.local);
    if (result->IsResourceUpdate) SaveRecord(*result);
  }
  DownloadLog::PrintLog();
}

void AssetUpdateMgr::SaveCfg(const std::string& folder, const std::string& fileName, const Json& content) {
  const std::string path = concat(folder, "/", fileName);
  try {
    // That of another update must not pass for this one.
    FileStore::remove(path);
    FileStore::write(path, content.write());
  } catch (const IoError& error) {
    DownloadLog::Error("AssetUpdateMgr SaveCfg ", fileName, " exception:", error.what());
  }
}

void AssetUpdateMgr::SaveRecord(const UpdateCheckResult& result) {
  Json record;
  for (const AssetInfo& asset : result.AssetInfoList)
    record.add(
        Json::object({{"cdnPath", asset.cdnPath}, {"path", asset.path}, {"size", asset.size}, {"md5", asset.md5}}));
  const Version& version = *Version::Instance();
  const std::string name = concat(version.GetPackageVersion(), "_", version.GetVersion(VersionType::Resource), "_",
                                  result.updateInfo->resVersion, ".json");
  // What follows the third number of a version is any text of the server's.
  SaveCfg(FilePathTool::CachePath(), Shared().CurrentUpdateAssetsCfg = replaceText(name, "/", "_"), record);
}

void AssetUpdateMgr::DownloadEnd(const UpdateCheckResult& result) {
  const List<std::string>& files = result.changedFiles.value();
  DownloadLog::Info("[AssetUpdateMgr] ↓↓↓ DownloadEnd 开始 ↓↓↓");
  DownloadLog::Info("[AssetUpdateMgr] 开始移动文件 - 文件数:", files.count());
  std::string journal;
  for (const std::string& path : files) journal += "\n" + path;
  // The list knows archives, and not what they have brought.
  for (const AssetInfo& asset : result.AssetInfoList) journal += "\n" + localPath(asset.path);
  FileStore::append(moveJournal(), journal);
  for (int i = 0; i < files.count(); ++i) {
    if (i % kFilesPerLogLine == 0) DownloadLog::Info("[AssetUpdateMgr] 移动进度:", i, "/", files.count());
    MoveDownFile(files[i]);
  }
  MoveDownFile(CONFIG_NAME);
  // With the folder goes the note of a move that may have to be taken back.
  SaveVersion(result);
  DownloadLog::Info("[AssetUpdateMgr] 文件移动完成，开始删除临时目录");
  FileStore::remove(TempFolder());
  DownloadLog::Info("[AssetUpdateMgr] ↑↑↑ DownloadEnd 完成 ↑↑↑");
  DownloadLog::PrintLog();
}

void AssetUpdateMgr::SaveVersion(const UpdateCheckResult& result) {
  Version::Instance()->SetVersion(VersionType::Resource, result.updateInfo->resVersion);
}

void AssetUpdateMgr::MoveDownFile(const std::string& path) {
  const std::string destination = concat(FilePathTool::CachePath(), "/", path);
  FileStore::makeFolder(folderOf(destination));
  FileStore::move(concat(TempFolder(), "/", path), destination);
}

}  // namespace brelm
