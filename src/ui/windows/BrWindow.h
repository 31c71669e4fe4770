#pragma once
#include <optional>

#include "ui/windows/BaseUIViewComponent.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

/// A view of a window; the window itself is its first.
struct UIViewInfo {
  bool m_initShow = false;
  Ptr<BaseUIViewComponent> m_view;
};

/// A view that a window has sent for, and what it is to do when it arrives.
struct UIViewLoadingInfo {
  enum class Wish { Undecided = 0, Show = 2, Hide = 3 };
  Wish m_state = Wish::Undecided;
  Ptr<Object> m_parameters;
  bool m_initShow = false;
  /// Its object stays active after it is shown.
  bool m_initActive = true;
};

/// A view that the window manager opens by name, and that loads further views into itself.
///
///   ShowWindow -> open -> DisableSelf -> closing (its tweens play) -> RealCloseWindow -> hidden -> Release
///
/// Hidden, it is released and destroyed at once. That may happen inside any of its own callbacks: every step here holds
/// the window, and looks again whether it is still due.
class BrWindow : public BaseUIViewComponent {
 public:
  using ClickCheck = Delegate<bool()>;

  std::string m_windowName;
  /// Its own node.
  Node m_winParentTrans;
  /// Counts the requests to reload its script: only the latest is carried out.
  int mReloadLuaWindowTimeID = 0;

  bool m_open() const { return _open; }
  bool isOepnTheWindow() const { return _open; }
  const Ptr<Object>& GetOpenParams() const { return m_ShowWindowParameters; }
  /// That of the panel on its own node; 0 without one.
  int GetWindowDepth() const;
  /// False without settings.
  bool IsFullScreen() const;
  /// The scripts' table of one of its views; none for a view that is no script.
  Ptr<ScriptTable> GetViewLua(const std::string& viewName) const;

  // ---- Opening and closing
  /// Before the first showing.
  void InitBrWindow();
  /// Nothing happens to an open one.
  virtual void ShowWindow(int state, const Ptr<Object>& parameters);
  /// Calls back when the open tweens of all its views are through.
  void PlayOpenTweens(const Delegate<void()>& callback, bool bImmediate = false) override;
  /// Brings a close that is under way to its end now; tells whether there was one.
  bool CheckWindowIsClosing();
  void RealCloseWindow() override;
  void HideWindow();
  void Release() override;
  void onDestroy() override;

  // ---- Below a full-screen window
  /// Answers with the seconds that its pause tweens take.
  virtual float OnPause();
  virtual void OnResume();
  /// Active again after a camera's show. What has covered it may have closed meanwhile, when no tween could play.
  void OnRecovered();
  /// Another window closes, and this one is on top.
  virtual void OnFocuse() {}

  // ---- Its views, by name. What is asked of one that is still loading happens when it arrives.
  /// Loads it below the node of that name. With `needUpdateOpenState`, in an open window, `initShow` counts at once.
  void RegisterNewView(const std::string& viewName, bool initShow, const std::string& parentNode,
                       bool needUpdateOpenState = false);
  void EnableNewView(const std::string& viewName, const Ptr<Object>& parameters = nullptr);
  void SetViewActive(const std::string& viewName, bool isActive);
  void CloseNewView(const std::string& viewName);
  /// Shows or hides one that is there; tells whether it is.
  bool InitView(const std::string& viewName, bool bShow, const Ptr<Object>& parameters = nullptr);

  // ---- Clicks reach its views only while all checks agree
  bool CanButtonClick() const;
  void RigisterCanClickCheckFunc(const ClickCheck& func) { m_canClickFuncs.add(func); }
  void UnRegisterCanClickCheckFunc(const ClickCheck& func) { m_canClickFuncs.remove(func); }

 protected:
  using BaseUIViewComponent::InitView;
  void InitCurWindow() override;
  void PrepareCreate() override;
  void DisableSelfHideWindow() override { HideWindow(); }
  void Close(bool bImmediate, const ViewCallback& callBack) override;
  /// After each of its views is shown: blurs the background if the settings want it.
  virtual void OnWindowDidOpen();

 private:
  using View = Ptr<BaseUIViewComponent>;
  /// As they are now, in the order in which they came.
  List<View> Views() const;
  void RegisterViewHandle(const View& view);
  void UpdateLoadingViewToEnableStateHandle(UIViewLoadingInfo& loading) const;
  void ClearLoadingViewDic();

  void BeginCloseWindow(const Delegate<void()>& callback, bool bImmediate);
  void CloseChildViews();
  /// Plays the tweens of that occasion; answers with their seconds, or with none when the view has no such tweens.
  static std::optional<float> PlayViewTweens(const View& view, int useType);
  /// The same, and calls back when they are through, unless the window has dropped its waits before.
  void PlayCombineUITweens(const View& view, int useType, const Delegate<void()>& finishCallback);
  void RemoveAllCloseTweenTimer();
  void OnWindowOpenClose(const Ptr<Object>& isOpen, const Ptr<Object>& name);

  bool _open = false, m_missedResume = false;
  Ptr<Object> m_ShowWindowParameters;
  OrderedMap<std::string, UIViewInfo> m_viewInfoDic;
  OrderedMap<std::string, UIViewLoadingInfo> m_loadingViewDic;
  List<ClickCheck> m_canClickFuncs;
  /// Timers that wait for open and close tweens, and how many views still play those.
  List<int> closeTweenDelayTimerSeqList;
  int openTweenCnt = 0, exeDelayCnt = 0;
  Node m_blkTrans;
};

}  // namespace brelm
