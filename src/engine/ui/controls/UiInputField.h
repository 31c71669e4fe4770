#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/controls/UiCallbacks.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace engine {

class UiLabel;

/// Takes the text that is typed while it is selected, and shows it in a label.
class UiInputField : public Component, public UiEventReceiver {
 public:
  /// The one on the same object, or the first below it, unless set.
  Ptr<UiLabel> label;
  /// Shown while there is no text; what the label says at first unless set.
  std::string defaultText;
  /// In UTF-16 units; 0 is no limit.
  int characterLimit = 0;
  /// Shows a star for every character.
  bool isSecret = false;

  const std::string& value() const noexcept { return value_; }
  /// Cut off at the limit.
  void setValue(const std::string& value);
  Ptr<UiCallbacks> onChange = make<UiCallbacks>();

  bool isSelected() const noexcept { return isSelected_; }
  /// Ends the input, and calls who waits for it. The return key does the same.
  void submit();
  Ptr<UiCallbacks> onSubmitted = make<UiCallbacks>();

  void onWake() override;
  void onFrame() override;
  void onDestroy() override { onChange = onSubmitted = nullptr; }
  void onSelect(bool selected) override;
  void onKey(Key) override { takeTyped(); }

 private:
  void show();
  void takeTyped();
  std::string value_;
  bool isSelected_ = false;
};

}  // namespace engine
