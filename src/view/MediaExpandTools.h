#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// Knows where videos lie.
class MediaExpandTools {
 public:
  /// The path or address; `location` tells its kind: 0 on the server, 2 in the package, 4 downloaded.
  static std::string GetFilePath(const std::string& fileName, int& location);
};

}  // namespace brelm
