/*
 * Keeps a process-wide pool of text builders and hands them out by index. `Alloc` takes the lowest
 * free slot before it adds one, and `Free` only clears the mark, so the old text stays until
 * someone clears it.
 */
#include "core/text/BrelmString.h"

#include <deque>

namespace brelm {
namespace {

struct BrelmStringStruct {
  std::string m_sb;
  bool m_inUse = true;
};

/// Grows to the largest number of builders that were in use at one time.
struct Builders {
  // Slots are never erased, so a key stays valid. Growing a deque at its end also leaves pointers
  // from `Builder` intact.
  std::deque<BrelmStringStruct> m_sbs;
};

BrelmStringStruct* find(int key) {
  auto& sbs = processState<Builders>().m_sbs;
  return key >= 0 && static_cast<size_t>(key) < sbs.size() ? &sbs[static_cast<size_t>(key)] : nullptr;
}

}  // namespace

int BrelmString::Alloc(bool clear) {
  auto& sbs = processState<Builders>().m_sbs;
  for (size_t key = 0; key < sbs.size(); ++key) {
    if (sbs[key].m_inUse) continue;
    sbs[key].m_inUse = true;
    if (clear) sbs[key].m_sb.clear();
    return static_cast<int>(key);
  }
  sbs.emplace_back();
  return static_cast<int>(sbs.size()) - 1;
}

void BrelmString::Free(int key) {
  if (BrelmStringStruct* builder = find(key)) builder->m_inUse = false;
}

std::string BrelmString::GetString(int key) {
  const std::string* text = Builder(key);
  return text ? *text : "";
}

std::string* BrelmString::Builder(int key) {
  BrelmStringStruct* builder = find(key);
  return builder ? &builder->m_sb : nullptr;
}

}  // namespace brelm
