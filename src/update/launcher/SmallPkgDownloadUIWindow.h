#pragma once

#include "update/launcher/SmallPkgViews.h"

namespace brelm {

/// The small package's window at the start. It ends the fetch as soon as that is finished.
class SmallPkgDownloadUIWindow : public Component, public SmallPkgViews {
 public:
  void onStart() override;
  void onFrame() override { Poll(); }
  void onDestroy() override { StopFollowing(); }

 private:
  void OnUnzipFinished() override;
};

}  // namespace brelm
