#pragma once

#include <chrono>

#include "Ground.h"

namespace brelm {

/// Runs from when it is made, in real time and on any thread. The log of downloads tells how long each step took.
class Stopwatch {
 public:
  int64_t Ms() const {
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - m_start).count();
  }
  /// How most lines about a request end.
  std::string Closing(const std::string& url) const { return concat("总耗时:[", Ms(), "ms], URL:", url); }

 private:
  std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
};

}  // namespace brelm
