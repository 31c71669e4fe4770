#pragma once

#include "Ground.h"

namespace brelm {

/// Where a file that a server has named lies below the folder that it is meant for. One slash in front means nothing.
/// A name that could lead anywhere else throws FormatError.
inline std::string localPath(std::string_view name) {
  const std::string_view path = name.substr(name.starts_with('/'));
  const bool leadsAstray =
      std::ranges::any_of(splitText(path, "/"), [](const std::string& part) { return part.empty() || part == ".."; });
  if (leadsAstray || path.find_first_of(std::string_view("\\\0", 2)) != path.npos)
    throw FormatError(concat("\"", name, "\" is no name for a file"));
  return std::string(path);
}

/// What such a name stands for is unpacked when it has come.
inline bool isArchive(std::string_view name) { return name.find(".zip") != name.npos; }

inline std::string folderOf(const std::string& path) { return path.substr(0, path.rfind('/')); }

}  // namespace brelm
