#pragma once
#include "core/systems/TCoreSystem.h"

namespace engine {
class Camera;
class ScriptTable;
class Transform;
}  // namespace engine

namespace brelm {

/// The host of the scripts' module "UIFramework.UIManager", which keeps the list of open windows, hands out depths and
/// runs the controllers. A function that the module lacks is passed over.
class BrelmUIManager : public TCoreSystem<BrelmUIManager>, public IUpdateable {
 public:
  /// The module runs. Until then everything that would ask it takes a default.
  static bool IsInstance() { return InstanceIfExists() && InstanceIfExists()->m_bInstance; }
  bool m_InitDone = false;

  // ---- Controllers of the scripts, by name
  void OpenUI(const std::string& name, const Ptr<ScriptTable>& parameters);
  void CloseUI(const std::string& name, bool playCloseTween = false);
  bool IsUIOpen(const std::string& name);

  const Ptr<Transform>& GetWindowRootTrans() const { return m_windowRootTrans; }
  const Ptr<Transform>& GetUICameraTrans() const { return m_uiCameraTrans; }
  const Ptr<Camera>& GetUICamera() const { return m_uicamera; }

  void Init() override;
  void Update() override;
  void Release() override;

 private:
  bool m_bInstance = false;
  Delegate<void(float)> m_updateFunc;
  Delegate<void()> m_releaseFunc;
  Ptr<Transform> m_windowRootTrans, m_uiCameraTrans;
  Ptr<Camera> m_uicamera;
};

}  // namespace brelm
