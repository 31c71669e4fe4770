#pragma once

#include "engine/base/Delegate.h"
#include "engine/scene/Component.h"
#include "view/materials/DissolveFront.h"

namespace brelm {

/// Lets a whole building appear or vanish behind a front that sweeps over its height. Enabled only meanwhile.
class BuildingDissolveMono : public Component {
 public:
  /// Upwards, or in reverse from the top. Every callback is called once: at the end, when another sweep takes this
  /// one's place, or at once where there is nothing to sweep over.
  void HeightDissolve(float time, const Color& color, bool isReverse, const Delegate<void()>& callback, float noise,
                      float width);
  bool isDissolving() const { return m_isDissolving; }

  void onFrame() override;
  void onDestroy() override;

 private:
  void DissolingOff();

  DissolveFront m_front;
  Delegate<void()> m_callback;
  bool m_isDissolving = false;
};

}  // namespace brelm
