#pragma once
#include "Ground.h"

namespace brelm {

/// How many parameters a row of some kind must have at least.
struct ParameterCount {
  /// Empty if these are enough.
  std::string Complain(const List<int>& givenNumbers, const List<std::string>& givenTexts) const {
    const bool isEnough = givenNumbers.count() >= numbers && givenTexts.count() >= texts;
    return isEnough ? "" : concat("it needs ", numbers, " numbers and ", texts, " texts");
  }

  int numbers = 0, texts = 0;
};

}  // namespace brelm
