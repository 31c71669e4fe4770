/*
 * Cuts asset paths into name and extension, and searches for the file that a reference means,
 * asking the caller which paths exist.
 */
#include "engine/assets/AssetPath.h"

#include "engine/base/Text.h"

namespace engine {
namespace {

/// Where the dot of the extension stands, or the end.
size_t dot(std::string_view path) {
  const size_t dot = path.rfind('.'), slash = path.rfind('/');
  // A dot in a folder doesn't count: "v1.2/readme" has no extension.
  const bool isInName = dot != std::string_view::npos && (slash == std::string_view::npos || dot > slash);
  return isInName ? dot : path.size();
}

}  // namespace

std::string AssetPath::extension(std::string_view path) {
  const size_t at = dot(path);
  return at == path.size() ? std::string() : std::string(path.substr(at + 1));
}

std::string AssetPath::withoutExtension(std::string_view path) { return std::string(path.substr(0, dot(path))); }

// Without a slash, npos + 1 is 0 and the whole path is kept.
std::string AssetPath::name(std::string_view path) { return withoutExtension(path.substr(path.rfind('/') + 1)); }

std::string AssetPath::resolve(const std::string& file, std::string_view reference,
                               const Delegate<bool(const std::string&)>& exists) {
  const std::string wanted = lowerText(std::string(reference));
  for (std::string folder = file; !folder.empty();) {
    const size_t slash = folder.rfind('/');
    // For "Sun.png" in "a/b/c.mat" this tries "a/b/sun.png", "a/sun.png" and "sun.png", then ends
    // as the folder is empty.
    folder.resize(slash == std::string::npos ? 0 : slash);
    std::string path = folder.empty() ? wanted : concat(folder, "/", wanted);
    if (exists(path)) return path;
  }
  return {};
}

}  // namespace engine
