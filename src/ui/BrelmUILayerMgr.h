#pragma once
#include "core/systems/TSingleton.h"
#include "ui/windows/WindowTypes.h"

namespace engine {
class Camera;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class BrWindow;

/// The place of one shown window among the others.
struct CLayerData : Object {
  static constexpr int M_PER_LAYER_OFFSET = 10000, M_PER_ITEM_OFFSET = 1000;

  std::string m_windowName;
  /// Its static layer, or a running number above 10.
  int m_index = 0;
  /// -1 for none.
  int m_staticLayer = -1;
  /// What is added to the depths of its panels.
  int depth = 0;
  BrelmUILayerType m_layerType = BrelmUILayerType::NormalLayer;
  bool isFullScreen = false;
  /// The cameras of the models that it shows, and whether they were last switched on.
  List<Ptr<SceneObject>> m_3DViewCameraList;
  bool isVisible = true;

  void Add3DViewCamera(const Ptr<Camera>& camera);
  void SetCameraActive(bool active);
};

/// Knows the shown windows in the order in which they came, gives their panels their depths, and tells who covers whom.
/// The depths in a template are relative; the scripts hand out the depth of each window.
class BrelmUILayerMgr : public TSingleton<BrelmUILayerMgr> {
 public:
  using Layers = List<Ptr<CLayerData>>;
  /// The layer of all objects of the interface.
  static constexpr int UILayer = 21;

  // ---- A window is shown, and hidden again. The latter tells the scripts.
  void ApplyWindowLayer(const Ptr<BrWindow>& window);
  void RecyleWindowLayer(const Ptr<BrWindow>& window, const std::string& name);

  // ---- Of one window; nothing happens for one that is not shown
  Ptr<CLayerData> GetLayerData(const std::string& name) const;
  void ChangeLayerDepth(const std::string& name, int depth);
  /// Gives the panels of a view the depth of its window.
  void SetChildViewDepth(const Ptr<SceneObject>& viewObject, const std::string& windowName);
  void ApplyViewLayer(const std::string& windowName, const Ptr<Transform>& view);
  static void ApplyUIViewLayer(const Ptr<SceneObject>& gb);
  void Add3DViewCamera(const Ptr<BrWindow>& window, const Ptr<Camera>& camera);
  /// -1 for one that is not shown.
  float GetCameraDepthByWindow(const Ptr<BrWindow>& window, bool = false) const;
  float GetCameraDepthByWindowName(const std::string& name, bool = false) const;
  /// What the scripts say, else what its settings do.
  int GetWindowUILayerType(const std::string& name) const;

  // ---- Covering
  /// No full-screen window covers it.
  bool IsVisible(const std::string& name) const;
  /// The window that was shown last has covered it.
  bool WindowIsJustInvisible(const std::string& name) const;
  /// The lowest of those that are not covered.
  Ptr<CLayerData> GetTopFullScreenWindow() const;
  /// What a full-screen window covers, the latest first, down to the next one that is full-screen.
  Layers GetUnderFullWindowCameras(const Ptr<BrWindow>& window) const;
  /// The same by name, which also knows a window that is being destroyed.
  Layers GetCoveredBy(const std::string& name) const;

  // ---- The top
  /// By depth; hints and the small helpers of the city do not count. Empty for none.
  std::string GetTopWindowName() const { return FindTopNames().first; }
  /// The one that was the top before that came.
  std::string GetSecondTopWindowName() const { return FindTopNames().second; }
  /// The latest full-screen window or main screen.
  Ptr<BrWindow> GetTopWindow() const;
  bool CheckTopWindowIsMain() const;
  std::string GetGuideTopWindowName() const;

  void OnHideAllUI(bool hide) { m_isHidingUI = hide; }
  bool m_isHidingUI = false;

 private:
  std::pair<std::string, std::string> FindTopNames() const;
  int NextIndex() const;

  Layers m_useWindowLayerLs, m_visibleWindowLayerLs, m_justInvisivleWindowLayerLs;
};

}  // namespace brelm
