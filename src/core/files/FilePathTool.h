#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "Ground.h"

namespace engine {
class Routine;
class WebRequest;
}  // namespace engine

namespace brelm {

class Record;
class RecordClass;

/// Where the files of the game lie, and how they are read and written whole.
///
/// There are two roots: the writable cache root, where updates, settings and logs go, and the package root that came
/// with the installation. A file in the cache root overrides the one of the package. Finding a path never fails: when
/// there is no such file anywhere it leads into the package, and the reading fails. Main thread only.
class FilePathTool {
 public:
  // ---- Roots, without a separator at their end

  static const std::string& CachePath();
  static const std::string& StreamPath();
  static void SetStreamPath(std::string path);
  static const std::string& AvailablePath() { return CachePath(); }
  /// With a separator at its end.
  static std::string AssetBundlePath() { return StreamPath() + "/"; }

  // ---- Paths of files

  /// Without `needSeparator` the path must bring its own in front.
  static std::string GetRealPath(std::string_view path, bool needSeparator = true);
  /// What was fetched on demand lies between the two roots. The flag of the map editor changes nothing.
  static std::string GetMapfilePath(std::string_view mapName, bool isEditMapfile = false);
  /// The same for any file of the maps' folder, named with its extension.
  static std::string GetMapDataPath(std::string_view fileName);
  static std::string GetJsonPath(std::string_view path);
  /// The script "ui.main" below `subPath`. `needCry` tells whether its bytes are enciphered: all are but the sources
  /// that a developer's editor reads.
  static std::string LuaPath(std::string_view name, bool& needCry, bool isMorva = true,
                             std::string_view endWith = ".lua", std::string_view subPath = "Lua");

  // ---- Files as a whole

  /// None, and a line in the log, when the file cannot be read.
  static std::optional<std::string> ReadFile(const std::string& path);
  /// The same for files that do not lie in the package.
  static std::optional<std::string> ReadFileStream(const std::string& path);
  static bool SaveFileBytes(const std::string& path, std::string_view bytes);
  static bool SaveFileString(const std::string& path, std::string_view text) { return SaveFileBytes(path, text); }

  /// Records that the game keeps for itself in the cache root, framed so that a damaged file is noticed. None when the
  /// file is missing, damaged or of another type.
  static Ptr<Record> LoadFile(std::string_view fileName, const RecordClass& type);
  template <class T>
  static Ptr<T> LoadFile(std::string_view fileName) {
    return as<T>(LoadFile(fileName, T::kType));
  }
  static bool SaveFile(std::string_view fileName, const Ptr<Record>& record);

  // ---- Digests

  /// Of the bytes, in lower case.
  static std::string GetMD5(std::string_view bytes);
  /// Of the file, in upper case. Throws IoError when it cannot be read.
  static std::string GenMD5(const std::string& path);
  /// The case of the letters counts.
  static bool VerifyMD5(const std::string& path, std::string_view expected);

  // ---- Sizes

  /// The count in the largest unit that it exceeds, with two decimals.
  static float ChangeUnit(float bytes);
  /// The same as the player reads it.
  static std::string GetStrUnit(float bytes);

  // ---- Archives

  /// Packs the folder with all below it into "<path>.zip".
  static void FastZipCompress(const std::string& path);
  /// Unpacks "<folder>.zip" into the folder. An entry that would land outside of it throws FormatError.
  static void FastZipUnCompress(const std::string& path);

  // ---- Downloads without a time-out or a second try; a missing callback is passed over

  using TextCallBack = Delegate<void(const std::string&)>;
  using RequestCallBack = Delegate<void(const Ptr<WebRequest>&)>;
  static Routine WWWDownloadFile(std::string address, RequestCallBack success, RequestCallBack failure);
  /// Hands over the answer's bytes, of a failed request as well.
  static Routine WWWDownloadBytes(std::string address, TextCallBack success, TextCallBack failure);
  /// Hands over the answer's text, of a failed request the error.
  static Routine WWWDownloadText(std::string address, TextCallBack success, TextCallBack failure);
  /// Logs an error and calls the callback that the finished request asks for.
  static void HandleWWWDownload(const Ptr<WebRequest>& request, const RequestCallBack& success,
                                const RequestCallBack& failure);
};

}  // namespace brelm
