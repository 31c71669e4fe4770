#pragma once

#include "engine/scene/Engine.h"
#include "engine/scene/Transform.h"
#include "update/VersionUpdateManager.h"
#include "update/launcher/LauncherViews.h"

namespace brelm {

/// Tells the player that this device cannot run the game. Its one button quits.
class VerUpdateCheckPlayUIWindow : public Component, public LauncherViews {
 public:
  void onWake() override {
    constexpr std::pair<const char*, int> kTexts[] = {
        {"update_edition/update_title", 11}, {"update_edition/update_label", 13}, {"ConfirmButton_yes/text", 12}};
    Attach(*transform());
    for (const auto& [label, text] : kTexts) SetLabel(label, VersionUpdateManager::Instance()->GetUpdateTxt(text));
    RegisterOnClick("ConfirmButton_yes", &Engine::quit);
  }
};

}  // namespace brelm
