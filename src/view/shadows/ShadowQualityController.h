#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Switches the parts of the hero's shadow rig, on whose object it is.
class ShadowQualityController : public Component {
 public:
  /// In cities only where the quality level asks for it; everywhere else always.
  static bool CheckUseProjectorShadow();
  /// A rig without "ShadowProjector" is left alone.
  void ReloadShadow(bool use);

  void onStart() override { ReloadShadow(CheckUseProjectorShadow()); }
};

}  // namespace brelm
