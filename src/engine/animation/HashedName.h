#pragma once
#include "engine/assets/NameHash.h"
#include "engine/base/Value.h"

namespace engine {

/// The name of a state, parameter or joint as the number that stands for it. Every operation that wants one takes the
/// name as well.
class HashedName {
 public:
  constexpr HashedName(int32_t hash) : hash_(hash) {}
  HashedName(std::string_view name) : hash_(nameHash(name)) {}
  HashedName(const std::string& name) : HashedName(std::string_view(name)) {}
  HashedName(const char* name) : HashedName(std::string_view(name)) {}

  constexpr int32_t hash() const noexcept { return hash_; }
  friend constexpr bool operator==(HashedName a, HashedName b) = default;

 private:
  int32_t hash_;
};

/// Scripts and asset files may give the number or the name.
template <>
struct Convert<HashedName> {
  static Fit fit(const Value& value) {
    return value.kind() == Value::Kind::Text ? Fit::Converted : Convert<int32_t>::fit(value);
  }
  static HashedName from(const Value& value) {
    if (value.kind() == Value::Kind::Text) return value.text();
    return Convert<int32_t>::from(value);
  }
  static Value to(HashedName name) { return name.hash(); }
};

}  // namespace engine
