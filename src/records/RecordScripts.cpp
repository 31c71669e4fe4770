/*
 * Each call looks the name up in the field table of the record's own type, so a single object
 * without state serves records of every type.
 */
#include "records/RecordScripts.h"

#include "engine/base/TypeRegistry.h"
#include "records/RecordClass.h"

namespace brelm {
namespace {

class RecordMembers : public NamedMembers {
 public:
  Value read(Object& owner, const std::string& name) const override {
    const auto& record = static_cast<const Record&>(owner);
    const RecordField* field = record.recordClass().field(name);
    // An unknown name reads as none, while write throws KeyMissing for it.
    if (!field) return {};
    return field->isRepeated() ? field->sharedList(record) : field->get(record);
  }
  void write(Object& owner, const std::string& name, const Value& value) const override {
    auto& record = static_cast<Record&>(owner);
    const RecordField* field = record.recordClass().field(name);
    if (!field) throw KeyMissing(concat(record.recordClass().name(), " has no member ", name));
    // RecordField::put would add to the end of a list instead of replacing it, so assignment stops
    // here.
    if (field->isRepeated())
      throw InvalidOperation(concat(record.recordClass().name(), ".", name, " cannot be written"));
    field->put(record, value);
  }
};

}  // namespace

void registerRecords() { TypeBuilder<Record>("Record").facet<NamedMembers>(make<RecordMembers>()); }

}  // namespace brelm
