#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace brelm {

/// The names of an enumeration's members. Each enumeration of the schema has a header of its own,
/// "schema/enums/CS_CMD.h".
class Enumeration {
 public:
  struct Member {
    std::string_view name;
    int64_t value;
  };
  constexpr Enumeration(std::string_view name, std::span<const Member> members) : name_(name), members_(members) {}

  std::string_view name() const noexcept { return name_; }
  /// In order of declaration.
  std::span<const Member> members() const noexcept { return members_; }
  /// The first member of that value or name, or nullptr.
  const Member* find(int64_t value) const noexcept;
  const Member* find(std::string_view name) const noexcept;
  /// The name of the value; an unknown value gives its number.
  std::string textOf(int64_t value) const;

 private:
  std::string_view name_;
  std::span<const Member> members_;
};

/// The name of the value; an unknown value gives its number.
template <class E>
std::string nameOf(E value) {
  return enumerationOf(value).textOf(static_cast<int64_t>(value));
}

}  // namespace brelm
