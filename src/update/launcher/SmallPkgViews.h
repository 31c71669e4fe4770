#pragma once

#include "core/events/EventSys.h"
#include "engine/scene/Component.h"
#include "update/SmallPkgManager.h"
#include "update/launcher/LauncherViews.h"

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

/// What the player sees of the fetch of the small package: its progress, and its questions.
class SmallPkgViews : public LauncherViews {
 protected:
  ~SmallPkgViews() = default;

  /// Shows the fetch as it stands, and its changes for as long as the window lives or until `StopFollowing`.
  void Follow(Component& window);
  void StopFollowing();
  /// In every frame.
  void Poll();
  virtual void OnUnzipFinished() = 0;
  void ShowFinish(const std::string& note);

 private:
  using Answer = void (SmallPkgManager::*)();

  void OnSwitchProgressState(ProcessState state);
  void ShowProgress(int text);
  void UpdateDownloadProgress(int64_t done, int64_t total, int speed);
  void ShowDialog(int title, const std::string& message, bool hasChoice);
  /// Without an answer the button quits.
  void SetButton(const std::string& button, int text, Answer answer);
  void ShowSingleBtn(int title, const std::string& message, int text, Answer answer);
  /// The other button quits.
  void ShowMultiBtn(int title, const std::string& message, int text, Answer answer);

  EventSysCallBack m_follower;
  float m_resourceCheckProgress = 0;
};

}  // namespace brelm
