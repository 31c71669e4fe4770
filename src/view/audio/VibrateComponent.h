#pragma once
#include "Ground.h"
#include "engine/base/Delegate.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Tells a script that the player has shaken the phone: once, each time that it has been armed.
class VibrateComponent : public Component {
 public:
  /// The threshold is a change of acceleration between two frames, in units of gravity. 0 never fires.
  void Init(float threshold, const Delegate<void()>& action);
  void SetNeedCheck(bool needsCheck);
  void ShakePhone() {}

  void onFrame() override;
  void onDestroy() override { callback = nullptr; }

 private:
  Vector3 preVec;
  float dis = 0;
  Delegate<void()> callback;
  bool needCheck = false;
};

}  // namespace brelm
