/*
 * Runs the views of the update, from the check through questions and download to failures. A
 * question that brings its own answers stores them before its view is shown, and the yes and no
 * buttons of the question views share two handlers that read this stored state. StartLoading sets
 * a flag that lets Poll copy the download manager's figures to the bar, until SetLoadingComplete
 * or Forget clears it. Outside the framework, questions and the network alert set their labels
 * whenever they are shown.
 */
#include "update/launcher/UpdateViews.h"

#include "core/files/FilePathTool.h"
#include "core/settings/ClientConfig.h"
#include "engine/scene/Engine.h"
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

// Numbers of launcher texts, counting on from each explicit value: NoWifiQuestion is 7, ErrorTitle
// 11 and NoCaption 25.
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
  UploadCaption,
  NoNetwork,
  NoNetworkTitle,
  RetryCaption,
  NoCaption
};

std::string updateText(int id, const List<std::string>& arguments = {""}) {
  return LauncherTexts::GetText(VersionUpdateManager::Instance()->GetUpdateTxt(id), arguments);
}

}  // namespace

void UpdateViews::RegisterButtons() {
  const auto onButton = [this](const char* view, const char* button, void (UpdateViews::*answer)(), bool hides = true) {
    // Keeps the bare pointer to the view's name, so callers must pass constants and not the
    // characters of a temporary string.
    RegisterOnClick(concat(view, "/", button), [=, this] {
      // Goes before the answer, so a view that the answer opens again stays open.
      if (hides) Show(view, false);
      (this->*answer)();
    });
  };
  for (const char* view : {kDailyView, kNoWifiView, kErrorView})
    onButton(view, "ConfirmButton_yes", &UpdateViews::DownloadConfirmYesHandle);
  // The error view is left out, as it gets no refusal.
  for (const char* view : {kDailyView, kNoWifiView})
    onButton(view, "ConfirmButton_no", &UpdateViews::DownloadConfirmNoHandle);
  // That view stays: the player may come back from the store without a package.
  onButton(kEditionView, "ConfirmButton_yes", &UpdateViews::DownloadConfirmYesHandle, /*hides=*/false);
  onButton(kEditionView, "ConfirmButton_no", &UpdateViews::DownloadConfirmNoHandle, /*hides=*/!IsInFramework());
  // Kept apart from the shared yes, which could run a stored action or open an address. Here a yes
  // restarts the update.
  RegisterOnClick(concat(kNetworkView, "/ConfirmButton_yes"), [this] {
    ShowNetworkAlert(false);
    // An earlier yes was to an update that the new check may not find again.
    Forget();
    VersionUpdateManager::Instance()->ReStartUpdate();
  });
  RegisterOnClick("ConfirmButton_check", [this] { UploadList(); });
}

void UpdateViews::SetFixedLabels() {
  SetAdvice(kDailyView);
  SetLabel(concat(kDailyView, "/ConfirmButton_yes/text"), updateText(YesCaption));
  SetLabel("ConfirmButton_check/text", updateText(UploadCaption));
  SetAlertLabels();
}

// Afterwards a yes restarts the update and a no quits the game, as neither an action nor an
// address is left. The total size, the right to cancel and the silent flag stay as they were.
void UpdateViews::Forget() {
  m_updateUrl.clear();
  m_isLoading = false;
  m_confirmAction = nullptr;
  m_confirmNoAction = nullptr;
}

void UpdateViews::HideAllView() {
  for (const char* view : {kEditionView, kDailyView, kLoadingView, kNoWifiView, kNetworkView, kErrorView})
    Show(view, false);
}

void UpdateViews::StartCheck() {
  HideAllView();
  Show(kLoadingView);
  UpdateLoadingLable(updateText(Checking));
  SetLabel(kLoadingInfo, "");
  // There is nothing to measure yet. StartLoading brings the bar back, unless CheckIsPrePublish
  // holds.
  Show(kLoadingBar, false);
}

// ---- Questions

void UpdateViews::UpdateEditionInfo(Text title, Text content, Text updateUrl, const Delegate<void()>& noCallBack) {
  m_updateUrl = updateUrl;
  // The yes handler tries this action before the address, so one left from a daily question would
  // keep the address from being opened.
  m_confirmAction = nullptr;
  m_confirmNoAction = noCallBack;
  m_enableCancel = true;
  HideAllView();
  Show(kEditionView);
  SetLabel("update_title", title.empty() ? updateText(EditionTitle) : title);
  SetLabel("update_label", content);
  if (!IsInFramework()) SetAnswers(kEditionView);
}

void UpdateViews::UpdateDailyInfo(int64_t totalSize, const Delegate<void(bool)>& callBack, bool enableCancel) {
  m_updateUrl.clear();
  m_confirmAction = callBack;
  m_confirmNoAction = nullptr;
  m_enableCancel = enableCancel;
  // StartLoading and Poll use it later as the total of the download.
  m_totalSize = totalSize;
  HideAllView();
  ShowQuestion(kDailyView, DailyQuestion, GetDownloadSizeStr(totalSize));
}

// Stores no answers of its own: a yes or no here goes to the question asked before, such as the
// callback given to UpdateDailyInfo.
void UpdateViews::UpdateNoWifiInfo(Text totalSize) { ShowQuestion(kNoWifiView, NoWifiQuestion, totalSize); }

void UpdateViews::ShowQuestion(Text view, int text, Text size) {
  Show(view);
  SetLabel(view + "/updat_label", updateText(text, {size}));
  if (IsInFramework()) return;
  SetAdvice(view);
  SetAnswers(view);
}

void UpdateViews::SetAdvice(Text view) {
  SetLabel(view + "/updat_top", updateText(QuestionTitle));
  SetLabel(view + "/update_in_WIFI_tips", updateText(WifiAdvice));
}

void UpdateViews::SetAnswers(Text view) {
  SetLabel(view + "/ConfirmButton_yes/text", updateText(YesCaption));
  SetLabel(view + "/ConfirmButton_no/text", updateText(NoCaption));
}

void UpdateViews::DownloadConfirmYesHandle() {
  // A stored action comes first, then the address, then a restart. The action is copied, so it may
  // ask a new question that overwrites the member while it runs.
  if (const auto answer = m_confirmAction) return answer(true);
  m_updateUrl.empty() ? VersionUpdateManager::Instance()->ReStartUpdate()
                      : SDKManager::OpenURL(m_updateUrl, /*needEmbed=*/true, kAnyOrientation);
}

void UpdateViews::DownloadConfirmNoHandle() {
  // If cancelling is not allowed, the action hears nothing and the no falls through to the
  // refusal, or to quitting when there is none.
  if (const auto answer = m_confirmAction; answer && m_enableCancel) return answer(false);
  if (!m_confirmNoAction) return Engine::quit();
  // The package is off the table: a later yes means to try again.
  m_updateUrl.clear();
  // Copied for the same reason as the yes action: the refusal may replace the member while it
  // runs.
  const auto refusal = m_confirmNoAction;
  refusal();
}

// ---- Progress

std::string UpdateViews::GetDownloadSizeStr(int64_t size) {
  const float kilobytes = static_cast<float>(size) / 1024;
  // Kilobytes are rounded up, so 1 byte gives "1KB" and 1536 bytes give "2KB". From 1024 KB on it
  // is megabytes with two decimals: 1572864 bytes give "1.50MB". There is no step to gigabytes, so
  // 2 GB reads "2048.00MB".
  return kilobytes >= 1024 ? fixedText(kilobytes / 1024, 2) + "MB"
                           : concat(static_cast<int>(std::ceil(kilobytes)), "KB");
}

void UpdateViews::StartLoading() {
  // SetSilent has cleared the loading flag as well, so Poll stays idle too.
  if (m_silentUpdate) return;
  if (LogUIMgr::IsIntrannet()) Show("editor_label", false);
  m_isLoading = true;
  // Only the view and its bar depend on this; the flag and the labels are set either way.
  if (!Version::CheckIsPrePublish()) {
    Show(kLoadingView);
    Show(kLoadingBar);
  }
  UpdateLoadingLable(updateText(Downloading));
  UpdateLoadingInfoContent(0, m_totalSize, 0);
}

void UpdateViews::Poll() {
  if (m_isLoading)
    UpdateLoadingInfoContent(DownloadManager::Instance()->GetDownloadBytesNum(), m_totalSize,
                             DownloadManager::Instance()->GetDownloadSpeed());
}

void UpdateViews::UpdateLoadingInfoContent(int64_t downloadSize, int64_t totalSize, int64_t speed) {
  const float done = Fraction(downloadSize, totalSize);
  SetSlider(kLoadingBar, done);
  // Rounding the thousandths and dividing by 10 gives a percentage with one decimal: 1 of 3 bytes
  // is 0.3333, then 333, then 33.3.
  SetLabel(kLoadingInfo,
           updateText(DownloadFigures, {numberText(std::round(done * 1000.0) / 10), GetDownloadSizeStr(downloadSize),
                                        GetDownloadSizeStr(totalSize), GetDownloadSizeStr(speed) + "/s"}));
}

void UpdateViews::UpdateLoadingLable(Text label) { SetLabel(kLoadingLabel, label); }

void UpdateViews::SetLoadingComplete() {
  m_isLoading = false;
  SetLabel(kLoadingInfo, "");
  UpdateLoadingLable(updateText(Downloaded));
}

void UpdateViews::SetSilent() {
  // Nothing in this class resets the flag, so later calls of StartLoading return at once.
  m_silentUpdate = true;
  SetLoadingComplete();
}

// ---- Failures

void UpdateViews::ShowNetworkAlert(bool isShow) {
  Show(kNetworkView, isShow);
  // Hiding the alert does not bring back the loading view that showing it put away.
  if (!isShow) return;
  Show(kLoadingView, false);
  if (!IsInFramework()) SetAlertLabels();
}

void UpdateViews::SetAlertLabels() {
  SetLabel(concat(kNetworkView, "/updat_top"), updateText(NoNetworkTitle));
  SetLabel(concat(kNetworkView, "/updat_label"), updateText(NoNetwork));
  SetLabel(concat(kNetworkView, "/ConfirmButton_yes/text"), updateText(RetryCaption));
}

// Leaves the labels alone; ShowWebCallBackError adds its own on top. The view's yes runs the
// shared handler, so it repeats the stored answer or restarts the update.
void UpdateViews::ShowDiskSpaceNotEnough() {
  Show(kErrorView);
  Show(kLoadingView, false);
}

void UpdateViews::ShowWebCallBackError(Text message) {
  ShowDiskSpaceNotEnough();
  SetLabel("updat_label1", updateText(ErrorTitle));
  SetLabel("updat_label2", message);
}

void UpdateViews::ShowEditorInfo(Text url, const std::optional<UpdateInfo>& info) {
  if (!LogUIMgr::IsIntrannet()) return;
  SetLabel("editor_label", concat("以下信息只在公司内网环境下才可见：\n拉取热更web地址：", url, "\n获取到的热更信息：",
                                  info ? info->ToJson().write() : "空"));
  Show("ConfirmButton_check");
}

void UpdateViews::UploadList() {
  // The exchange sets the flag and returns its old value, so the list is sent once per object and
  // a second click ends here.
  if (std::exchange(m_hasCheck, true)) return;
  Show("ConfirmButton_check", false);
  TolkuoBotTool::PushFileNoZip(concat(FilePathTool::CachePath(), "/", AssetUpdateMgr::CurrentUpdateAssetsCfg()),
                               ClientConfig::Shared().LAUNCHER_BOT_KEY);
}

}  // namespace brelm
