#pragma once
#include <string>
#include <string_view>

#include "engine/base/Delegate.h"

namespace engine {

/// What the paths of assets say: "ui/common.atlas" has the extension "atlas" and the name "common".
class AssetPath {
 public:
  static std::string extension(std::string_view path);
  static std::string withoutExtension(std::string_view path);
  static std::string name(std::string_view path);

  /// The asset that a reference in a file means: the path is looked for beside the file, then in each folder above it
  /// up to the root. Empty when it exists nowhere.
  static std::string resolve(const std::string& file, std::string_view reference,
                             const Delegate<bool(const std::string&)>& exists);
};

}  // namespace engine
