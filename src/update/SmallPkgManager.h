#pragma once
#include "core/systems/TSingleton.h"

namespace engine {
class Component;
}

namespace brelm {

/// Fetches what a small installation package has left out.
class SmallPkgManager : public TSingleton<SmallPkgManager> {
 public:
  /// Downloads at a time.
  static int& m_maxDownloadNum() { return processState<Limits>().downloads; }

  /// Calls back at once when the installed package is a full one.
  void StartFetch(const Delegate<void()>& endCallback, const Ptr<Component>& host);

 private:
  struct Limits {
    int downloads = 4;
  };
};

}  // namespace brelm
