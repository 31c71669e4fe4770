#pragma once
#include "core/systems/TCoreSystem.h"
#include "resources/ResourceTypes.h"
#include "ui/windows/WindowTypes.h"

namespace engine {
class Camera;
class SceneObject;
class ScriptTable;
class Transform;
class Vector3;
}  // namespace engine

namespace brelm_resource {
struct ResWindowConfig;
}

namespace brelm {

class BaseUIViewComponent;
class BrWindow;
struct BrelmViewData;

/// Owns the loaded windows. One is opened by the name of its template:
///
///   BrelmWindowMgr::Instance()->SetWindowStatus("BagWindow", true);
///
/// The scripts are asked whether it may, and for its depth; the template is loaded; the class of that name, or else an
/// adapter to the script of that name, is put on it and shown. A full-screen window pauses those that it covers. A
/// closed window is destroyed, so that every opening begins with a fresh template.
class BrelmWindowMgr : public TCoreSystem<BrelmWindowMgr>, public IResetable {
 public:
  static constexpr int UICameraDepth = 2;
  using View = Ptr<BaseUIViewComponent>;
  using ViewCallback = Delegate<void(const View& view)>;
  using ObjectCallback = Delegate<void(const Ptr<SceneObject>& gb)>;

  /// What must be known of a window before its template is there.
  struct CWindowConfigInfo {
    bool isFullScreen = false;
    BrelmUILayerType layerType{};
    BrelmUIPriorityType prioType{};
  };

  /// The windows are ready to be opened.
  bool m_InitDone = false;
  /// The root of the interface, the parent of all windows, and the camera that draws them.
  Ptr<Transform> m_uiRootTrans, m_windowRootTrans, m_uiCameraTrans;
  Ptr<Camera> m_uicamera;
  float m_uiRootScale = 0, m_cameraSize = 1;
  /// Milliseconds for which a closed window stays loaded.
  int64_t m_destoryDelayTime = 0;

  // ---- Opening and closing
  /// What `state` and `parameters` mean is up to the window. Of several requests during its load the last counts.
  /// Closing by name plays no tweens.
  void SetWindowStatus(const std::string& name, bool open, int state = 0, const Ptr<Object>& parameters = nullptr,
                       const Ptr<Transform>& parentRoot = nullptr, bool isSync = false);
  /// Those that do not stay.
  void CloseAllWindowExcept();
  /// All but main screens, notices, the network's and those that stay across scenes. The given one plays its tweens, or
  /// stays.
  void CloseAllPopWindows(const View& view);
  void CloseAllPopWindowExcept(const View& view);
  /// All but those that stay across scenes, and nothing that is loading will open.
  void ClearWindow(bool recovery);
  /// A change of scene has cancelled what was loading: nothing else would tell those who wait, and they may ask anew.
  void OnLoadsDropped();

  // ---- Views
  /// Loads a view for a window. It hears of the view, or that none will come.
  void SetViewOpenStatus(const std::string& viewName, const Ptr<Transform>& parentRoot, RessStorgeType storeType,
                         const ViewCallback& callback, bool isSync, const Delegate<void()>& dropped = nullptr);
  /// The window no longer waits for that view; others may.
  void DropViewRequests(const std::string& viewName, const Ptr<Transform>& window);
  /// Loads a template for a script, which puts no class on it. A failure calls nothing.
  void LoadUIView(const std::string& viewName, const Ptr<Transform>& parent, const ObjectCallback& callback,
                  bool isSync = false);
  /// Into its parent's place, and onto the layer of the interface.
  static void InitUIView(const Ptr<SceneObject>& gb);
  /// Throws InvalidCast when the class of the view's name is no view.
  static View CreateBaseUIView(const Ptr<SceneObject>& gb, const Ptr<BrelmViewData>& viewData);

  // ---- Questions
  /// A loaded one, or none.
  Ptr<BrWindow> GetWindow(const std::string& name) const;
  bool IsLoading(const std::string& name) const { return m_loadingTempData.contains(name); }
  List<Ptr<BrWindow>> GetAllWindow() const;
  Ptr<ScriptTable> GetWindowLua(const std::string& name) const;
  Ptr<ScriptTable> GetViewLua(const std::string& windowName, const std::string& viewName) const;
  /// What the scripts say, if they do: for them a window is open while it loads.
  bool CheckWindowOpen(const std::string& name) const;
  /// That of the hints does not count.
  int GetShowWindowNum() const;
  static bool CheckIsHintUIWin(const std::string& name) { return name == BrelmWindowName::HintUIWindow; }
  /// nullptr for a window that the configuration does not name.
  const CWindowConfigInfo* GetWindowConfigInfo(const std::string& name) const { return m_windowConfigDic.get(name); }
  const OrderedMap<std::string, Ptr<brelm_resource::ResWindowConfig>>& GetWindowConfigDic() const {
    return m_winConfgDic;
  }
  /// The window table does not want it kept.
  bool WindowCanDestroy(const std::string& name) const;

  // ---- While a window with a top bar is open, actors make no sounds
  void AddTopBarWindow(const std::string& name);
  void RemoveTopBarWindow(const std::string& name) { m_topBarWinList.remove(name); }
  int GetTopBarWinCount() const { return m_topBarWinList.count(); }

  // ---- Out of the way of a camera's show
  /// Deactivates every open window but those named.
  void HiddenWindow(const List<std::string>& names);
  /// Shows again what that has hidden.
  void RecoveryHideWindow();
  void RecoveryHideWindows(const List<std::string>& names);
  void OnHideAllUI(bool hide);

  // ---- While covered windows play their pause tweens, no widget hears of touches
  void AddWindowPauseTimer(float seconds);
  void StopWindowPauseTimer();
  /// That window resumes: a pause that waits for it ends.
  void CheckWindowIsPause(const std::string& name);

  /// `change` is the way from its old depth to the new one.
  void ResetUIPanelDepth(const std::string& windowName, int newDepth, int change);
  /// A window has been hidden.
  void AddWindowToDestoryList(const Ptr<BrWindow>& window);
  /// For developers: once the window is out of sight, its script is read anew.
  void ReloadLuaWindowScript(const std::string& name);

  // ---- The screen in the interface's own pixels, as it was when first asked for
  int GetScreenWidth() const;
  int GetScreenHeight() const;
  /// What the device's notch takes away at each side.
  static int GetUIOffset();
  static void SetUIWidthAdaptationValue(int offset);
  /// The way in the world from the middle of the screen to one of `UiAnchor::Side`, with the node's own offsets.
  Vector3 GetAnchorPostion(int side, const Ptr<Transform>& trans) const;
  static Vector3 GetAnchorPostion(int side, const Ptr<Transform>& trans, int width, int height);

  // ---- As a core system
  void Init() override;
  /// Reads the window table, again at every call.
  void InitWindowConfigDic();
  int GetExecuteOrder(SystemModuleType type) const override;
  /// A logout drops all timers: nothing may go on waiting for one.
  void Reset() override;
  /// The root of the interface goes with it.
  void Dispose() override;

 private:
  struct LoadingUIViewTempData {
    int state = 0, depth = 0;
    Ptr<Object> parameters;
    Ptr<Transform> parentRoot;
  };
  struct LoadingViewTempData {
    Ptr<Transform> parentRoot;
    ViewCallback callback;
    Delegate<void()> dropped;
  };
  struct LuaLoadingUIViewTempData {
    Ptr<Transform> parentRoot;
    ObjectCallback callback;
  };
  using Instanced = void (BrelmWindowMgr::*)(const Ptr<InstanceObject>& instance, const std::string& name);
  using Failed = void (BrelmWindowMgr::*)(const std::string& name);

  // The start
  void InitMgrCor();
  void InitHooks();
  void InitUICamera();
  void InitWindowConfigList();
  void OnDispose();

  // Loading
  CWindowConfigInfo ConfigOf(const std::string& name) const;
  void SetWindowstatusHandle(const Ptr<BrWindow>& window, const LoadingUIViewTempData& request);
  void CreateInstantiateAsset(const std::string& name, RessStorgeType storeType, bool isSync, Instanced done,
                              Failed failed);
  void CreateUIWindowCallback(const Ptr<InstanceObject>& instance, const std::string& name);
  void InitializeInstanceFailCallback(const std::string& name);
  void RemoveLoadingViewTempDataByName(const std::string& viewName);
  void CreateUIViewCallback(const Ptr<InstanceObject>& instance, const std::string& viewName);
  void LoadUIViewInitializeCallback(const Ptr<InstanceObject>& instance, const std::string& viewName);
  void LoadUIViewFailCallback(const std::string& viewName) { m_luaLoadingUIViewTempData.remove(viewName); }

  // Pausing and releasing
  void PauseCoveredWindows();
  void DealPreCheckCameraWindows();
  /// The latest first; `animated` alone plays its tweens.
  void CloseWindows(const Delegate<bool(const BrWindow&)>& isMeant, const View& animated = nullptr);
  void ReleaseWindow(const Ptr<BrWindow>& window);
  void RemoveWindowFromDestoryList(const Ptr<BrWindow>& window);
  void WindowDestoryTimer();
  /// Those whose time is not after this one.
  void ReleaseWaitingWindows(int64_t time, const char* logLine);
  void ClearDestoryWindowOnLeave();

  OrderedMap<std::string, CWindowConfigInfo> m_windowConfigDic;
  OrderedMap<std::string, Ptr<brelm_resource::ResWindowConfig>> m_winConfgDic;
  OrderedMap<std::string, Ptr<BrWindow>> m_windowDic;
  OrderedMap<std::string, LoadingUIViewTempData> m_loadingTempData;
  OrderedMap<std::string, List<LoadingViewTempData>> m_loadingViewTempData;
  OrderedMap<std::string, List<LuaLoadingUIViewTempData>> m_luaLoadingUIViewTempData;
  OrderedMap<std::string, Ptr<Transform>> m_hideWindowDic;
  List<std::string> m_topBarWinList;

  /// 0 while no pause runs.
  int pauseWindowTimerSeq = 0;
  List<std::string> m_OnPauseWindowNameList;
  /// Shown since the scripts were last asked about the scene's camera.
  List<Ptr<BrWindow>> preCheckCameraWindowList;
  List<Ptr<BrWindow>> m_destoryList;
  int m_frameCount = 0;
  mutable int m_screenWidth = -1, m_screenHeight = -1;
};

}  // namespace brelm
