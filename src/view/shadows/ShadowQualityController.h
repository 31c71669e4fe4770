#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Switches the parts of the hero's shadow rig, on whose object it is.
class ShadowQualityController : public Component {
 public:
  /// At other levels of quality the hero has another shadow.
  static bool CheckUseProjectorShadow();
  /// A rig without "ShadowProjector" is left alone.
  void ReloadShadow(bool use);

  void onStart() override { ReloadShadow(CheckUseProjectorShadow()); }
};

}  // namespace brelm
