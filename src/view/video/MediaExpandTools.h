#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

class VideoDownloads;

/// Knows where videos lie, and fetches those that the package does not have. Main thread only.
///
/// A video name is what scripts and tables say, "intro.mp4"; a file name is that of one quality, "intro_H.mp4".
class MediaExpandTools {
 public:
  /// The kinds of places, by the numbers that players of videos know.
  static constexpr int kOnServer = 0, kInPackage = 2, kDownloaded = 4;

  // ---- Names and places
  static std::string AssemblyQualityPath(const std::string& videoName, bool high = true);
  /// The first of cache, small package and package that has the file; else its address on the server.
  static std::string GetFilePath(const std::string& fileName, int& location);
  static std::string GetFileNetworkPath(const std::string& fileName);
  /// Kind 1 is the path in the cache, 0 that inside the package.
  static std::string GetFileInfoPath(int kind, const std::string& file);
  static bool FileInStreaming(const std::string& packagePath);

  // ---- Whether a video is on the device
  static bool VideoLocalExists(const std::string& fileName);
  static bool FileIsExist(const std::string& videoName);
  static bool VideoDownState(const std::string& videoName) { return FileIsExist(videoName); }
  /// The first answer is kept until a download ends or the video is deleted.
  static bool GettVideoDownStateFromCache(const std::string& videoName);
  static bool FileIsStreamingExist(const std::string& videoName);

  // ---- Downloads; see VideoDownloads
  static void AddDownLoadTask(const std::string& fileName);
  static void StartDownLoad();
  static void ChangeLoadTask(const std::string& fileName, bool run);
  static void StopAllLoadTask();
  static float GetTaskProgress(const std::string& videoName);
  static float GetTaskAllProgress();
  static void VideoDeleteFile(const std::string& videoName);
  static VideoDownloads& Downloads();

  // ---- The device
  /// Whether it is on a local network.
  static bool GetNetWorkState();
  static bool GetSystemRemainingMemory(int size);
};

}  // namespace brelm
