#pragma once
#include "tables/LastRow.h"

namespace brelm {

/// The same as the getters of TableHelper for any table whose rows have a number as their `ID`.
template <class DataType, class TableType>
class GenericTableHelper {
  static_assert(std::is_same_v<DataType, RowOf<TableType>>);
  struct Cache : LastRow<TableType, int, int> {
    Cache() : LastRow<TableType, int, int>(-1) {}
  };

 public:
  static Ptr<DataType> GetTableItem(int Id) { return processState<Cache>().get(Id); }
};

}  // namespace brelm
