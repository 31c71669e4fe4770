#pragma once
#include "Ground.h"

namespace brelm {

/// How the size of a download is found out.
class DownloadFileSizeThreadRequest {
 public:
  struct Modes {
    /// By asking for a range of the file in place of its header.
    bool USE_GET_RANGE_FIRST = false;
    /// In a routine of the main thread in place of a thread of its own.
    bool USE_COROUTINE_MODE = true;
  };
  static Modes& Shared() { return processState<Modes>(); }
};

}  // namespace brelm
