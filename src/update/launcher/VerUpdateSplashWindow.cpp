/*
 * Plays a start video on the scene object and then settles the privacy agreement before handing
 * control back. onWake() prepares the player and the buttons, and onStart() plays what
 * InitParams() has left in param. The end of the video or an error leads to
 * CheckVisiblePrivacyView(), which either finishes at once or waits for a click. PlayEnd() is the
 * one way out to the caller's endCallback, and it empties param so that this happens once.
 */
#include "update/launcher/VerUpdateSplashWindow.h"

#include "core/settings/BrApplication.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/text/UiLabel.h"
#include "update/VersionUpdateManager.h"
#include "update/launcher/KVconfig.h"
#include "view/video/EngineVideoPlayer.h"
#include "view/video/PluginVideoPlayer.h"

namespace brelm {
namespace {

/// Of the launcher's strings. The last is a setting: with "1" a refusal counts as agreement.
enum AgreementString { kTermsName = 100, kPolicyName, kAgreementTitle, kAgreementText, kCannotRefuse = 105 };

}  // namespace

VerUpdateSplashWindow::VerUpdateSplashWindow() = default;
VerUpdateSplashWindow::~VerUpdateSplashWindow() = default;

void VerUpdateSplashWindow::InitParams(const Ptr<SplashParameter>& parameters) { param = parameters; }

void VerUpdateSplashWindow::onWake() {
  Attach(*transform());
  const Ptr<SceneObject> screen = Find("Texture");
  if (BrApplication::platform() == Platform::WindowsEditor) {
    videoPlayer = screen->addComponent<PluginVideoPlayer>();
  } else {
    videoPlayer = screen->addComponent<EngineVideoPlayer>();
  }
  videoPlayer->Init("Splash Video Player");
  VisiblePrivacyView(false);
  RegisterOnClick("PrivacyView/ConfirmButton", [this] { Accept(); });
  // A refusal that counts as agreement goes through Accept() as well, so it is stored and the
  // question does not return while the preference stays.
  RegisterOnClick("PrivacyView/RefuseButton",
                  [this] { KVconfig::GetStrById(kCannotRefuse) == "1" ? Accept() : Engine::quit(); });
}

void VerUpdateSplashWindow::onStart() {
  if (!param) return;
  const Delegate<void()> goOn = weakly(this, &VerUpdateSplashWindow::CheckVisiblePrivacyView);
  // Finish and error share one delegate, so a broken video still leads on to the agreement.
  videoPlayer->VideoPath(param->videoPath, param->pathType)
      .SetFitScreenType(VideoPlayerBase::FitScreenType::Height)
      .Volume(100)
      .FinishCallback(goOn)
      .ErrorCallback(goOn)
      .Play();
}

void VerUpdateSplashWindow::onDestroy() {
  param = nullptr;
  // The member is emptied before Release(), so a player is let go once, and a window that never
  // got one skips this.
  if (const auto player = std::exchange(videoPlayer, nullptr)) player->Release();
}

void VerUpdateSplashWindow::CheckVisiblePrivacyView() {
  if (Preferences::integer(_localKey, 0) != 0) return PlayEnd();
  SetLabel();
  VisiblePrivacyView(true);
}

// The names of the terms and the policy are launcher strings too: they are looked up first and
// then filled into the agreement's text as its two arguments.
void VerUpdateSplashWindow::SetLabel() {
  const auto set = [this](const char* name, const std::string& text) {
    const auto label = Find(concat("PrivacyView/", name))->component<UiLabel>();
    label ? label->setText(text) : Log::error(concat("_", name, "Label is nil"));
  };
  set("title", KVconfig::GetStrById(kAgreementTitle));
  set("content",
      KVconfig::GetStrById(kAgreementText, {KVconfig::GetStrById(kTermsName), KVconfig::GetStrById(kPolicyName)}));
}

void VerUpdateSplashWindow::Accept() {
  Preferences::set(_localKey, 1);
  PlayEnd();
}

void VerUpdateSplashWindow::DisableSelf() { destroy(object()); }

void VerUpdateSplashWindow::PlayEnd() {
  // The window goes only with the end of the frame: a second click until then must not start the game twice.
  const Ptr<SplashParameter> ended = std::exchange(param, nullptr);
  DisableSelf();
  // The local pointer keeps the parameters alive during the callback, though param is already
  // null.
  if (ended && ended->endCallback) ended->endCallback();
}

}  // namespace brelm
