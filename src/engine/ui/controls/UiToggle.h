#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/controls/UiCallbacks.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace engine {

class UiWidget;

/// Is on or off, and changes with every click.
class UiToggle : public Component, public UiEventReceiver {
 public:
  /// Of the active toggles with the same group only one is on; 0 is no group.
  int group = 0;
  /// Whether a click may switch off the last one of a group.
  bool canBeNone = false;
  /// Shown while it is on.
  Ptr<UiWidget> mark;

  bool value() const noexcept { return value_; }
  void setValue(bool value);
  Ptr<UiCallbacks> onChange = make<UiCallbacks>();

  void onClick() override;
  void onWake() override { show(); }
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override { onChange = nullptr; }

 private:
  void show();
  bool value_ = false;
};

}  // namespace engine
