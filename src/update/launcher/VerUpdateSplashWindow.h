#pragma once

#include "engine/scene/Component.h"
#include "update/launcher/LauncherViews.h"

namespace brelm {

class VideoPlayerBase;
struct SplashParameter;

/// The first thing that the player sees: a video and, until it has been accepted once, the privacy agreement. A video
/// that fails counts as seen.
class VerUpdateSplashWindow : public Component, public LauncherViews {
 public:
  /// The preference that is 1 once the player has agreed.
  static constexpr char _localKey[] = "trvn_AgreementAccepted";

  VerUpdateSplashWindow();
  ~VerUpdateSplashWindow() override;

  /// Before its first frame. Without them it plays nothing, and stays.
  void InitParams(const Ptr<SplashParameter>& parameters);

  void onWake() override;
  void onStart() override;
  void onDestroy() override;

 private:
  void VisiblePrivacyView(bool visible) { Show("PrivacyView", visible); }
  void CheckVisiblePrivacyView();
  void SetLabel();
  void Accept();
  void PlayEnd();
  void DisableSelf();

  Ptr<VideoPlayerBase> videoPlayer;
  Ptr<SplashParameter> param;
};

}  // namespace brelm
