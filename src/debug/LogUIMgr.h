#pragma once
#include "Ground.h"

namespace brelm {

/// The developer's log on the screen.
class LogUIMgr {
 public:
  /// The client runs in the internal network, as the overlay found out at the start.
  static bool& IsIntrannet() { return processState<Facts>().isIntrannet; }

 private:
  struct Facts {
    bool isIntrannet = false;
  };
};

}  // namespace brelm
