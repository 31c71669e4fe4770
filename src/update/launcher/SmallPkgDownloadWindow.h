#pragma once

#include "ui/windows/BrWindow.h"
#include "update/launcher/SmallPkgViews.h"

namespace brelm {

/// The small package's window in the window framework. It has a story to read, so it ends the fetch only when the
/// player touches the note that all is there.
class SmallPkgDownloadWindow : public BrWindow, public SmallPkgViews {
 public:
  void HandleWidgetClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>&) override { Click(gb); }
  void onFrame() override;

 protected:
  void OnCreate() override;
  void InitView(const Ptr<Object>& parameters) override;
  void OnDisableView() override;

 private:
  void OnUnzipFinished() override;
  void OnClickSkipVideo();
};

}  // namespace brelm
