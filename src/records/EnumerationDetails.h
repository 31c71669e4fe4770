#pragma once
#include <string_view>

namespace brelm {

/// What the fourth column of an enumeration's file tells of the value; empty for most. Only enumerations that have such
/// a column have this.
template <class E>
std::string_view detailsOf(E value) noexcept;

}  // namespace brelm
