#pragma once

#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Faces the main camera and stays upright.
class SfxVerticalBillboard : public Component {
 public:
  void onFrame() override;
};

}  // namespace brelm
