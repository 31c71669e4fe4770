#include "engine/ui/controls/UiInputField.h"

#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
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

size_t characterCount(const std::string& text) {
  size_t count = 0;
  for (size_t at = 0; at < text.size(); ++count) nextCharacter(text, at);
  return count;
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
  change(fitting, toUtf16(fitting).size());
}

void UiInputField::change(const std::string& value, size_t caret) {
  if (value == value_) return;
  value_ = value;
  caret_ = caret;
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
  showCaret();
}

void UiInputField::showCaret() {
  if (!caret) return;
  caret->setActive(isSelected_);
  if (!isSelected_) return;
  const std::vector<UiLabel::PlacedGlyph> glyphs = label->placedGlyphs();
  const size_t before = isSecret ? caret_ : characterCount(cut(value_, static_cast<int>(caret_)));
  const size_t at = std::min(before, glyphs.size());
  const Rect area = label->localRect();
  float x = area.x + area.width * label->pivotPoint().x;
  if (at > 0) {
    x = glyphs[at - 1].corner.x + glyphs[at - 1].size.x;
  } else if (!glyphs.empty()) {
    x = glyphs[0].corner.x;
  }
  const Vector3 place = caret->transform()->localPosition();
  caret->transform()->setLocalPosition({x, place.y, place.z});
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
    insert(withoutControls(text.substr(from, end - from)));
    if (end == text.size()) return;
    text[end] == '\b' ? erase(besideCaret(-1)) : submit();
  }
}

void UiInputField::insert(const std::string& letters) {
  std::u16string units = toUtf16(value_);
  const int room = characterLimit - static_cast<int>(units.size());
  const std::u16string fitting = toUtf16(characterLimit > 0 ? cut(letters, room) : letters);
  units.insert(caret_, fitting);
  change(toUtf8(units), caret_ + fitting.size());
}

void UiInputField::erase(size_t upTo) {
  std::u16string units = toUtf16(value_);
  const auto [from, to] = std::minmax(caret_, upTo);
  units.erase(from, to - from);
  change(toUtf8(units), from);
}

size_t UiInputField::besideCaret(int step) const {
  const std::u16string units = toUtf16(value_);
  if (step < 0) return caret_ - std::min<size_t>(caret_, caret_ > 1 && isHalfPair(units[caret_ - 2]) ? 2 : 1);
  return std::min(caret_ + (caret_ < units.size() && isHalfPair(units[caret_]) ? 2 : 1), units.size());
}

void UiInputField::onKey(Key key) {
  takeTyped();
  if (key == Key::Delete) return erase(besideCaret(1));
  if (key == Key::Left || key == Key::Right) caret_ = besideCaret(key == Key::Left ? -1 : 1);
  if (key == Key::Home || key == Key::End) caret_ = key == Key::Home ? 0 : toUtf16(value_).size();
  showCaret();
}

void UiInputField::submit() {
  if (UiCamera::selected() == object()) {
    isSelected_ = false;
    UiCamera::select(nullptr);
  }
  if (onSubmitted) onSubmitted->call();
}

}  // namespace engine
