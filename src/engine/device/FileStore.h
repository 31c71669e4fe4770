#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Containers.h"

namespace engine {

/// The folders of the device, and whole files. From any thread.
///
/// A path may also be written as an address: "file://..." leads to the file, "jar:file://...!/assets/x" to x in the
/// package folder.
class FileStore {
 public:
  enum class Folder {
    /// Where the program keeps what it must find again.
    Persistent,
    /// What the system may delete when space runs short.
    Cache,
    /// What was installed with the program; read only.
    Package,
    /// The project's sources, when run by a developer.
    Project,
  };
  /// Without a slash at the end. Until they are set they lie in a folder that goes when the process ends.
  static std::string folder(Folder folder);
  static void setFolder(Folder folder, std::string path);
  /// The path that an address leads to, for who opens the file otherwise.
  static std::string pathOf(const std::string& address);

  /// Throws IoError.
  static std::string read(const std::string& path);
  /// Nothing when the file is missing or cannot be read.
  static std::optional<std::string> tryRead(const std::string& path);
  /// Makes missing folders, writes beside the old file and then takes its place: a failure, an IoError, leaves the old
  /// content.
  static void write(const std::string& path, std::string_view bytes);
  /// Throws IoError.
  static void append(const std::string& path, std::string_view bytes);

  static bool isFile(const std::string& path);
  static bool isFolder(const std::string& path);
  /// In bytes; -1 when there is no such file.
  static int64_t size(const std::string& path);
  /// What lies in the folder, in alphabetical order, by its path from there; folders end with a slash.
  static List<std::string> list(const std::string& folder, bool withSubfolders = false);
  static void makeFolder(const std::string& path);
  /// A file, or a folder with all that is in it. Tells whether there was one; throws IoError when it does not go.
  static bool remove(const std::string& path);
  /// Replaces a file that is there already. Throws IoError.
  static void move(const std::string& from, const std::string& to);

  // ---- For tests

  /// Reading this file fails from now on.
  static void breakFile(const std::string& path);
};

}  // namespace engine
