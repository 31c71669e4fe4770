/*
 * Compares and hashes table keys through their field tables, reading each member as int32_t, so a
 * key type must have no other members.
 */
#include "records/Record.h"

#include <algorithm>

#include "records/RecordClass.h"

namespace brelm {

bool KeyRecord::Equals(const Object* other) const {
  const auto* key = dynamic_cast<const KeyRecord*>(other);
  if (!key || &key->recordClass() != &recordClass()) return false;
  return std::ranges::all_of(recordClass().fields(), [&](const RecordField& field) {
    return field.in<int32_t>(*this) == field.in<int32_t>(*key);
  });
}

int32_t KeyRecord::GetHashCode() const {
  uint32_t sum = 0;
  for (const RecordField& field : recordClass().fields()) {
    // Unsigned, so that large products and sums wrap around instead of overflowing, which is
    // undefined for signed numbers.
    sum += static_cast<uint32_t>(field.in<int32_t>(*this)) * static_cast<uint32_t>(field.hashWeight);
  }
  return static_cast<int32_t>(sum);
}

}  // namespace brelm
