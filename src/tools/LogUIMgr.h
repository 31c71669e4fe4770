#pragma once
#include "core/systems/TSingleton.h"

namespace engine {
class Component;
}

namespace brelm {

/// The developer's log on the screen.
class LogUIMgr : public TSingleton<LogUIMgr> {
 public:
  /// The client runs in the internal network, as the overlay found out at the start.
  static bool& IsIntrannet() { return processState<Facts>().isIntrannet; }

  /// Only devices that are unlocked for it get the overlay.
  void Init(const Ptr<Component>& host, bool showError);

 private:
  struct Facts {
    bool isIntrannet = false;
  };
};

}  // namespace brelm
