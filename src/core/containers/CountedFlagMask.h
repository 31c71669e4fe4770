#pragma once
#include <array>

#include "Ground.h"

namespace brelm {

/// 32 flags that each stay set as long as somebody holds them. Additions and removals must pair up.
class CountedFlagMask {
 public:
  /// A flag outside 0 to 31 throws IndexOutOfRange and changes nothing.
  void AddFlag(int flag) {
    ++Count(flag);
    m_mask |= 1u << flag;
  }
  void RemoveFlag(int flag) {
    if (--Count(flag) < 1) m_mask &= ~(1u << flag);
  }
  void Clear() { *this = {}; }

  /// Bit i is set while flag i is held.
  uint32_t m_mask = 0;

 private:
  int& Count(int flag) {
    if (flag < 0 || flag >= 32) throwIndexOutOfRange(flag, m_flagCount.size());
    return m_flagCount[static_cast<size_t>(flag)];
  }
  std::array<int, 32> m_flagCount{};
};

}  // namespace brelm
