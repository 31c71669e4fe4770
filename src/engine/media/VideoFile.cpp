/*
 * Works out the length and size of a video from its address or from a short text that describes
 * it. Web addresses, longer files and files that do not begin with a length keep the defaults,
 * while a missing file gives nothing.
 */
#include "engine/media/VideoFile.h"

#include "engine/base/Error.h"
#include "engine/data/Yaml.h"
#include "engine/device/FileStore.h"
#include "engine/math/NumberList.h"
#include "engine/math/Vector2.h"

namespace engine {
namespace {

/// No text that describes a video is longer.
constexpr int64_t kLongestText = 1000;

}  // namespace

std::optional<VideoFile> VideoFile::open(const std::string& address) {
  VideoFile video;
  if (address.starts_with("http://") || address.starts_with("https://")) return video;
  if (!FileStore::isFile(address)) return {};
  // Asked before reading, so that a large film is not loaded into memory.
  if (FileStore::size(address) > kLongestText) return video;
  const std::string bytes = FileStore::read(address);
  if (!bytes.starts_with("length:")) return video;
  const TextNode text = parseYaml(bytes, address);
  video.length = text.get("length", video.length);
  const Vector2 size = text.get("size", Vector2(1280, 720));
  // Written as a negation so that NaN fails too.
  if (!(size.x >= 1 && size.y >= 1 && size.x <= 8192 && size.y <= 8192)) text.fail("a video has a size in pixels");
  video.width = static_cast<int>(size.x);
  video.height = static_cast<int>(size.y);
  return video;
}

}  // namespace engine
