#pragma once
#include <algorithm>
#include <string>
#include <string_view>

#include "Ground.h"

namespace brelm {

/// The element of a table's list, 0 where the list is too short.
template <class T>
T ElementOrZero(const List<T>& list, int index) {
  return index < list.count() ? list[index] : T();
}

inline bool SharesAny(const List<int>& some, const List<int>& others) {
  return std::ranges::find_first_of(some, others) != some.end();
}

/// The numbers between the separators of a table's text. What is no number reads 0, and so does the empty text.
inline List<int> NumbersOf(std::string_view text, std::string_view separator = ",") {
  List<int> numbers;
  for (const std::string& part : splitText(text, separator)) parseNumber(part, numbers.emplace_back());
  return numbers;
}

}  // namespace brelm
