#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// Small files that are written whole.
class BrelmFileUtil {
 public:
  /// Opens the way into the installed package. Once per process, on the main thread.
  static void Init();
  /// A failure is logged.
  static void SaveFile(const std::string& path, std::string_view text);
};

}  // namespace brelm
