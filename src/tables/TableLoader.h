#pragma once
#include "records/RecordType.h"
#include "schema/tables/texts.h"

namespace brelm {

/// The type of the rows in a table: of the elements in its container's `list`.
template <class Table>
using RowOf = typename decltype(Table::list)::value_type::element_type;

/// Finds rows of the data tables.
class TableLoader : public Object {
 public:
  static Ptr<TableLoader> Instance();
  /// None when the table has no such row.
  Ptr<Object> GetEntry(int key, const char* table);
  template <class Table>
  Ptr<RowOf<Table>> GetEntry(int key) {
    return as<RowOf<Table>>(GetEntry(key, Table::kType.fullName()));
  }
};

}  // namespace brelm
