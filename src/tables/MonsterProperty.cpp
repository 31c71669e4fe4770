#include "tables/MonsterProperty.h"

#include "records/RecordType.h"

namespace brelm {

int64_t GetProperty(const Record& row, MonsterDataPropertyHelper attribute) {
  const RecordField* field = row.recordType().field(nameOf(attribute));
  return field ? field->get(row).integer() : 0;
}

}  // namespace brelm
