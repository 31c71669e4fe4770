#pragma once
#include <optional>
#include <string>

#include "Ground.h"

namespace brelm {

/// Whole files, from the file system and from inside the installed package. Reading blocks, and works on any thread.
class BrelmFileUtil {
 public:
  /// Opens the way into the installed package. Once per process, on the main thread.
  static void Init();
  /// Nothing is read from the package any more.
  static void OnAppQuit();

  // ---- From the package, by path or address. None when the file cannot be read.
  static std::optional<std::string> ReadFile(const std::string& filename) { return LoadFileByData(filename); }
  static std::optional<std::string> LoadFileByData(const std::string& filePath);
  static std::optional<std::string> WWWLoadFile(const std::string& filePath);
  /// An empty file counts as none.
  static bool IsExsits(const std::string& filename);

  // ---- From wherever the path leads
  static std::optional<std::string> ReadAssetFile(const std::string& path);
  /// A missing file is logged.
  static std::optional<std::string> ReadAssetString(const std::string& path);
  static std::optional<std::string> ReadFileStream(const std::string& path);

  /// A failure is logged.
  static void SaveFile(const std::string& path, std::string_view text);
};

}  // namespace brelm
