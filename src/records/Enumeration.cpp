/*
 * Searches an enumeration's member table from front to back, so a later member with the same value
 * is found by its name but is never chosen as that value's text.
 */
#include "records/Enumeration.h"

#include <algorithm>

namespace brelm {

const Enumeration::Member* Enumeration::find(int64_t value) const noexcept {
  const auto found = std::ranges::find(members_, value, &Member::value);
  return found == members_.end() ? nullptr : &*found;
}

const Enumeration::Member* Enumeration::find(std::string_view name) const noexcept {
  const auto found = std::ranges::find(members_, name, &Member::name);
  return found == members_.end() ? nullptr : &*found;
}

std::string Enumeration::textOf(int64_t value) const {
  const Member* member = find(value);
  return member ? std::string(member->name) : std::to_string(value);
}

}  // namespace brelm
