/*
 * Takes a window and the views loaded into it through opening, being covered, closing and release.
 * `ShowWindow` shows the views through `InitView`; a close goes from `Close` through
 * `BeginCloseWindow` and the close tweens to `RealCloseWindow` and `HideWindow`, which hands the
 * window over for destruction. A requested view waits in `m_loadingViewDic` with what was asked of
 * it, and moves to `m_viewInfoDic` when it arrives. `_open` lasts until the window is hidden,
 * `isClosing` marks the stretch in which close tweens play. Events and scripts can close or
 * destroy the window in mid-step, so state is tested again after them.
 */
#include "ui/windows/BrWindow.h"

#include "core/events/EventSys.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/tweens/Tween.h"
#include "engine/ui/widgets/UiPanel.h"
#include "lua/calls/WindowCalls.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "ui/BrelmUILayerMgr.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/models/BlurBackgroundRender.h"
#include "ui/windows/BrelmUIAttr.h"
#include "ui/windows/BrelmViewData.h"
#include "ui/windows/LuaAdapters.h"

namespace brelm {
namespace {

constexpr char kBlurNode[] = "bg_blk_blur";

// Sent at once, with the flag before the name: `OnWindowOpenClose` takes its arguments in that
// order.
void announceView(EEventType event, bool isOpen, const std::string& name) {
  EventSys::AddEventNow(event, box(isOpen), box(name));
}

}  // namespace

int BrWindow::GetWindowDepth() const {
  const Ptr<UiPanel> panel = object()->component<UiPanel>();
  return panel ? panel->depth : 0;
}

bool BrWindow::IsFullScreen() const { return uiAttrs && uiAttrs->isFullScreen; }

// A copy, because callbacks inside the loops over it may register views or clear the dictionary.
List<BrWindow::View> BrWindow::Views() const {
  List<View> views;
  for (const auto& [name, info] : m_viewInfoDic) views.add(info.m_view);
  return views;
}

Ptr<ScriptTable> BrWindow::GetViewLua(const std::string& viewName) const {
  // An unknown name gives an empty entry, so it ends in null just like a view of another type.
  const Ptr<LuaViewAdapter> view = as<LuaViewAdapter>(m_viewInfoDic.valueOr(viewName, {}).m_view);
  return view ? view->m_scriptEnv() : nullptr;
}

bool BrWindow::CanButtonClick() const {
  for (const ClickCheck& check : walk(m_canClickFuncs)) {
    if (!check()) return false;
  }
  return true;
}

// ---- Opening

void BrWindow::InitCurWindow() {
  m_curWindow = this;
  m_winParentTrans = transform();
  m_windowName = m_viewData->viewName;
}

void BrWindow::PrepareCreate() {
  m_viewInfoDic.clear();
  // The window enters itself first, under its own name. So `ShowWindow` shows it before its
  // children, and loops meant for children alone must skip `this`.
  m_viewInfoDic.add(m_windowName, {m_viewData->initShow, this});
}

void BrWindow::InitBrWindow() {
  // Click checks registered before this call are lost.
  m_canClickFuncs.clear();
  EventSys::AddHandler(EEventType::UIViewOpenClose, weakly(this, &BrWindow::OnWindowOpenClose));
}

void BrWindow::ShowWindow(int state, const Ptr<Object>& parameters) {
  // Set before anything else, so a call from within the opening returns here. A window whose close
  // tweens still play counts as open too, and returns as well.
  if (std::exchange(_open, true)) return;
  const Ptr<BrWindow> held(this);
  m_state = state;
  m_ShowWindowParameters = parameters;
  RemoveAllCloseTweenTimer();
  BrelmUILayerMgr::Instance()->ApplyWindowLayer(held);

  // Views that arrive meanwhile are reached too.
  for (const auto& [name, info] : m_viewInfoDic) {
    // A view shown earlier in this loop may have closed the window; the rest are then passed over.
    if (_open) InitView(name, info.m_initShow, parameters);
  }
  // Views still loading settle their wish now, with the parameters of this showing, and carry it
  // out on arrival.
  for (auto& [name, loading] : m_loadingViewDic) UpdateLoadingViewToEnableStateHandle(loading);
  if (!_open) return Log::warning(m_windowName + " 窗口在打开的过程中被关闭了，请检查流程是否正常！");
  // It has begun to close itself, and has told everybody so.
  if (isClosing) return;

  BrelmUITools::Show(m_winParentTrans, true);
  for (const EEventType event : {EEventType::UIViewOpenClose, EEventType::UI_Msg_ViewRealOpenClose,
                                 EEventType::UI_Msg_ViewOpenClose_HandlePause})
    announceView(event, true, m_windowName);
}

// True means that the view was found, not that it is still shown: it may have been hidden, or have
// gone during the events.
bool BrWindow::InitView(const std::string& viewName, bool bShow, const Ptr<Object>& parameters) {
  const UIViewInfo* info = m_viewInfoDic.get(viewName);
  if (!info) Log::plain("InitView Error!! ViewInfoDic not contain this viewName: " + viewName);
  const View view = info ? info->m_view : nullptr;
  if (!view) return false;
  const Ptr<BrWindow> held(this);
  view->m_curWindow = held;
  BrelmUITools::SetActive(view->object(), bShow);
  if (!bShow) {
    view->DisableSelf();
    return true;
  }

  announceView(EEventType::UI_Msg_ViewOpenClose_HandlePause, true, view->m_curWindowName);
  if (!view) return true;
  // Set before the script runs, so that code in it already finds the view visible.
  view->m_visible = true;
  view->InitLogic(*this, parameters);
  // Its script may have closed the window.
  if (!held || isClosing) return true;
  // For the window itself this plays the open tweens of all its views. The event carries the
  // window even when a child has finished.
  view->PlayOpenTweens(weakly(this, [this] { EventSys::AddEventNow(EEventType::OpenUIFinished, this); }));
  // The window's own event is left to `ShowWindow`, which sends it once all views have had their
  // turn.
  if (view && view != held) announceView(EEventType::UI_Msg_ViewRealOpenClose, true, view->m_curWindowName);
  if (held) OnWindowDidOpen();
  return true;
}

void BrWindow::PlayOpenTweens(const Delegate<void()>& callback, bool bImmediate) {
  const List<View> views = Views();
  if (bImmediate || views.empty() || (uiAttrs && !uiAttrs->bPlayOpenTween))
    return BaseUIViewComponent::PlayOpenTweens(callback);
  // The full count must stand before the loop, since a view without tweens calls back at once.
  // With three views that take no tweens, 0.3 and 0.5 seconds, it falls to 2 immediately, to 1
  // after 0.3, and to 0 after 0.5, when the callback runs. Counting up inside the loop would reach
  // 0 at the first view.
  openTweenCnt = views.count();
  for (const View& view : views) {
    PlayCombineUITweens(view, Tween::Open, [this, callback] {
      if (--openTweenCnt == 0 && callback) callback();
    });
  }
}

void BrWindow::OnWindowDidOpen() {
  if (!uiAttrs || !uiAttrs->needBlurEffect) return;
  // Runs after each view that is shown, so the node is kept and its component reused.
  if (!m_blkTrans) m_blkTrans = GetTransByDepth(kBlurNode, 2);
  if (!m_blkTrans) {
    m_blkTrans = SceneObject::create(kBlurNode, transform())->transform();
    m_blkTrans->object()->setLayer(object()->layer());
    // Only a node made here starts at scale zero; one found in the template keeps its own scale.
    m_blkTrans->setLocalScale(Vector3::zero);
  }
  m_blkTrans->setLocalPosition(Vector3::zero);
  BrelmTools::GetOrAddComponent<BlurBackgroundRender>(m_blkTrans->object());
  m_blkTrans->object()->setActive(true);
}

// ---- Closing

void BrWindow::Close(bool bImmediate, const ViewCallback& callBack) {
  if (IsFullScreen()) CSCallLua::UIManager_CheckSceneCameraForUI(false, m_windowName, curDepth);
  BeginCloseWindow(
      [this, callBack] {
        // `RealCloseWindow` may lead to the destruction of the window, which the callback still
        // receives.
        const View held(this);
        RealCloseWindow();
        if (callBack) callBack(held);
      },
      bImmediate);
}

void BrWindow::BeginCloseWindow(const Delegate<void()>& callback, bool bImmediate) {
  announceView(EEventType::UIViewOpenClose, false, m_windowName);
  // Somebody who heard that has opened it again, which has ended this close.
  if (!isClosing) return;
  BrelmUITools::Show(m_winParentTrans, false);
  // Nothing that is still loading may arrive in a closing window.
  ClearLoadingViewDic();
  // Timers of open tweens keep running, but no longer find their number in the list and do
  // nothing. An opening that is cut short therefore never reports its end.
  closeTweenDelayTimerSeqList.clear();
  if (bImmediate) {
    CloseChildViews();
    return callback();
  }
  const List<View> views = Views();
  // Counted in advance as in `PlayOpenTweens`, and the window's own tweens count too. If the
  // window takes 0.4 seconds and a child 0.2, the child closes at 0.2 and the window at 0.4; with
  // the times swapped the window waits for the child.
  exeDelayCnt = views.count();
  for (const View& view : views) {
    PlayCombineUITweens(view, Tween::Close, [this, view, callback] {
      const bool isLast = --exeDelayCnt == 0;
      if (view && view != this) view->RealCloseWindow();
      // `isClosing` is false once `RemoveAllCloseTweenTimer` has ended this close, and a late
      // callback must not close the window again.
      if (isLast && isClosing) callback();
    });
  }
}

void BrWindow::CloseChildViews() {
  for (const View& view : Views()) {
    if (view && view != this) view->RealCloseWindow();
  }
}

bool BrWindow::CheckWindowIsClosing() {
  if (!m_visible || !isClosing) return false;
  const Ptr<BrWindow> held(this);
  // Comes after the test above because it resets `isClosing`. It also drops the waiting callbacks,
  // so the one given to `Close` is not called on this path.
  RemoveAllCloseTweenTimer();
  CloseChildViews();
  RealCloseWindow();
  return true;
}

void BrWindow::RealCloseWindow() {
  if (!_open) return;
  // The name is still read for the events after `HideWindow` has given the window up.
  const Ptr<BrWindow> held(this);
  BaseUIViewComponent::RealCloseWindow();
  HideWindow();
  announceView(EEventType::UI_Msg_ViewOpenClose_HandlePause, false, m_windowName);
  announceView(EEventType::UI_Msg_ViewRealOpenClose, false, m_windowName);
}

void BrWindow::HideWindow() {
  if (!std::exchange(_open, false)) return;
  const Ptr<BrWindow> held(this);
  m_state = 0;
  m_ShowWindowParameters = nullptr;
  // The layer goes back before the window is put on the list, since that may destroy it. Either
  // manager may be gone already when the program ends.
  if (const auto layers = BrelmUILayerMgr::InstanceIfExists()) layers->RecyleWindowLayer(held, m_windowName);
  if (const auto windows = BrelmWindowMgr::InstanceIfExists()) windows->AddWindowToDestoryList(held);
}

// A second call finds the dictionaries empty, so no child is released twice.
void BrWindow::Release() {
  RemoveAllCloseTweenTimer();
  if (EventSys::InstanceIfExists()) EventSys::RemoveHander(this);
  ClearLoadingViewDic();
  for (const View& view : Views()) {
    if (view && view != this) view->Release();
  }
  // It holds itself through these.
  m_viewInfoDic.clear();
  m_canClickFuncs.clear();
  m_curWindow = nullptr;
}

void BrWindow::onDestroy() {
  // Destroyed by another than the manager, it would stay open in every list and keep those below it paused.
  isDestroy = true;
  // A window that is closing has announced this already in `BeginCloseWindow`.
  if (_open && !isClosing && EventSys::InstanceIfExists())
    announceView(EEventType::UIViewOpenClose, false, m_windowName);
  DisableSelf();
  // Named with its class, the call stays here even if a subclass overrides `Release`.
  BrWindow::Release();
  BaseUIViewComponent::onDestroy();
}

// ---- Tweens

std::optional<float> BrWindow::PlayViewTweens(const View& view, int useType) {
  if (!view || !view->uiAttrs) return std::nullopt;
  BrelmUIAttr::Tweens oneWay, twoWay;
  view->uiAttrs->GetTweenerLists(useType, oneWay, twoWay);
  if (oneWay.empty() && twoWay.empty()) return std::nullopt;
  float wait = 0;
  BrelmUIAttr::FilterTweens(twoWay, BrelmUIAttr::IsWayIn(useType), wait);
  BrelmUIAttr::FilterTweens(oneWay, true, wait);
  return wait;
}

void BrWindow::PlayCombineUITweens(const View& view, int useType, const Delegate<void()>& finishCallback) {
  const std::optional<float> wait = PlayViewTweens(view, useType);
  if (!wait) return finishCallback();
  const auto through = weakly(this, [this, finishCallback](int seq) {
    // The number is in the list only while the wait is wanted, so a timer that fires after the
    // list was cleared has no effect.
    if (closeTweenDelayTimerSeqList.remove(seq)) finishCallback();
  });
  // Independent of the time scale, so windows also open and close while the game is paused.
  closeTweenDelayTimerSeqList.add(
      TimerSys::Instance()->AddTimerEventByLeftTime(through, *wait, /*ignoreTimeScale=*/true));
}

void BrWindow::RemoveAllCloseTweenTimer() {
  isClosing = false;
  for (const int seq : std::exchange(closeTweenDelayTimerSeqList, {})) {
    if (const auto& timers = TimerSys::InstanceIfExists()) timers->RemoveTimerEvt(seq);
  }
}

// ---- Covered

float BrWindow::OnPause() {
  float longest = 0;
  // The views play side by side, so the longest counts, not the sum: 0.2, none and 0.5 give 0.5.
  for (const View& view : Views()) longest = std::max(longest, PlayViewTweens(view, Tween::Pause).value_or(0));
  return longest;
}

void BrWindow::OnResume() {
  BrelmWindowMgr::Instance()->CheckWindowIsPause(m_windowName);
  for (const View& view : Views()) PlayViewTweens(view, Tween::Resume);
}

void BrWindow::OnWindowOpenClose(const Ptr<Object>& isOpen, const Ptr<Object>& name) {
  const std::string closed = toText(name);
  const Ptr<BrelmUILayerMgr> layers = BrelmUILayerMgr::InstanceIfExists();
  // Only the closing of another window matters here.
  if (!layers || !holds<bool>(isOpen) || unbox<bool>(isOpen) || closed == m_windowName) return;
  if (_open && layers->GetTopWindowName() == m_windowName) OnFocuse();
  // `_open` is asked again because `OnFocuse` may have closed this window. Only a window that the
  // closed one covered resumes.
  if (!_open || !layers->GetCoveredBy(closed).contains(layers->GetLayerData(m_windowName))) return;
  m_missedResume = !object()->isActive();
  OnResume();
}

void BrWindow::OnRecovered() {
  // The note is cleared even if the window turns out not to be visible, so it serves for one
  // recovery only.
  if (std::exchange(m_missedResume, false) && BrelmUILayerMgr::Instance()->IsVisible(m_windowName)) OnResume();
}

// ---- Views that it loads

void BrWindow::RegisterNewView(const std::string& viewName, bool initShow, const std::string& parentNode,
                               bool needUpdateOpenState) {
  // A name is taken once, whether loading or present; a repeated request changes nothing, not even
  // `initShow`.
  if (isDestroy || isGone() || m_viewInfoDic.contains(viewName) || m_loadingViewDic.contains(viewName)) return;
  UIViewLoadingInfo& loading = m_loadingViewDic[viewName];
  loading.m_initShow = initShow;
  // Otherwise the wish stays undecided until `EnableNewView`, `CloseNewView` or the next
  // `ShowWindow` settles it.
  if (_open && needUpdateOpenState) UpdateLoadingViewToEnableStateHandle(loading);

  const Ptr<BrelmWindowMgr>& windows = BrelmWindowMgr::Instance();
  const auto storeType = windows->WindowCanDestroy(viewName) ? RessStorgeType::RST_Never : RessStorgeType::RST_Always;
  // Without such a node it goes below the window itself: beside it, it would lack its depth and outlive it.
  const Node parent = BrelmUITools::GetTrans(m_winParentTrans, parentNode);
  windows->SetViewOpenStatus(viewName, parent ? parent : m_winParentTrans, storeType,
                             bind(this, &BrWindow::RegisterViewHandle), /*isSync=*/false,
                             weakly(this, [this, viewName] { m_loadingViewDic.remove(viewName); }));
}

void BrWindow::UpdateLoadingViewToEnableStateHandle(UIViewLoadingInfo& loading) const {
  // A wish set by `EnableNewView` or `CloseNewView` outranks `m_initShow`.
  if (loading.m_state != UIViewLoadingInfo::Wish::Undecided) return;
  loading.m_state = loading.m_initShow ? UIViewLoadingInfo::Wish::Show : UIViewLoadingInfo::Wish::Hide;
  loading.m_parameters = loading.m_initShow ? m_ShowWindowParameters : nullptr;
}

void BrWindow::RegisterViewHandle(const View& view) {
  const std::string name = view->m_viewData->viewName;
  // The request was dropped while the view was loading, so its object goes back to the loader.
  if (!m_loadingViewDic.contains(name)) return PrefabLoaderManager::Instance()->RecycleInstance(view->object());
  const UIViewLoadingInfo loading = m_loadingViewDic.at(name);
  m_loadingViewDic.remove(name);
  // Must precede `InitView`, which looks the view up here.
  m_viewInfoDic.add(name, {loading.m_initShow, view});
  // Registered but not shown; `ShowWindow` or `EnableNewView` does that later.
  if (loading.m_state == UIViewLoadingInfo::Wish::Undecided) return;
  InitView(name, loading.m_state == UIViewLoadingInfo::Wish::Show, loading.m_parameters);
  if (!loading.m_initActive) BrelmTools::SetActive(view->object(), false);
}

void BrWindow::EnableNewView(const std::string& viewName, const Ptr<Object>& parameters) {
  if (UIViewLoadingInfo* loading = m_loadingViewDic.get(viewName)) {
    loading->m_state = UIViewLoadingInfo::Wish::Show;
    loading->m_parameters = parameters;
  } else {
    InitView(viewName, true, parameters);
  }
}

void BrWindow::SetViewActive(const std::string& viewName, bool isActive) {
  if (UIViewLoadingInfo* loading = m_loadingViewDic.get(viewName)) {
    // Switches the object only, without showing or closing the view.
    loading->m_initActive = isActive;
  } else if (const View view = m_viewInfoDic.valueOr(viewName, {}).m_view) {
    view->object()->setActive(isActive);
  }
}

void BrWindow::CloseNewView(const std::string& viewName) {
  if (m_viewInfoDic.contains(viewName)) {
    InitView(viewName, false);
  } else if (UIViewLoadingInfo* loading = m_loadingViewDic.get(viewName)) {
    // The view still loads and is registered, but arrives hidden.
    loading->m_state = UIViewLoadingInfo::Wish::Hide;
    loading->m_parameters = nullptr;
  }
}

void BrWindow::ClearLoadingViewDic() {
  // Emptied before the requests are dropped, so a view that arrives even so is turned away by
  // `RegisterViewHandle`.
  for (const auto& [name, loading] : std::exchange(m_loadingViewDic, {})) {
    if (const auto& windows = BrelmWindowMgr::InstanceIfExists()) windows->DropViewRequests(name, m_winParentTrans);
  }
}

}  // namespace brelm
