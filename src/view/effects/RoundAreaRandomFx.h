#pragma once

#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Drops copies of an effect around itself for a while each time it is switched on, and switches its object off three
/// seconds later. It does nothing before `Init`.
class RoundAreaRandomFx : public Component {
 public:
  /// A RoundAreaRandomFxData on the same object holds over the fields below.
  void Init();

  void onEnable() override;
  void onDisable() override;
  void onFrame() override;

  Ptr<SceneObject> FxObject;
  /// Seconds between two drops, of all dropping, and before the first.
  float Interval = 1, time = 0, delay = 0;
  int radius = 0;
  /// Inactive copies that `Init` makes. With none there are no drops either.
  int init_num = 0;
  float createFxDuration = 0;

 private:
  void Drop();

  bool m_available = false, m_isShowing = false;
  float m_showTime = 0;
  int m_dropNum = 0;
};

}  // namespace brelm
