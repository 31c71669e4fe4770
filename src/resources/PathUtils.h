#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// Where bundles and other installed files lie. Folders end with a separator.
class PathUtils {
 public:
  static constexpr char ResourceRefPath[] = "Assets/Morva/Resources/";
  /// Below the package and the cache root: the texture files of which merged models are made.
  static constexpr char MergeTextureFolder[] = "/MergeTexture/";

  /// The bundles of the installed package; on Android an address that leads into its archive.
  static const std::string& AssetBundlePath();
  /// The bundles that updates have brought.
  static const std::string& AssetBundlePersistPath();
  /// In the cache root when the file is there, else in the package. The path brings its separator in front.
  static std::string GetHotUpdateStreamingAssetsResPath(std::string_view filePath);
};

}  // namespace brelm
