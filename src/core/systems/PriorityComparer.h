#pragma once

namespace brelm {

/// Orders records by their `priority`, lower ones first: -1, 0 or 1.
struct PriorityComparer {
  template <class Record>
  static int Compare(const Record& lhs, const Record& rhs) {
    return (lhs.priority > rhs.priority) - (lhs.priority < rhs.priority);
  }
};

}  // namespace brelm
