#pragma once
#include "core/systems/TCoreSystem.h"

namespace engine {
class Camera;
class Transform;
}  // namespace engine

namespace brelm {

/// Opens, stacks and closes the windows.
class BrelmWindowMgr : public TCoreSystem<BrelmWindowMgr> {
 public:
  /// The windows are ready to be opened.
  bool m_InitDone = false;
  /// That which draws them.
  Ptr<Camera> m_uicamera;

  /// In the interface's own pixels.
  int GetScreenWidth() const;

  /// Reads the list of all windows, again at every call.
  void InitWindowConfigDic();
  /// Closes all windows but those that stay across scenes.
  void ClearWindow(bool isMainCity);
  /// Hides every open window but those named.
  void HiddenWindow(const List<std::string>& names);
  /// Shows again what that has hidden.
  void RecoveryHideWindow();
  int GetTopBarWinCount() const;
  bool CheckWindowOpen(const std::string& name) const;
  /// Opens or closes a window. What `state` and `parameters` mean is up to the window.
  void SetWindowStatus(const std::string& name, bool open, int state, const Ptr<Object>& parameters,
                       const Ptr<Transform>& parentRoot, bool isSync);

  void Init() override;
};

}  // namespace brelm
