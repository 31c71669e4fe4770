#include "engine/ui/controls/UiInputField.h"

#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/touch/UiCamera.h"

namespace engine {
namespace {

/// How much of the frame's text was taken: what follows a Return may be for another field.
struct Typing {
  int frame = 0;
  size_t taken = 0;
};

std::string withoutControls(const std::string& text) {
  std::string letters;
  for (size_t at = 0; at < text.size();) {
    const size_t from = at;
    if (nextCharacter(text, at) >= U' ') letters += text.substr(from, at - from);
  }
  return letters;
}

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
  takeTyped();
  isSelected_ = selected && isActive();
  show();
}

void UiInputField::onFrame() { takeTyped(); }

/// Letters and keys in the order in which they were typed. Whoever hears of a key or of the end of the selection finds
/// the text as it was then.
void UiInputField::takeTyped() {
  auto& typing = processState<Typing>();
  if (std::exchange(typing.frame, Clock::frameCount()) != Clock::frameCount()) typing.taken = 0;
  const std::string text = Input::typedText();
  while (isSelected_ && typing.taken < text.size()) {
    const size_t from = typing.taken, end = std::min(text.find_first_of("\b\r", from), text.size());
    typing.taken = end + 1;
    setValue(value_ + withoutControls(text.substr(from, end - from)));
    if (end == text.size()) return;
    text[end] == '\b' ? setValue(cut(value_, textLength(value_) - 1)) : submit();
  }
}

void UiInputField::submit() {
  if (UiCamera::selected() == object()) {
    isSelected_ = false;
    UiCamera::select(nullptr);
  }
  if (onSubmitted) onSubmitted->call();
}

}  // namespace engine
