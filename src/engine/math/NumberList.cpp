/*
 * Checks and reads script values that are lists of numbers. isNumberList answers without throwing,
 * for judging whether a conversion fits; readNumberList does the conversion and throws on a
 * mismatch.
 */
#include "engine/math/NumberList.h"

namespace engine {

bool isNumberList(const Value& value, int least, int most) {
  const auto* list = value.kind() == Value::Kind::Object ? dynamic_cast<ValueList*>(value.object().raw()) : nullptr;
  if (!list || list->items.count() < least || list->items.count() > most) return false;
  return std::all_of(list->items.begin(), list->items.end(), [](const Value& item) {
    return item.kind() == Value::Kind::Integer || item.kind() == Value::Kind::Number;
  });
}

int readNumberList(const Value& value, std::span<float> numbers, int least) {
  const Ptr<ValueList> list = Convert<Ptr<ValueList>>::from(value);
  const int count = list->items.count(), most = static_cast<int>(numbers.size());
  // Checked before anything is written, so the loop cannot run past the end of the span.
  if (count < least || count > most) throw InvalidArgument(concat("wanted ", most, " numbers, found ", count));
  for (int i = 0; i < count; ++i) numbers[static_cast<size_t>(i)] = static_cast<float>(list->items[i].number());
  // Lets a caller that accepts several lengths tell which one it got.
  return count;
}

}  // namespace engine
