#pragma once

#include "engine/scene/Transform.h"
#include "update/launcher/UpdateViews.h"

namespace brelm {

/// The update's window at the start, when there is no window framework yet.
class VerUpdateUIWindow : public Component, public UpdateViews {
 public:
  void onWake() override {
    Attach(*transform());
    RegisterButtons();
    StartCheck();
  }
  void onFrame() override { Poll(); }
  void onDestroy() override { Forget(); }
};

}  // namespace brelm
