#pragma once
#include "core/systems/TSingleton.h"

namespace engine {
class Component;
class SceneObject;
}  // namespace engine

namespace brelm {

/// The developer's log on the screen.
class LogUIMgr : public TSingleton<LogUIMgr> {
 public:
  /// The client runs in the internal network, or has been given the overlay since.
  static bool& IsIntrannet() { return processState<Facts>().isIntrannet; }

  /// Only devices in the internal network get the overlay.
  void Init(const Ptr<Component>& host, bool showError);
  /// Gives any device the overlay, once. It outlives the scenes.
  void OpenLog();
  void Dispose() override;

  /// The overlay says that the client is testing itself.
  bool OpenAutoTest = false;

 private:
  struct Facts {
    bool isIntrannet = false;
  };

  Ptr<SceneObject> m_overlay;
};

}  // namespace brelm
