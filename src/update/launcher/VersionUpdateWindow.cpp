/*
 * Puts the shared update views into a framework window and opens their methods to the script.
 * OnCreate() does the setup, InitView() brings the views to the checking state and adds the story,
 * and OnDisableView() ends with Forget(). Clicks and frames reach the views through the header's
 * overrides.
 */
#include "update/launcher/VersionUpdateWindow.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "update/VersionUpdateManager.h"

namespace brelm {

void VersionUpdateWindow::Register() {
  // BrWindow is named as the base, while the methods come from UpdateViews, the other base class.
  // GetDownloadSizeStr is registered as a function because it is static.
  registerComponent<VersionUpdateWindow, BrWindow>("VersionUpdateWindow")
      .method("StartCheck", &UpdateViews::StartCheck)
      .method("HideAllView", &UpdateViews::HideAllView)
      .method("UpdateEditionInfo", &UpdateViews::UpdateEditionInfo)
      .method("UpdateDailyInfo", &UpdateViews::UpdateDailyInfo)
      .method("UpdateNoWifiInfo", &UpdateViews::UpdateNoWifiInfo)
      .method("DownloadConfirmYesHandle", &UpdateViews::DownloadConfirmYesHandle)
      .method("DownloadConfirmNoHandle", &UpdateViews::DownloadConfirmNoHandle)
      .method("CheckNetworkStatus", &UpdateViews::CheckNetworkStatus)
      .method("UpdateLoadingInfoContent", &UpdateViews::UpdateLoadingInfoContent)
      .method("UpdateLoadingLable", &UpdateViews::UpdateLoadingLable)
      .function("GetDownloadSizeStr", &UpdateViews::GetDownloadSizeStr)
      .method("StartLoading", &UpdateViews::StartLoading)
      .method("SetLoadingComplete", &UpdateViews::SetLoadingComplete)
      .method("SetSilent", &UpdateViews::SetSilent)
      .method("ShowNetworkAlert", &UpdateViews::ShowNetworkAlert)
      .method("ShowDiskSpaceNotEnough", &UpdateViews::ShowDiskSpaceNotEnough)
      .method("ShowWebCallBackError", &UpdateViews::ShowWebCallBackError);
}

void VersionUpdateWindow::OnCreate() {
  BrWindow::OnCreate();
  // The views are attached before buttons and labels are set up on them.
  Attach(*transform(), Home::Framework);
  RegisterButtons();
  SetFixedLabels();
}

void VersionUpdateWindow::InitView(const Ptr<Object>& parameters) {
  constexpr int kStoryText = 17;
  BrWindow::InitView(parameters);
  // Resets what an earlier showing may have left visible.
  StartCheck();
  ShowStory(VersionUpdateManager::Instance()->GetUpdateTxt(kStoryText));
}

void VersionUpdateWindow::OnDisableView() {
  BrWindow::OnDisableView();
  Forget();
}

}  // namespace brelm
