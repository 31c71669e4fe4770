#pragma once
#include "engine/math/Color.h"
#include "engine/scene/Routine.h"
#include "ui/windows/ViewChores.h"
#include "ui/windows/WindowTypes.h"

namespace engine {
class Tween;
class UiWidget;
}  // namespace engine

namespace brelm {

class BrelmUIAttr;
class BrWindow;
class UIEventData;
struct BrelmViewData;

/// A piece of the interface, on the root of its template: a window, or a view that a window has loaded into itself.
///
///   CreateLogic -> InitLogic (shown) -> DisableSelf (closing, hidden) -> InitLogic ... -> Release
///
/// Its window takes it through that. Clicks and presses on widgets that have no handler of their own end in the nearest
/// view above them.
class BaseUIViewComponent : public ViewChores {
 public:
  using ViewCallback = Delegate<void(const Ptr<BaseUIViewComponent>& view)>;
  using ClickAudioFunc = Delegate<void(const Ptr<SceneObject>& gb)>;

  bool m_visible = false;
  /// That with which its window was opened.
  int m_state = 0;
  Ptr<BrelmViewData> m_viewData;
  /// Its own name, also of a view that is no window.
  std::string m_curWindowName;
  BrelmViewOption m_viewOptEnum{};
  /// The window that shows it; of a window itself.
  Ptr<BrWindow> m_curWindow;
  int curDepth = 0;
  bool isDestroy = false, isClosing = false;
  /// The settings beside it, if the template has any.
  Ptr<BrelmUIAttr> uiAttrs;
  /// None, and a line in the log, once its object is gone.
  Node m_currentTrans() const;

  // ---- Its life
  /// Only the first call counts.
  void CreateLogic(const Ptr<BrelmViewData>& viewData);
  /// One showing.
  void InitLogic(const BrWindow& curWin, const Ptr<Object>& parameters);
  /// Closes it if it is shown and not closing yet. Only a window plays tweens, and only a window calls back.
  void DisableSelf(bool bImmediate = false, const ViewCallback& callBack = nullptr);
  void CloseSelfWindow(bool bImmediate, const ViewCallback& callBack);
  /// The end of a close.
  virtual void RealCloseWindow();
  void DisableView();
  /// Before its object is destroyed.
  virtual void Release() {}
  /// A view that is no window calls back at once.
  virtual void PlayOpenTweens(const Delegate<void()>& callback, bool bImmediate = false);
  void onDestroy() override;

  // ---- What the player does with its widgets
  /// Drops the click unless all click checks of the window agree.
  void BaseHandleWidgetClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data);
  /// "btn_close" closes the view.
  virtual void HandleWidgetClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data);
  virtual void HandleWidgetPressed(const Ptr<SceneObject>&, const Ptr<UIEventData>&) {}
  virtual void HandleWidgetReleased(const Ptr<SceneObject>&, const Ptr<UIEventData>&) {}
  virtual void HandleWidgetHOver(const Ptr<SceneObject>&, const Ptr<UIEventData>&) {}
  virtual void HandleWidgetHOverOut(const Ptr<SceneObject>&, const Ptr<UIEventData>&) {}

  // ---- Sounds
  /// What sounds when any widget is pressed.
  static void SetClickAudioEffectFunc(const ClickAudioFunc& func) { Shared().m_audioClickAudioEffectFunc = func; }
  static void ClearAudioEffectFunc() { SetClickAudioEffectFunc(nullptr); }
  static void UIClickPlayAudio(const Ptr<SceneObject>& obj);
  static void BaseHandleWidgetPress(const Ptr<SceneObject>& gb, const Ptr<UIEventData>&) { UIClickPlayAudio(gb); }
  /// Plays the music or the sounds that its object lists.
  void InitUIViewBgm();
  /// Back to the scene's music, if it has played its own.
  void ResetUIViewBgm();
  static Routine PlayAudioDelay(std::string audioName, int milliseconds);

  // ---- Tweens that play on request. Without a callback they play forward from their beginning; with one they jump to
  // the end of that direction, and it is called for each of them. Without any tweens it is called at once.
  void PlayNormalTweenByGameObject(const Node& trans, bool bPlayForward, bool bNeedReset);
  void PlayNormalTweenByGameObject(const Ptr<SceneObject>& obj, bool bPlayForward, bool bNeedReset,
                                   const ViewCallback& callBack);
  void PlayItemTweenByGameObject(const Ptr<SceneObject>& itemObj, bool bPlayForward, bool bNeedReset,
                                 const ViewCallback& callBack);
  /// Notes the normal tweens in an item that was made later.
  void InitItemTweens(const Ptr<SceneObject>& itemObj);
  /// Hands tweens that were made later to the settings.
  void AddDynamicTweens(const List<Ptr<Tween>>& tweeners);

  // ---- Nodes below it. A name is searched once: a miss is logged, and remembered too.
  Node GetTrans(const std::string& name, bool forceInit = false);
  /// The child is searched every time.
  Node GetTrans(const std::string& parentStr, const std::string& childStr);
  /// Literals would be taken for `forceInit`.
  Node GetTrans(const std::string& parentStr, const char* childStr) {
    return GetTrans(parentStr, std::string(childStr));
  }
  static Node GetTrans(const Node& trans, const std::string& name);
  /// Logs nothing.
  Node GetTransByDepth(const std::string& name, int depth);

  // ---- Grey. `colorSet` is the grey of pictures, 0 to 255; `Untouched` switches the node's collider off as well.
  virtual void SetGray(const std::string& transName, bool gray, bool Untouched = false, float colorSet = 0);
  virtual void SetGray(const Node& trans, bool gray, bool Untouched = false, float colorSet = 0);
  void SetTransGray(const Node& trans, bool gray, bool Untouched = false, float colorSet = 0);

  // ---- Chores for a node by its name
  using ViewChores::SetActive, ViewChores::SetLabel, ViewChores::Show;
  void SetActive(const std::string& transName, bool isActive, bool includeChild = true);
  void Show(const std::string& transName, bool isActive, bool includeChild = true);
  void SetLabel(const std::string& transName, const std::string& text);
  void SetLabel(const std::string& transName, int number) { SetLabel(transName, concat(number)); }

 protected:
  // The creation, in its order
  virtual void InitCurWindow() {}
  virtual void PrepareCreate() {}
  virtual void OnCreate() {}
  /// At every showing; an override calls this first.
  virtual void InitView(const Ptr<Object>& parameters);
  /// Once for every showing, at its end.
  virtual void OnDisableView() {}
  /// All that is left to do when one that is destroyed already is closed.
  virtual void DisableSelfHideWindow() {}
  /// Takes a close that has begun to `RealCloseWindow`.
  virtual void Close(bool bImmediate, const ViewCallback& callBack);

 private:
  struct State {
    ClickAudioFunc m_audioClickAudioEffectFunc;
  };
  static State& Shared() { return processState<State>(); }
  using TweensByObject = OrderedMap<int, List<Ptr<Tween>>>;

  void BasePrepareCreate(const Ptr<BrelmViewData>& viewData);
  void PlayTweensOf(const TweensByObject* tweens, const Ptr<SceneObject>& obj, bool bPlayForward,
                    const ViewCallback& callBack);
  void RestoreTree(const Node& trans);
  void GrayTree(const Node& trans, bool untouchable, float colorSet);
  void GrayWidget(const Ptr<UiWidget>& widget, bool gray, float colorSet);

  bool m_beCreated = false;
  /// It has started music of its own.
  bool PlaySceneBgm = false;
  TweensByObject itemTweenerList;
  OrderedMap<std::string, Node> m_need_nodes_trans_hash;
  /// The colours that widgets had before this view made them grey.
  OrderedMap<Ptr<UiWidget>, Color> m_grayWidgetDic;
};

}  // namespace brelm
