#pragma once
#include <gtest/gtest.h>

/// A result that every machine must reach to the last digit.
struct ExactCase {
  const char* what;
  int64_t found, wanted;
};

inline void expectExact(std::initializer_list<ExactCase> cases) {
  for (const ExactCase& one : cases) EXPECT_EQ(one.found, one.wanted) << one.what;
}
