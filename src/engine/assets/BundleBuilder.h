#pragma once
#include <string>

#include "engine/base/Containers.h"

namespace engine {

/// Makes bundles; see BundleFile.
class BundleBuilder {
 public:
  struct Entry {
    /// In lower case, as the game asks for it.
    std::string path;
    /// The extension.
    std::string kind;
    /// Other assets that it refers to, each once: by path when they are in this bundle, otherwise as they are written
    /// (AssetPath::resolve finds those in other bundles).
    List<std::string> needs;
  };

  /// Packs all files below the folder, hidden ones left out. Their paths begin with `prefix`, which is empty or ends
  /// with a slash. The same files give the same bundle, byte by byte. Throws FormatError for a file that no game could
  /// read, IoError when files cannot be read or written.
  static List<Entry> build(const std::string& folder, const std::string& bundle, const std::string& prefix = "");
};

}  // namespace engine
