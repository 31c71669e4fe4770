#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Drags on this widget turn the camera. A tap goes to whoever is seen behind it.
class WidgetDragCamera : public Component {
 public:
  void onEnable() override;

 private:
  void PassTapOn() const;

  /// Handlers of drags add up, so they are given once.
  bool m_isRegistered = false;
};

}  // namespace brelm
