#pragma once
#include "Ground.h"
#include "engine/scene/ComponentClass.h"

namespace brelm {

/// A component that tells one callback when it is switched on and off, for those who cannot override anything: scripts.
class BrMonobehaviour : public Component {
 public:
  void Init(Delegate<void(bool active)> activeCallBack) { m_ActiveCallBack = std::move(activeCallBack); }

  void onEnable() override {
    if (m_ActiveCallBack) m_ActiveCallBack(true);
  }
  void onDisable() override {
    if (m_ActiveCallBack) m_ActiveCallBack(false);
  }
  void onDestroy() override {
    m_isDestroy = true;
    m_ActiveCallBack = nullptr;
  }

  /// For what arrives later, such as a finished load: the component is gone.
  bool m_isDestroy = false;

 private:
  Delegate<void(bool)> m_ActiveCallBack;
};

}  // namespace brelm
