#pragma once
#include "Ground.h"

namespace brelm {

/// The numbers of a text like "0,1200,500". What is no number counts as 0; an empty text has none.
inline List<int> ParseBulletNumbers(std::string_view text) {
  List<int> numbers;
  if (text.empty()) return numbers;
  for (const std::string& part : splitText(text, ",")) parseNumber(part, numbers.emplace_back());
  return numbers;
}

}  // namespace brelm
