#pragma once
#include <string>

#include "resources/FilePathTool.h"

namespace brelm {

/// Where the files of the game lie, for who names them with their separator in front.
class PathUtils {
 public:
  /// In the cache root when the file is there, else in the package.
  static std::string GetHotUpdateStreamingAssetsResPath(std::string_view filePath) {
    return FilePathTool::GetRealPath(filePath, false);
  }
};

}  // namespace brelm
