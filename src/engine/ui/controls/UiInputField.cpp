#include "engine/ui/controls/UiInputField.h"

#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/touch/UiCamera.h"

namespace engine {
namespace {

bool isHalfPair(char16_t unit) { return unit >= 0xD800 && unit < 0xDC00; }

/// The first units of the text, without half a character at the end.
std::string cut(const std::string& text, int count) {
  std::u16string units = toUtf16(text);
  if (count >= static_cast<int>(units.size())) return text;
  units.resize(static_cast<size_t>(std::max(count, 0)));
  if (!units.empty() && isHalfPair(units.back())) units.pop_back();
  return toUtf8(units);
}

}  // namespace

void UiInputField::onWake() {
  if (!label) label = object()->componentInChildren<UiLabel>(true);
  if (defaultText.empty() && label) defaultText = label->text();
  show();
}

void UiInputField::setValue(const std::string& value) {
  const std::string fitting = characterLimit > 0 ? cut(value, characterLimit) : value;
  if (fitting == value_) return;
  value_ = fitting;
  if (object() && !object()->isAsleep()) show();
  if (onChange) onChange->call();
}

void UiInputField::show() {
  if (!label) return;
  if (value_.empty() && !isSelected_) {
    label->setText(defaultText);
  } else {
    label->setText(isSecret ? std::string(static_cast<size_t>(textLength(value_)), '*') : value_);
  }
}

void UiInputField::onSelect(bool selected) {
  isSelected_ = selected && isActive();
  show();
}

void UiInputField::onFrame() {
  if (!isSelected_ || Input::typedText().empty()) return;
  std::string typed;
  const std::string& text = Input::typedText();
  for (size_t at = 0; at < text.size();) {
    const size_t from = at;
    if (nextCharacter(text, at) >= U' ') typed += text.substr(from, at - from);
  }
  setValue(value_ + typed);
}

void UiInputField::onKey(Key key) {
  if (isSelected_ && key == Key::Backspace) setValue(cut(value_, textLength(value_) - 1));
}

void UiInputField::submit() {
  if (UiCamera::selected() == object()) UiCamera::select(nullptr);
  if (onSubmitted) onSubmitted->call();
}

}  // namespace engine
