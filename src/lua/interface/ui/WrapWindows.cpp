/*
 * Lets scripts open, close, hide and query windows by name, and move objects between layers.
 * Window calls end at the shared BrelmWindowMgr or BrelmUILayerMgr, and nothing is kept here.
 * HideUIByLayer hides an object by its layer rather than by switching it off, so its active state
 * is not what changes.
 */
#include "core/settings/LayerConstants.h"
#include "engine/ui/UiTools.h"
#include "lua/interface/Families.h"
#include "ui/BrelmUILayerMgr.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/windows/BrWindow.h"
#include "view/camera/follow/FollowCamera.h"

/// Windows by their names, and the layers that decide whether the interface's camera draws something.
namespace brelm {
namespace {

void SetWindowStatus(const std::string& winName, int open, int state, const Ptr<Object>& ob,
                     const Ptr<Transform>& parentRoot, bool isSync) {
  // Just 1 opens; 0, 2 or -1 arrive as false.
  BrelmWindowMgr::Instance()->SetWindowStatus(winName, open == 1, state, ob, parentRoot, isSync);
}

template <auto step>
void onLoadedWindow(const std::string& winName) {
  // A name without a window is passed over, so scripts may pause or resume without checking first.
  // The step is a template argument, which makes OnPause and OnResume two separate functions to
  // register.
  if (const Ptr<BrWindow> window = BrelmWindowMgr::Instance()->GetWindow(winName)) (*window.*step)();
}

void NpcShowingCallBack() {
  // The flag goes down first, so whatever RecoveryHideWindow sets going already finds it false.
  FollowCamera::Shared().m_isNpcShow = false;
  BrelmWindowMgr::Instance()->RecoveryHideWindow();
}

void SetUILayer(const Ptr<SceneObject>& gb) {
  if (gb) UiTools::setLayer(gb, LayerConstants::BrelmUI());
}

void HideUIByLayer(const Ptr<SceneObject>& gb, bool isShow) {
  BrelmUITools::SetTransformLayer(gb->transform(), isShow ? LayerConstants::BrelmUI() : LayerConstants::Hidden());
}

}  // namespace

void registerWrapWindows(WrapBuilder& wrapSys) {
  using Name = const std::string&;
  using Node = const Ptr<Transform>&;
  // HideWindow wraps a single name in a list for the same HiddenWindow that HideWindows reaches
  // directly. GetIsFullScreen needs a name for which GetWindow has a window.
  wrapSys.function("BrelmWindowMgr_SetWindowStatus", &SetWindowStatus, nullptr, nullptr, false)
      .function("BrelmWindowMgr_CheckWindowOpen", forwarded<&BrelmWindowMgr::CheckWindowOpen>)
      .function("BrelmWindowMgr_GetShowWindowNum", forwarded<&BrelmWindowMgr::GetShowWindowNum>)
      .function("BrelmWindowMgr_GetTopWindowName", forwarded<&BrelmUILayerMgr::GetTopWindowName>)
      .function("BrelmWindowMgr_SetWindowPause", &onLoadedWindow<&BrWindow::OnPause>)
      .function("BrelmWindowMgr_SetWindowResume", &onLoadedWindow<&BrWindow::OnResume>)
      .function("AddTopBarWindow", forwarded<&BrelmWindowMgr::AddTopBarWindow>)
      .function("RemoveTopBarWindow", forwarded<&BrelmWindowMgr::RemoveTopBarWindow>)
      .function("GetTopBarCount", forwarded<&BrelmWindowMgr::GetTopBarWinCount>)
      .function(
          "HideWindow", +[](Name kept) { BrelmWindowMgr::Instance()->HiddenWindow({kept}); })
      .function("HideWindows", forwarded<&BrelmWindowMgr::HiddenWindow>)
      .function("OpenHideWindow", forwarded<&BrelmWindowMgr::RecoveryHideWindow>)
      .function("NpcShowingCallBack", &NpcShowingCallBack)
      .function("CloseAllWindowExcept", forwarded<&BrelmWindowMgr::CloseAllWindowExcept>)
      .function(
          "GetIsFullScreen", +[](Name name) { return BrelmWindowMgr::Instance()->GetWindow(name)->IsFullScreen(); });

  // HideUIByLayer has two entries under one name, for a node and for an object; the first takes
  // the node's object and goes on into the second.
  wrapSys.function("WidgetTools_SetLayer", &UiTools::setLayer)
      .function("WidgetTools_SetLayerExcept", &UiTools::setLayerExcept)
      .function("WidgetTools_SetUILayer", &SetUILayer)
      .function(
          "BrelmUITools_HideUIByLayer", +[](Node trans, bool isShow) { HideUIByLayer(trans->object(), isShow); })
      .function("BrelmUITools_HideUIByLayer", &HideUIByLayer)
      .function(
          "WidgetTools_GetActive", +[](Node trans) { return trans->object()->isActive(); })
      .function("WidgetTools_RefreshTransPosition", &UiTools::noteHome);
}

}  // namespace brelm
