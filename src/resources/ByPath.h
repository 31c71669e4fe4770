#pragma once
#include <algorithm>

#include "Ground.h"

namespace brelm {

/// Tables and scripts spell paths as they like: letters of any case name the same file.
struct PathLetters {
  static constexpr char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }

  size_t operator()(const std::string& path) const {
    size_t hash = 0;
    for (const char c : path) hash = hash * 31 + static_cast<unsigned char>(Lower(c));
    return hash;
  }
  bool operator()(const std::string& path, const std::string& other) const {
    return std::ranges::equal(path, other, {}, Lower, Lower);
  }
};

template <class Value>
using ByPath = OrderedMap<std::string, Value, PathLetters, PathLetters>;

}  // namespace brelm
