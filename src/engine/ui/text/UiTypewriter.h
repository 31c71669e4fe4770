#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/controls/UiCallbacks.h"

namespace engine {

/// Lets the text of the label on the same object appear character by character, from when it is switched on.
class UiTypewriter : public Component {
 public:
  int charactersPerSecond = 20;
  /// Called when all of the text stands there.
  Ptr<UiCallbacks> onFinished = make<UiCallbacks>();

  bool isWriting() const noexcept { return isWriting_; }
  /// Begins again.
  void restart();
  /// Shows the rest at once.
  void finish();

  void onEnable() override { restart(); }
  void onDisable() override;
  void onFrame() override;

 private:
  void show(int characters) const;

  float elapsed_ = 0;
  bool isWriting_ = false;
};

}  // namespace engine
