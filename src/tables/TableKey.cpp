/*
 * Reduces a key of any kind to one double, which serves both as hash and as the id that picks a
 * part. Equality is decided separately, since different keys may share a number.
 */
#include "tables/TableKey.h"

namespace brelm {
namespace {

double idOf(double number) { return number; }
double idOf(std::string_view text) { return static_cast<double>(std::hash<std::string_view>()(text)); }
double idOf(const Record* record) {
  const auto* key = dynamic_cast<const KeyRecord*>(record);
  return key ? key->GetHashCode() : static_cast<double>(std::hash<const Record*>()(record));
}

}  // namespace

double TableKey::GetRealID() const {
  return std::visit([](const auto& key) { return idOf(key); }, key_);
}

// The kind of `a` decides: key records compare by content, other records by address.
bool operator==(const TableKey& a, const TableKey& b) {
  const auto* record = std::get_if<const Record*>(&a.key_);
  const auto* key = record ? dynamic_cast<const KeyRecord*>(*record) : nullptr;
  if (!key) return a.key_ == b.key_;
  const auto* other = std::get_if<const Record*>(&b.key_);
  return other && key->Equals(*other);
}

}  // namespace brelm
