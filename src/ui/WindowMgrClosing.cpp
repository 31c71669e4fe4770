/*
 * Pauses windows that a full screen window covers, hides and restores windows, closes them in
 * groups and frees those that have stayed hidden long enough. Group closing picks windows by a
 * test and calls DisableSelf on them. AddWindowToDestoryList starts a window's waiting time, and a
 * per-frame update releases it once that has run out. Timed release, release on leaving and
 * release without delay all end in ReleaseWindow, which keeps the waiting list, the window
 * dictionary and the hidden dictionary in step.
 */
#include "core/logging/FileLog.h"
#include "core/systems/SystemManager.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/Camera.h"
#include "lua/calls/WindowCalls.h"
#include "resources/ResourceMgr.h"
#include "ui/BrelmUILayerMgr.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/events/WindowEventLister.h"
#include "ui/windows/BrWindow.h"
#include "ui/windows/BrelmUIAttr.h"
#include "ui/windows/BrelmViewData.h"
#include "view/camera/follow/FollowCamera.h"

/// What the window manager does around a window's visible life: pausing, hiding, closing many, releasing.
namespace brelm {
namespace {

/// Hidden windows are looked at in every so many frames.
constexpr int kDestroyPeriod = 15;

// A window without attributes counts as Close, so CloseAllWindowExcept closes it too.
BrelmUIStayType stayStyleOf(const BrWindow& window) {
  return window.uiAttrs ? window.uiAttrs->_StayStyle : BrelmUIStayType::Close;
}

// A window without attributes is taken to be on the normal layer, which makes it a popup.
bool isPopup(const BrWindow& window) {
  const BrelmUILayerType layer = window.uiAttrs ? window.uiAttrs->layerType : BrelmUILayerType::NormalLayer;
  return stayStyleOf(window) != BrelmUIStayType::SceneStay && layer != BrelmUILayerType::MainLayer &&
         layer != BrelmUILayerType::SysInfoLayer && layer != BrelmUILayerType::NetWorkLayer;
}

}  // namespace

// ---- Pausing

void BrelmWindowMgr::PauseCoveredWindows() {
  const Ptr<BrelmUILayerMgr> layers = BrelmUILayerMgr::Instance();
  const Ptr<CLayerData> top = layers->GetTopFullScreenWindow();
  if (!top) return;
  List<std::string> pausing;
  float longest = 0;
  for (const Ptr<CLayerData>& covered : layers->GetCoveredBy(top->m_windowName)) {
    const Ptr<BrWindow> window = GetWindow(covered->m_windowName);
    // OnPause answers with the seconds the window needs, and the longest answer rules: 0.2, 0 and
    // 0.5 give two names and one timer of 0.5 seconds.
    const float seconds = window ? window->OnPause() : 0;
    if (seconds > 0) pausing.add(covered->m_windowName);
    longest = std::max(longest, seconds);
  }
  if (longest <= 0) return;
  AddWindowPauseTimer(longest);
  // Set only after the timer has started, because AddWindowPauseTimer first stops a running pause,
  // and that clears this list.
  m_OnPauseWindowNameList = pausing;
}

void BrelmWindowMgr::AddWindowPauseTimer(float seconds) {
  // Only one pause runs at a time. Stopping switches touches on again, so it has to come before
  // they are switched off.
  StopWindowPauseTimer();
  WindowEventLister::ReceiveUIEvent(false);
  const auto over = weakly(this, [this](int) {
    StopWindowPauseTimer();
    DealPreCheckCameraWindows();
  });
  // The time scale is ignored so that slowed or halted game time cannot stretch the pause and keep
  // touches switched off.
  pauseWindowTimerSeq = TimerSys::Instance()->AddTimerEventByLeftTime(over, seconds, /*ignoreTimeScale=*/true);
}

void BrelmWindowMgr::StopWindowPauseTimer() {
  // The number is zeroed before anything else, so a second call returns at once and touches are
  // switched on only by the call that really ends a pause.
  const int seq = std::exchange(pauseWindowTimerSeq, 0);
  if (seq == 0) return;
  WindowEventLister::ReceiveUIEvent(true);
  if (const auto& timers = TimerSys::InstanceIfExists()) timers->RemoveTimerEvt(seq);
  m_OnPauseWindowNameList.clear();
}

// One paused window from the list is enough to end the pause for all of them.
void BrelmWindowMgr::CheckWindowIsPause(const std::string& name) {
  if (m_OnPauseWindowNameList.contains(name)) StopWindowPauseTimer();
}

void BrelmWindowMgr::DealPreCheckCameraWindows() {
  // The list is emptied whatever follows, and only its first window decides whether the scene
  // camera is checked.
  const List<Ptr<BrWindow>> shown = std::exchange(preCheckCameraWindowList, {});
  if (!shown.empty() && shown[0] && shown[0]->IsFullScreen())
    CSCallLua::UIManager_CheckSceneCameraForUI(true, shown[0]->m_windowName, shown[0]->curDepth);
}

// ---- Hiding

void BrelmWindowMgr::HiddenWindow(const List<std::string>& names) {
  for (const Ptr<BrWindow>& window : GetAllWindow()) {
    if (!window || !window->m_open() || names.contains(window->m_windowName)) continue;
    // The window is not closed: its parent node is switched off and its name kept for
    // RecoveryHideWindow.
    m_hideWindowDic.add(window->m_windowName, window->m_winParentTrans);
    BrelmTools::SetActive(window->m_winParentTrans, false);
  }
  if (const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera) camera->object()->setActive(true);
}

void BrelmWindowMgr::RecoveryHideWindow() {
  List<std::string> names;
  // The dictionary is emptied before any OnRecovered runs, so a window hidden from there starts a
  // new record.
  for (const auto& [name, node] : std::exchange(m_hideWindowDic, {})) names.add(name);
  RecoveryHideWindows(names);
}

void BrelmWindowMgr::RecoveryHideWindows(const List<std::string>& names) {
  for (const std::string& name : names) {
    const Ptr<BrWindow> window = GetWindow(name);
    if (!window) continue;
    BrelmTools::SetActive(window->m_winParentTrans, true);
    window->OnRecovered();
  }
}

void BrelmWindowMgr::OnHideAllUI(bool hide) {
  if (m_uicamera) m_uicamera->setEnabled(!hide);
}

// ---- Closing many

void BrelmWindowMgr::CloseWindows(const Delegate<bool(const BrWindow&)>& isMeant, const View& animated) {
  // The choice is made on a separate list before the first window closes, so closing one cannot
  // change which others are meant.
  List<Ptr<BrWindow>> windows = GetAllWindow();
  windows.removeIf([&](const Ptr<BrWindow>& window) { return !isMeant(*window); });
  for (int i = windows.count(); i-- > 0;) {
    // Every chosen window closes at once except the one passed as animated.
    if (windows[i]) guard([&] { windows[i]->DisableSelf(/*bImmediate=*/windows[i] != animated); });
  }
}

void BrelmWindowMgr::CloseAllWindowExcept() {
  CloseWindows([](const BrWindow& window) { return stayStyleOf(window) == BrelmUIStayType::Close; });
}

// Here the given view is closed as well if it is a popup, though not immediately;
// CloseAllPopWindowExcept leaves it open.
void BrelmWindowMgr::CloseAllPopWindows(const View& view) { CloseWindows(&isPopup, view); }

void BrelmWindowMgr::CloseAllPopWindowExcept(const View& view) {
  CloseWindows([&](const BrWindow& window) { return view != &window && isPopup(window); });
}

// Spares only SceneStay windows. The waiting list is emptied last, so that windows which closing
// has just put there go as well.
void BrelmWindowMgr::ClearWindow(bool) {
  CSCallLua::UIManager_CloseAllUI();
  CloseWindows([](const BrWindow& window) { return stayStyleOf(window) != BrelmUIStayType::SceneStay; });
  ClearDestoryWindowOnLeave();
}

void BrelmWindowMgr::ClearDestoryWindowOnLeave() {
  OnLoadsDropped();
  // No destoryTime is later than INT64_MAX, so waiting windows that are not open go without
  // serving their delay.
  ReleaseWaitingWindows(INT64_MAX, "OnLeave Release Window:");
}

void BrelmWindowMgr::OnLoadsDropped() {
  // The requests are moved out first, so a fail callback that asks for a new load does not disturb
  // this loop.
  for (const auto& [name, request] : std::exchange(m_loadingTempData, {}))
    guard([&] { InitializeInstanceFailCallback(name); });
  for (const auto& [name, requests] : m_loadingViewTempData) RemoveLoadingViewTempDataByName(name);
  m_luaLoadingUIViewTempData.clear();
}

// ---- Releasing

void BrelmWindowMgr::AddWindowToDestoryList(const Ptr<BrWindow>& window) {
  BrWindow& hidden = *window.raw();
  // A delay of zero means no waiting at all, and a window already being destroyed has nothing to
  // wait for.
  if (m_destoryDelayTime == 0 || hidden.isDestroy) return ReleaseWindow(window);
  BrelmViewData& data = *hidden.m_viewData;
  // A window that may not be destroyed simply stays hidden. A destoryTime other than 0 means it is
  // already waiting, which keeps it from being listed twice.
  if (!data.canDestory || data.destoryTime != 0) return;
  // With a clock of 1000000 and a delay of 30000 the window falls due at 1030000, and the first
  // check at or after that releases it.
  data.destoryTime = TimerSys::Instance()->GetCurrentDateMTimes() + m_destoryDelayTime;
  m_hideWindowDic.remove(hidden.m_windowName);
  if (m_destoryList.empty()) m_frameCount = 0;
  m_destoryList.add(window);
  SystemManager::Instance()->RegisterUpdate(weakly(this, &BrelmWindowMgr::WindowDestoryTimer));
}

void BrelmWindowMgr::RemoveWindowFromDestoryList(const Ptr<BrWindow>& window) {
  if (m_destoryList.removeIf([&](const Ptr<BrWindow>& one) { return one.raw() == window.raw(); }) == 0) return;
  // Zero marks the window as not waiting; without this AddWindowToDestoryList would turn it away
  // the next time.
  window.raw()->m_viewData->destoryTime = 0;
  if (m_destoryList.empty())
    SystemManager::Instance()->UnRegisterUpdate(weakly(this, &BrelmWindowMgr::WindowDestoryTimer));
}

void BrelmWindowMgr::ReleaseWindow(const Ptr<BrWindow>& window) {
  // It may be in the middle of its own destruction.
  BrWindow& hidden = *window.raw();
  RemoveWindowFromDestoryList(window);
  // The name may belong to a newer window by now. The dictionaries are touched, and Release is
  // called, only if the registered window is this very one.
  if (GetWindow(hidden.m_windowName).raw() == &hidden) {
    m_hideWindowDic.remove(hidden.m_windowName);
    m_windowDic.remove(hidden.m_windowName);
    guard([&] { hidden.Release(); });
  }
  // An object that is already being destroyed must not be destroyed a second time.
  if (window && !hidden.isDestroy) ResourceMgr::DestoryUIResource(hidden.object());
}

void BrelmWindowMgr::WindowDestoryTimer() {
  // Counts 1 to 14 return here, and the fifteenth starts again from 0 and looks through the list.
  if (++m_frameCount < kDestroyPeriod) return;
  m_frameCount = 0;
  ReleaseWaitingWindows(TimerSys::Instance()->GetCurrentDateMTimes(), "Timer Release Window:");
}

void BrelmWindowMgr::ReleaseWaitingWindows(int64_t time, const char* logLine) {
  // Works on a copy, since ReleaseWindow takes entries out of m_destoryList.
  const List<Ptr<BrWindow>> waiting = m_destoryList;
  for (int i = waiting.count(); i-- > 0;) {
    const BrWindow& window = *waiting[i].raw();
    // A window that is open again is passed over, even when its time has run out.
    if (window.m_open() || window.m_viewData->destoryTime > time) continue;
    FileLog::Push(logLine, window.m_windowName);
    ReleaseWindow(waiting[i]);
  }
}

}  // namespace brelm
