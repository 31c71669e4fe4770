/*
 * Reads a member by its name at run time, so one function serves several row types.
 */
#include "tables/MonsterProperty.h"

#include "records/RecordClass.h"

namespace brelm {

int64_t GetProperty(const Record& row, MonsterDataPropertyHelper attribute) {
  const RecordField* field = row.recordClass().field(nameOf(attribute));
  return field ? field->get(row).integer() : 0;
}

}  // namespace brelm
