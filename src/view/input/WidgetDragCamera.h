#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Drags on this widget turn the camera.
class WidgetDragCamera : public Component {
 public:
  void onEnable() override;

 private:
  /// Handlers of drags add up, so they are given once.
  bool m_isRegistered = false;
};

}  // namespace brelm
