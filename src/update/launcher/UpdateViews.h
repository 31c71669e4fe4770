#pragma once
#include <optional>

#include "update/UpdateCheckResult.h"
#include "update/launcher/LauncherViews.h"

namespace brelm {

/// What the player sees of the update: its progress, its questions and its failures, each a view of the one template.
/// Saying no to what cannot be done without quits the game.
class UpdateViews : public LauncherViews {
 public:
  using Text = const std::string&;

  void StartCheck();
  void HideAllView();

  // ---- Questions
  /// There is a new package at that address. Without a callback it cannot be refused.
  void UpdateEditionInfo(Text title, Text content, Text updateUrl, const Delegate<void()>& noCallBack);
  /// There are new resources. The callback hears a no only if the player may cancel.
  void UpdateDailyInfo(int64_t totalSize, const Delegate<void(bool)>& callBack, bool enableCancel);
  void UpdateNoWifiInfo(Text totalSize);
  /// The answers to whichever is open.
  void DownloadConfirmYesHandle();
  void DownloadConfirmNoHandle();
  /// Any network will do.
  void CheckNetworkStatus() { DownloadConfirmYesHandle(); }

  // ---- Progress
  void StartLoading();
  void SetLoadingComplete();
  /// There will be none to see.
  void SetSilent();
  void UpdateLoadingInfoContent(int64_t downloadSize, int64_t totalSize, int64_t speed);
  void UpdateLoadingLable(Text label);
  static std::string GetDownloadSizeStr(int64_t size);

  // ---- Failures
  void ShowNetworkAlert(bool isShow);
  void ShowDiskSpaceNotEnough();
  void ShowWebCallBackError(Text message);
  /// On developers' devices only.
  void ShowEditorInfo(Text url, const std::optional<UpdateInfo>& info);

 protected:
  void RegisterButtons();
  /// In the framework, once. At the start each view gets its labels whenever it is shown.
  void SetFixedLabels();
  /// In every frame.
  void Poll();
  /// The question that is open, and the download that is watched.
  void Forget();

 private:
  void ShowQuestion(Text view, int text, Text size);
  void SetAdvice(Text view);
  void SetAnswers(Text view);
  void SetAlertLabels();
  void UploadList();

  Delegate<void(bool)> m_confirmAction;
  Delegate<void()> m_confirmNoAction;
  int64_t m_totalSize = 0;
  std::string m_updateUrl;
  bool m_isLoading = false, m_enableCancel = true, m_silentUpdate = false, m_hasCheck = false;
};

}  // namespace brelm
