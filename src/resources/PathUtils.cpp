/*
 * Builds the two bundle folders on first use and keeps them in process state, so later calls
 * return the same strings. The packaged folder depends on whether the program runs in the editor,
 * on Android or elsewhere.
 */
#include "resources/PathUtils.h"

#include "core/files/FilePathTool.h"
#include "core/settings/BrApplication.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"

namespace brelm {
namespace {

struct BundleFolders {
  std::string _AssetBundlePath, _AssetBundlePersistPath;
};

std::string packagedBundles() {
  // Comes before the test of the platform, so an editor gets its bundle cache even where
  // BrApplication reports Android.
  if (DeviceFacts::current().isEditor())
    return replaceText(BrApplication::dataPath(), "Assets", "AssetsBundleCache") + "/Android/";
  if (BrApplication::platform() == Platform::Android)
    return concat("jar:file://", BrApplication::dataPath(), "!/assets/AssetBundle/");
  return BrApplication::streamingAssetsPath() + "/AssetBundle/";
}

}  // namespace

const std::string& PathUtils::AssetBundlePath() {
  std::string& path = processState<BundleFolders>()._AssetBundlePath;
  if (path.empty()) path = packagedBundles();
  return path;
}

const std::string& PathUtils::AssetBundlePersistPath() {
  std::string& path = processState<BundleFolders>()._AssetBundlePersistPath;
  if (path.empty()) path = FilePathTool::CachePath() + "/AssetBundle/";
  return path;
}

std::string PathUtils::GetHotUpdateStreamingAssetsResPath(std::string_view filePath) {
  return FilePathTool::GetRealPath(filePath, false);
}

}  // namespace brelm
