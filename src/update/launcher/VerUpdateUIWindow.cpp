/*
 * Drives the update's views: checking, questions, progress and failures. Each question stores what
 * its answers mean in m_confirmAction, m_confirmNoAction, m_updateUrl and m_enableCancel, and the
 * two confirm handlers read these when a button is clicked. While m_isLoading is set, onFrame()
 * fetches the figures from the DownloadManager and sets them against m_totalSize. That size comes
 * from UpdateDailyInfo(), which therefore belongs before StartLoading().
 */
#include "update/launcher/VerUpdateUIWindow.h"

#include "core/settings/ClientConfig.h"
#include "engine/scene/Engine.h"
#include "resources/FilePathTool.h"
#include "sdk/SDKManager.h"
#include "tools/LogUIMgr.h"
#include "tools/TolkuoBotTool.h"
#include "update/AssetUpdateMgr.h"
#include "update/Version.h"
#include "update/VersionUpdateManager.h"
#include "update/downloads/DownloadManager.h"

namespace brelm {
namespace {

constexpr char kEditionView[] = "update_edition", kDailyView[] = "update_daily", kLoadingView[] = "update_loading";
constexpr char kNoWifiView[] = "update_tips_notinwifi", kNetworkView[] = "update_tips_withoutweb",
               kErrorView[] = "update_tips";
constexpr char kLoadingLabel[] = "update_loading_label", kLoadingInfo[] = "update_loading_num",
               kLoadingBar[] = "progressSliderTrans";
constexpr int kAnyOrientation = 1;

// Ids for GetUpdateTxt(). Entries without a number count on from the one before: DailyQuestion is
// 4, NoWifiQuestion 7, Checking 10 and NoCaption 25. A new entry in between would shift those
// after it up to the next explicit number.
enum UpdateText {
  EditionTitle = 3,
  DailyQuestion,
  Downloading,
  DownloadFigures,
  NoWifiQuestion,
  Downloaded = 9,
  Checking,
  ErrorTitle,
  QuestionTitle = 18,
  WifiAdvice,
  YesCaption,
  NoNetwork = 22,
  NoNetworkTitle,
  RetryCaption,
  NoCaption
};

std::string updateText(int id, const List<std::string>& arguments = {}) {
  return LauncherTexts::GetText(VersionUpdateManager::Instance()->GetUpdateTxt(id), arguments);
}

}  // namespace

void VerUpdateUIWindow::onWake() {
  // The view is hidden before the answer runs, so an answer that opens a view, even the same one,
  // is not undone. The lambda may keep the bare name pointers, since they point to constants.
  const auto onButton = [this](const char* view, const char* button, void (VerUpdateUIWindow::*answer)()) {
    RegisterOnClick(concat(view, "/", button), weakly(this, [=, this] {
                      Show(view, false);
                      (this->*answer)();
                    }));
  };
  for (const char* view : {kDailyView, kNoWifiView, kErrorView})
    onButton(view, "ConfirmButton_yes", &VerUpdateUIWindow::DownloadConfirmYesHandle);
  for (const char* view : {kEditionView, kDailyView, kNoWifiView})
    onButton(view, "ConfirmButton_no", &VerUpdateUIWindow::DownloadConfirmNoHandle);
  // That view stays: the player may come back from the store without a package.
  RegisterOnClick(concat(kEditionView, "/ConfirmButton_yes"),
                  weakly(this, &VerUpdateUIWindow::DownloadConfirmYesHandle));
  // Retrying from here starts the update over and leaves the stored answers of the other questions
  // unused.
  RegisterOnClick(concat(kNetworkView, "/ConfirmButton_yes"), weakly(this, [this] {
                    ShowNetworkAlert(false);
                    VersionUpdateManager::Instance()->ReStartUpdate();
                  }));
  RegisterOnClick("ConfirmButton_check", weakly(this, &VerUpdateUIWindow::UploadList));
  StartCheck();
}

// Covers the six views alone: the editor label and the check button keep their state.
void VerUpdateUIWindow::HideAllView() {
  for (const char* view : {kEditionView, kDailyView, kLoadingView, kNoWifiView, kNetworkView, kErrorView})
    Show(view, false);
}

void VerUpdateUIWindow::StartCheck() {
  HideAllView();
  Show(kLoadingView);
  SetLabel(kLoadingLabel, updateText(Checking));
  SetLabel(kLoadingInfo, "");
  // The bar stays away until StartLoading(), as there is nothing to measure yet.
  Show(kLoadingBar, false);
}

// ---- Questions

void VerUpdateUIWindow::UpdateEditionInfo(Text title, Text content, Text updateUrl,
                                          const Delegate<void()>& noCallBack) {
  m_updateUrl = updateUrl;
  // Must be empty here, because the yes handler asks it before it looks at the address.
  m_confirmAction = nullptr;
  m_confirmNoAction = noCallBack;
  m_enableCancel = true;
  HideAllView();
  Show(kEditionView);
  // An empty title is replaced by the standard one, with an empty argument.
  SetLabel("update_title", title.empty() ? updateText(EditionTitle, {""}) : title);
  SetLabel("update_label", content);
  SetAnswers(kEditionView);
}

void VerUpdateUIWindow::UpdateDailyInfo(int64_t totalSize, const Delegate<void(bool)>& callBack, bool enableCancel) {
  m_updateUrl.clear();
  m_confirmAction = callBack;
  // With no action for a no, a player who may not cancel quits the game by refusing.
  m_confirmNoAction = nullptr;
  m_enableCancel = enableCancel;
  // Kept for the progress bar and its figures.
  m_totalSize = totalSize;
  HideAllView();
  ShowQuestion(kDailyView, DailyQuestion, GetDownloadSizeStr(totalSize));
}

// Sets no actions of its own, so the answers still go to those stored earlier, such as the
// callback of UpdateDailyInfo(). The size comes as finished text.
void VerUpdateUIWindow::UpdateNoWifiInfo(Text totalSize) { ShowQuestion(kNoWifiView, NoWifiQuestion, totalSize); }

void VerUpdateUIWindow::ShowQuestion(Text view, int text, Text size) {
  Show(view);
  SetLabel(view + "/updat_top", updateText(QuestionTitle));
  SetLabel(view + "/updat_label", updateText(text, {size}));
  SetLabel(view + "/update_in_WIFI_tips", updateText(WifiAdvice));
  SetAnswers(view);
}

void VerUpdateUIWindow::SetAnswers(Text view) {
  SetLabel(view + "/ConfirmButton_yes/text", updateText(YesCaption));
  SetLabel(view + "/ConfirmButton_no/text", updateText(NoCaption));
}

void VerUpdateUIWindow::DownloadConfirmYesHandle() {
  // The callback is not cleared, so a yes in a later view, such as the one without wifi or the
  // error, calls it again.
  if (m_confirmAction) return m_confirmAction(true);
  m_updateUrl.empty() ? VersionUpdateManager::Instance()->ReStartUpdate()
                      : SDKManager::OpenURL(m_updateUrl, /*needEmbed=*/true, kAnyOrientation);
}

void VerUpdateUIWindow::DownloadConfirmNoHandle() {
  // Three outcomes: a cancellable question reports false to its callback, otherwise
  // m_confirmNoAction runs, and without one the game ends. After UpdateDailyInfo() with
  // enableCancel false, a no therefore quits.
  if (m_confirmAction && m_enableCancel) return m_confirmAction(false);
  if (!m_confirmNoAction) return Engine::quit();
  // The package is off the table: a later yes means to try again.
  m_updateUrl.clear();
  m_confirmNoAction();
}

// ---- Progress

std::string VerUpdateUIWindow::GetDownloadSizeStr(int64_t size) {
  // Kilobytes are rounded up, so that a small file does not show as 0KB: 1536 bytes give "2KB",
  // and 1572864 bytes are 1536 kilobytes and give 1.5 in MB with two decimals. One byte less than
  // a megabyte is still "1024KB".
  const float kilobytes = static_cast<float>(size) / 1024;
  return kilobytes >= 1024 ? fixedText(kilobytes / 1024, 2) + "MB"
                           : concat(static_cast<int>(std::ceil(kilobytes)), "KB");
}

void VerUpdateUIWindow::StartLoading() {
  // A silent update returns before m_isLoading is set, so onFrame() writes no figures either.
  if (m_silentUpdate) return;
  if (LogUIMgr::IsIntrannet()) Show("editor_label", false);
  m_isLoading = true;
  // For a pre-publish version the texts are still set, but the view and the bar are not switched
  // on.
  if (!Version::CheckIsPrePublish()) {
    Show(kLoadingView);
    Show(kLoadingBar);
  }
  SetLabel(kLoadingLabel, updateText(Downloading));
  // Puts zeros in place until the next frame brings real figures.
  UpdateLoadingInfoContent(0, m_totalSize, 0);
}

void VerUpdateUIWindow::onFrame() {
  if (m_isLoading)
    UpdateLoadingInfoContent(DownloadManager::Instance()->GetDownloadBytesNum(), m_totalSize,
                             DownloadManager::Instance()->GetDownloadSpeed());
}

void VerUpdateUIWindow::UpdateLoadingInfoContent(int64_t downloadSize, int64_t totalSize, int64_t speed) {
  const float done = Fraction(downloadSize, totalSize);
  SetSlider(kLoadingBar, done);
  // The percentage is rounded to one decimal: 0.4567 becomes 457 and then 45.7. The speed uses the
  // same size format, so 2048 reads "2KB/s".
  SetLabel(kLoadingInfo,
           updateText(DownloadFigures, {numberText(std::round(done * 1000.0) / 10), GetDownloadSizeStr(downloadSize),
                                        GetDownloadSizeStr(totalSize), GetDownloadSizeStr(speed) + "/s"}));
}

void VerUpdateUIWindow::SetLoadingComplete() {
  // Without this the next onFrame() would write over the emptied figures.
  m_isLoading = false;
  SetLabel(kLoadingInfo, "");
  SetLabel(kLoadingLabel, updateText(Downloaded));
}

void VerUpdateUIWindow::SetSilent() {
  // Also ends a progress display that is already running. Nothing here resets the flag, so later
  // calls of StartLoading() do nothing.
  m_silentUpdate = true;
  SetLoadingComplete();
}

// ---- Failures

void VerUpdateUIWindow::ShowNetworkAlert(bool isShow) {
  Show(kNetworkView, isShow);
  // Hiding the alert changes nothing else; the loading view is not brought back here.
  if (!isShow) return;
  Show(kLoadingView, false);
  SetLabel(concat(kNetworkView, "/updat_top"), updateText(NoNetworkTitle));
  SetLabel(concat(kNetworkView, "/updat_label"), updateText(NoNetwork));
  SetLabel(concat(kNetworkView, "/ConfirmButton_yes/text"), updateText(RetryCaption));
}

void VerUpdateUIWindow::ShowDiskSpaceNotEnough() {
  Show(kErrorView);
  Show(kLoadingView, false);
}

void VerUpdateUIWindow::ShowWebCallBackError(Text message) {
  // Used for its switch from the loading view to the error view; the texts follow.
  ShowDiskSpaceNotEnough();
  SetLabel("updat_label1", updateText(ErrorTitle));
  SetLabel("updat_label2", message);
}

void VerUpdateUIWindow::ShowEditorInfo(Text url, const std::optional<UpdateInfo>& info) {
  // Outside the intranet neither the details nor the check button appear.
  if (!LogUIMgr::IsIntrannet()) return;
  SetLabel("editor_label", concat("以下信息只在公司内网环境下才可见：\n拉取热更web地址：", url, "\n获取到的热更信息：",
                                  info ? info->ToJson().write() : "空"));
  Show("ConfirmButton_check");
}

void VerUpdateUIWindow::UploadList() {
  // The flag is set before anything is sent, so the list goes out once per window, however often
  // the button is clicked.
  if (std::exchange(m_hasCheck, true)) return;
  Show("ConfirmButton_check", false);
  TolkuoBotTool::PushFileNoZip(concat(FilePathTool::CachePath(), "/", AssetUpdateMgr::CurrentUpdateAssetsCfg()),
                               ClientConfig::Shared().LAUNCHER_BOT_KEY);
}

}  // namespace brelm
