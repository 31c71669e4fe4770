#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/controls/UiCallbacks.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace engine {

class UiLabel;

/// Takes the text that is typed while it is selected, and shows it in a label. The arrows, Home and End move the place
/// where one types.
class UiInputField : public Component, public UiEventReceiver {
 public:
  /// The one on the same object, or the first below it, unless set.
  Ptr<UiLabel> label;
  /// Stands where one types, while the field is selected: a child of the label, or none.
  Ptr<SceneObject> caret;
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
  void onKey(Key key) override;

 private:
  void show();
  void showCaret();
  void takeTyped();
  void insert(const std::string& letters);
  /// What lies between the caret and that place.
  void erase(size_t upTo);
  /// The next place from the caret, by whole characters.
  size_t besideCaret(int step) const;
  void change(const std::string& value, size_t caret);
  std::string value_;
  /// In UTF-16 units from the beginning.
  size_t caret_ = 0;
  bool isSelected_ = false;
};

}  // namespace engine
