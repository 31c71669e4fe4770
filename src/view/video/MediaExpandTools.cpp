/*
 * Turns the name of a video into the file of one quality, finds where that file lies, and passes
 * downloads on to a shared VideoDownloads. GetFilePath is the centre: its search gives players a
 * path together with a place number, and the checks for presence use only that number. Downloads
 * are written to the cache folder, which the search looks at first, so a fetched file is found
 * without further steps. Answers about the package are kept for good, those about downloads are
 * not.
 */
#include "view/video/MediaExpandTools.h"

#include "core/files/BrelmFileUtil.h"
#include "core/files/FilePathTool.h"
#include "core/files/SmallPkgFolder.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/device/FileStore.h"
#include "sdk/device/NativeUtils.h"
#include "view/video/VideoDownloads.h"

namespace brelm {

namespace {

/// What is known of the installed package, which never changes.
struct PackagedVideos {
  /// The list of its files; empty when that cannot be read.
  const Json& fileDic() {
    if (files) return *files;
    // An empty list is put in first. If there is no text, it stays and the file is not read again
    // at the next question.
    files.emplace();
    const auto text = BrelmFileUtil::ReadAssetString(BrApplication::streamingAssetsPath() + "/assets_md5.json");
    if (text && !text->empty()) guard([&] { files = Json::parse(*text, "assets_md5.json"); });
    return *files;
  }

  std::optional<Json> files;
  OrderedMap<std::string, bool> VideoFileExistStreammingStateCache;
};

// With an empty root the result starts with a slash, as in "/video/intro_H.mp4". This is the form
// in which FileInStreaming expects its path.
std::string inVideoFolder(const std::string& root, const std::string& file) { return concat(root, "/video/", file); }
std::string downloadedPath(const std::string& file) { return inVideoFolder(FilePathTool::CachePath(), file); }

}  // namespace

// ---- Names and places

std::string MediaExpandTools::AssemblyQualityPath(const std::string& videoName, bool high) {
  const std::vector<std::string> pieces = splitText(videoName, ".");
  if (pieces.size() >= 2) return concat(pieces[0], high ? "_H." : "_L.", pieces[1]);
  Log::error("配置资源格式不对 正确应为xxx.mp4  " + videoName);
  return videoName;
}

// The location is written on every path. A file in the small package's folder also counts as
// kDownloaded, because that folder lies under the cache path.
std::string MediaExpandTools::GetFilePath(const std::string& fileName, int& location) {
  location = kDownloaded;
  for (const std::string& root : {FilePathTool::CachePath(), concat(FilePathTool::CachePath(), "/", kSmallPkgFolder)}) {
    if (FileStore::isFile(inVideoFolder(root, fileName))) return inVideoFolder(root, fileName);
  }
  location = FileInStreaming(inVideoFolder("", fileName)) ? kInPackage : kOnServer;
  return location == kInPackage ? inVideoFolder(FilePathTool::StreamPath(), fileName) : GetFileNetworkPath(fileName);
}

std::string MediaExpandTools::GetFileNetworkPath(const std::string& fileName) {
  // No slash is put before "video/", so the configured address has to end with one.
  return concat(ClientConfig::Shared().CDN_DOWNLOAD_URL, "video/", fileName);
}

std::string MediaExpandTools::GetFileInfoPath(int kind, const std::string& file) {
  return kind == 1 ? downloadedPath(file) : kind == 0 ? inVideoFolder("", file) : file;
}

bool MediaExpandTools::FileInStreaming(const std::string& packagePath) {
  // There the package is an archive.
  if (BrApplication::platform() == Platform::Android) return processState<PackagedVideos>().fileDic().has(packagePath);
  return FileStore::isFile(BrApplication::streamingAssetsPath() + packagePath);
}

// ---- Whether a video is on the device

bool MediaExpandTools::VideoLocalExists(const std::string& fileName) {
  int location = kOnServer;
  GetFilePath(fileName, location);
  return location != kOnServer;
}

bool MediaExpandTools::FileIsExist(const std::string& videoName) {
  return VideoLocalExists(AssemblyQualityPath(videoName));
}

bool MediaExpandTools::GettVideoDownStateFromCache(const std::string& videoName) {
  const std::string fileName = AssemblyQualityPath(videoName);
  // The check is handed over as a function, which leaves it to VideoDownloads when to search the
  // disk.
  return Downloads().IsPresent(fileName, [&] { return VideoLocalExists(fileName); });
}

bool MediaExpandTools::FileIsStreamingExist(const std::string& videoName) {
  const std::string path = inVideoFolder("", AssemblyQualityPath(videoName));
  // Keyed by the path of the quality file and never cleared, since the package stays the same
  // while the program runs.
  auto& known = processState<PackagedVideos>().VideoFileExistStreammingStateCache;
  if (!known.contains(path)) known.add(path, FileInStreaming(path));
  return known.at(path);
}

// ---- Downloads

VideoDownloads& MediaExpandTools::Downloads() { return processState<VideoDownloads>(); }

// Takes a file name, as does ChangeLoadTask, while GetTaskProgress and VideoDeleteFile take a
// video name and add the quality themselves. Passing "intro.mp4" here would make a task that those
// two do not find under "intro_H.mp4".
void MediaExpandTools::AddDownLoadTask(const std::string& fileName) {
  Downloads().Add(fileName, downloadedPath(fileName), GetFileNetworkPath(fileName));
}

void MediaExpandTools::StartDownLoad() { Downloads().Start(); }
void MediaExpandTools::ChangeLoadTask(const std::string& fileName, bool run) { Downloads().Change(fileName, run); }
void MediaExpandTools::StopAllLoadTask() { Downloads().StopAll(); }
float MediaExpandTools::GetTaskAllProgress() { return Downloads().MeanProgress(); }

float MediaExpandTools::GetTaskProgress(const std::string& videoName) {
  return Downloads().Progress(AssemblyQualityPath(videoName));
}

void MediaExpandTools::VideoDeleteFile(const std::string& videoName) {
  const std::string fileName = AssemblyQualityPath(videoName);
  Downloads().Delete(fileName, downloadedPath(fileName));
}

// ---- The device

bool MediaExpandTools::GetNetWorkState() { return DeviceFacts::current().reachability == Reachability::LocalNetwork; }
bool MediaExpandTools::GetSystemRemainingMemory(int size) { return NativeUtils::CheckFreeSizeEnough(size); }

}  // namespace brelm
