#pragma once
#include "engine/ui/tweens/UiSpring.h"

namespace engine {

/// Pulls a panel with its content, while the region that the panel shows stays where it is.
class UiSpringPanel : public UiSpring {
 public:
  UiSpringPanel() { ignoresTimeScale = true; }

 protected:
  void moveTo(const Vector3& place) override;
};

}  // namespace engine
