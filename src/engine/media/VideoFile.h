#pragma once
#include <optional>
#include <string>

namespace engine {

/// What players know of a video. A file of moving pictures is taken as it is and says nothing; a text says how long and
/// how large the video is:
///
///   length: 12
///   size: [1920, 1080]
struct VideoFile {
  float length = 0.1f;
  int width = 1280, height = 720;

  /// Nothing when there is no such file. Whatever lies in the web is there.
  static std::optional<VideoFile> open(const std::string& address);
};

}  // namespace engine
