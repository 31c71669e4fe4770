#pragma once
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string>
#include <vector>

#include "Ground.h"

namespace brelm {

/// How often a list by chance is changed: more when a developer asks for it.
inline int listRounds(int usual) {
  const char* asked = std::getenv("LIST_ROUNDS");
  return asked ? std::atoi(asked) : usual;
}

/// An entry of a list as it is seen: how far its edges lie behind the start of the view.
struct SeenEntry {
  int entry = 0;
  float start = 0, end = 0;
};

/// Where a list may come to rest: with its content against the edges of the view, anywhere, or without an end at all.
enum class ListRest { Inside, Loose, Ring };

/// What a player would miss in a list at rest; nothing if all is well: its entries stand edge to edge, and the view is
/// full unless the list ends there.
inline std::string missingInList(std::vector<SeenEntry> seen, int count, float view, ListRest rest) {
  constexpr float kTolerance = 5;
  std::erase_if(seen, [&](const SeenEntry& one) { return one.end < kTolerance || one.start > view - kTolerance; });
  std::ranges::sort(seen, {}, &SeenEntry::start);
  if (seen.empty() || count == 0) return seen.empty() == (count == 0) ? "" : "all, or what is gone is still there";

  for (size_t i = 1; i < seen.size(); ++i) {
    const SeenEntry &before = seen[i - 1], &here = seen[i];
    const int next = rest == ListRest::Ring ? (before.entry + 1) % count : before.entry + 1;
    if (here.entry != next || std::abs(here.start - before.end) > 1)
      return concat("what follows ", before.entry, ": there is ", here.entry, " after ", here.start - before.end);
  }
  const SeenEntry &first = seen.front(), &last = seen.back();
  const bool opensAtStart = first.start > kTolerance, opensAtEnd = last.end < view - kTolerance;
  const bool hasAll = static_cast<int>(seen.size()) >= count;
  if (opensAtStart && (rest == ListRest::Inside || (rest == ListRest::Ring ? !hasAll : first.entry != 0)))
    return concat("what stands before ", first.entry, " at ", first.start);
  const bool mayEnd = rest == ListRest::Inside ? hasAll : rest == ListRest::Ring ? hasAll : last.entry == count - 1;
  if (opensAtEnd && !mayEnd) return concat("what stands behind ", last.entry, " of ", count, " at ", last.end);
  if (last.entry >= count) return "the entries that it has";
  return "";
}

}  // namespace brelm
