#pragma once

#include "update/SmallPkgManager.h"
#include "update/launcher/LauncherWindow.h"

namespace brelm {

/// The texts and figures of the small package's windows.
struct SmallPkgStringUtils {
  static std::string GetTextByID(int id, const List<std::string>& arguments = {}) {
    return LauncherTexts::GetText(SmallPkgManager::Instance()->GetUpdateTxt(id), arguments);
  }
  /// "1023KB", "1.0MB"; only nothing is "0KB".
  static std::string ConvertToSizeString(int64_t bytes);
  static std::string ConvertToSpeedString(int bytesPerSecond) { return ConvertToSizeString(bytesPerSecond) + "/s"; }
  static std::string ConvertToPencentString(float fraction) { return fixedText(fraction * 100, 1) + "%"; }
};

/// Shows the fetch of the small package, asks its questions, and ends it as soon as it is finished.
class SmallPkgDownloadUIWindow : public LauncherWindow {
 public:
  void onStart() override;
  void onFrame() override;
  void onDestroy() override;

 private:
  using Answer = void (SmallPkgManager::*)();

  void OnSwitchProgressState(ProcessState state);
  void ShowProgress(int text);
  void ShowDialog(int title, const std::string& message, bool hasChoice);
  /// Without an answer the button quits.
  void SetButton(const std::string& button, int text, Answer answer);
  void ShowSingleBtn(int title, const std::string& message, int text, Answer answer);
  /// The other button quits.
  void ShowMultiBtn(int title, const std::string& message, int text, Answer answer);
  void OnUnzipFinished();

  float m_resourceCheckProgress = 0;
};

}  // namespace brelm
