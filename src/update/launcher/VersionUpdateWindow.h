#pragma once

#include "ui/windows/BrWindow.h"
#include "update/launcher/UpdateViews.h"

namespace brelm {

/// The update's window in the window framework, with a story to read meanwhile.
class VersionUpdateWindow : public BrWindow, public UpdateViews {
 public:
  static void Register();

  void HandleWidgetClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>&) override { Click(gb); }
  void onFrame() override { Poll(); }

 protected:
  void OnCreate() override;
  void InitView(const Ptr<Object>& parameters) override;
  void OnDisableView() override;
};

}  // namespace brelm
