#pragma once
#include "Ground.h"

namespace brelm {

/// Finds words that players may not write.
class BannedWordChecker {
 public:
  /// Reads the words of all languages. Once per process, from any thread.
  static void Init();
};

}  // namespace brelm
