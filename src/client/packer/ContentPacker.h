#pragma once
#include <string>

namespace brelm {

/// Turns the readable sources of the game into a package as players install it; content/README.md tells what lies
/// where.
class ContentPacker {
 public:
  /// Replaces the package. Throws FormatError with file and line for a source that cannot be used, and InvalidArgument
  /// for a folder that is something else than an older package.
  static void Pack(const std::string& sources, const std::string& package);
};

}  // namespace brelm
