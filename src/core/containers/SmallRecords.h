#pragma once
#include <cstdint>
#include <string>

namespace brelm {

/// A count and its limit for one kind of counted effect.
struct LimitCounter {
  int32_t m_count = 0;
  int32_t m_limit = 0;
};

struct LinearData {
  std::string value;
};

struct MotionData {
  std::string x, y;
};

}  // namespace brelm
