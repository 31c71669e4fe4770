#pragma once

#include "engine/scene/Routine.h"
#include "update/UpdateCheckResult.h"

namespace brelm {

/// Finds out which files an update changes, and puts them into the cache once they are all there.
///
/// The process may be killed at any moment. So files are fetched into a folder of their own; they go into the cache
/// before the list that describes them, that before the version is stored, and that before the folder goes. Whatever was not finished looks undone
/// to the next start, which compares again and uses what it finds whole in that folder.
class AssetUpdateMgr {
 public:
  static constexpr char CONFIG_NAME[] = "assets_md5.json", TEMP_PATH[] = "TempUpdate";

  static std::string TempFolder();
  /// A move of files into the cache has begun and not ended.
  static bool IsHalfMoved();
  /// Fills the result's lists, or its error. `IsResourceUpdate` then tells whether anything has to be fetched.
  static Routine GetAssetInfo(Ptr<UpdateCheckResult> result);
  /// The files of this compare, and nothing else that lies there; then the version. Throws IoError when one does not
  /// move.
  static void DownloadEnd(const UpdateCheckResult& result);
  static void SaveVersion(const UpdateCheckResult& result);
  /// The file in the cache that names what the running update fetches, for developers.
  static const std::string& CurrentUpdateAssetsCfg() { return Shared().CurrentUpdateAssetsCfg; }

 private:
  struct State {
    std::string CurrentUpdateAssetsCfg;
  };
  static State& Shared() { return processState<State>(); }

  static void SaveCfg(const std::string& folder, const std::string& fileName, const Json& content);
  static void SaveRecord(const UpdateCheckResult& result);
  static void MoveDownFile(const std::string& path);
};

}  // namespace brelm
