#pragma once
#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"
#include "ui/windows/BrWindow.h"
#include "update/VersionUpdateManager.h"

namespace brelm {

/// Tells the player that this device cannot run the game. Its one button quits.
class PhoneCannotPlayWindow : public BrWindow {
 public:
  void HandleWidgetClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>&) override {
    if (gb->transform() == GetTrans("ConfirmButton_yes")) Engine::quit();
  }

 protected:
  void InitView(const Ptr<Object>& parameters) override {
    constexpr int kTitle = 11, kButton = 12, kContent = 13;
    BrWindow::InitView(parameters);
    VersionUpdateManager& texts = *VersionUpdateManager::Instance();
    SetLabel("update_edition/update_title", texts.GetUpdateTxt(kTitle));
    SetLabel("update_edition/update_label", texts.GetUpdateTxt(kContent));
    SetLabel("ConfirmButton_yes/text", texts.GetUpdateTxt(kButton));
  }
};

}  // namespace brelm
