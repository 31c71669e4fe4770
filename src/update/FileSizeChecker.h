#pragma once

namespace brelm {

/// Asks the content server how large its files are.
class FileSizeChecker {
 public:
  /// Questions at a time, 1 to 20.
  static void SetMaxConcurrent(int count);
};

}  // namespace brelm
