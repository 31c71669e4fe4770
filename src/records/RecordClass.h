#pragma once
#include <span>

#include "engine/base/Value.h"
#include "records/Record.h"

namespace brelm {

/// One field of a record type. The tables of fields are made from the schema and are all that the codec knows.
struct RecordField {
  enum class Kind : uint8_t { Int32, Int64, UInt32, Bool, Float, Double, Text, Bytes, Record };
  enum class Rule : uint8_t { Optional, Required, Repeated };

  /// As the schema has it.
  const char* name;
  uint32_t tag;
  /// Where the member lies in its struct.
  uint32_t offset;
  Kind kind;
  Rule rule;
  /// What the member holds in a new record; all but a few numbers start at 0.
  int32_t initial = 0;
  /// On members of key records.
  int32_t hashWeight = 0;
  /// The type of an embedded record.
  const RecordClass* record = nullptr;

  bool isRepeated() const noexcept { return rule == Rule::Repeated; }

  /// The member as a value that scripts understand: lists as ValueList, a missing record or required text as none.
  Value get(const Record& owner) const;
  /// The list in place: who holds the value sees it change.
  Value sharedList(const Record& owner) const;
  /// Puts the value into the member, or at the end of its list. Throws InvalidCast when it does not fit.
  void put(Record& owner, const Value& value) const;

  /// The member as it lies in the struct, where T is its type. A reference to a record is an `Object*` there.
  template <class T>
  const T& in(const Record& owner) const noexcept {
    return *static_cast<const T*>(address(&owner));
  }
  template <class T>
  T& in(Record& owner) const noexcept {
    return *static_cast<T*>(const_cast<void*>(address(&owner)));
  }
  const void* address(const Record* owner) const noexcept { return reinterpret_cast<const char*>(owner) + offset; }
  /// The records in this list. Every one is a Record.
  std::span<Object* const> elements(const Record& owner) const;
  /// Makes the record the value of this singular member.
  void adopt(Record& owner, const Ptr<Record>& embedded) const;
};

/// What there is to know about one type of records.
class RecordClass {
 public:
  /// Work that needs the C++ type.
  struct Operations {
    Record* (*create)();
    /// Of a List<Ptr<T>>, for the types that the schema puts in lists.
    void (*add)(void* list, Record* record) = nullptr;
    std::span<Object* const> (*elements)(const void* list) = nullptr;
  };

  constexpr RecordClass(const char* fullName, std::span<const RecordField> fields, Operations operations)
      : fullName_(fullName), fields_(fields), operations_(operations) {}

  /// With the package, "brelm_resource.ResDamage", and without.
  const char* fullName() const noexcept { return fullName_; }
  std::string_view name() const noexcept;
  /// By ascending tags.
  std::span<const RecordField> fields() const noexcept { return fields_; }
  /// nullptr when there is none of that name.
  const RecordField* field(std::string_view name) const noexcept;

  Ptr<Record> create() const { return operations_.create(); }
  const Operations& operations() const noexcept { return operations_; }

  /// The type of that full name, or nullptr.
  static const RecordClass* find(std::string_view fullName);
  static std::vector<const RecordClass*> all();

 private:
  const char* fullName_;
  std::span<const RecordField> fields_;
  Operations operations_;
};

inline std::span<Object* const> RecordField::elements(const Record& owner) const {
  return record->operations().elements(address(&owner));
}

}  // namespace brelm
