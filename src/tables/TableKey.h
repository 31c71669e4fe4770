#pragma once
#include <string_view>
#include <variant>

#include "records/Record.h"

namespace brelm {

/// What a row is looked up by: a number of any width, a text, or a key record. It only refers to the text or record,
/// so that a lookup allocates nothing.
class TableKey {
 public:
  template <class T, std::enable_if_t<std::is_arithmetic_v<T> || std::is_enum_v<T>, int> = 0>
  TableKey(T number) : key_(static_cast<double>(number)) {}
  TableKey(std::string_view text) : key_(text) {}
  TableKey(const std::string& text) : key_(std::string_view(text)) {}
  TableKey(const char* text) : key_(std::string_view(text)) {}
  TableKey(const MaybeText& text) : key_(std::string_view(text)) {}
  /// Some tables have an `ID` that is no key record: such a row is found by this very object alone.
  TableKey(const Record& record) : key_(&record) {}

  /// The number that tells in which part of a split table the row lies.
  double GetRealID() const;

  friend bool operator==(const TableKey& a, const TableKey& b);

 private:
  std::variant<double, std::string_view, const Record*> key_;
};

}  // namespace brelm

template <>
struct std::hash<brelm::TableKey> {
  size_t operator()(const brelm::TableKey& key) const { return std::hash<double>()(key.GetRealID()); }
};
