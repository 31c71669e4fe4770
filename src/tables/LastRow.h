#pragma once
#include <tuple>

#include "tables/TableLoader.h"

namespace brelm {

/// Remembers the row that was asked for last: battles ask for the same few rows many times per frame. A row that is
/// not there is remembered too. Main thread only.
///
/// `Id` is the type of the rows' `ID`, made from the numbers of the key.
template <class Table, class Id, class... Number>
class LastRow {
 public:
  explicit LastRow(Number... initial) : initial_(initial...), key_(initial...) {}

  Ptr<RowOf<Table>> get(Number... key) {
    if (generation_ != TableLoader::Generation()) clear();
    if (key_ != std::tuple(key...)) {
      key_ = std::tuple(key...);
      row_ = TableLoader::Instance()->GetEntry<Table>(Id(key...));
    }
    return row_;
  }
  void clear() {
    generation_ = TableLoader::Generation();
    key_ = initial_;
    row_ = nullptr;
  }

 private:
  const std::tuple<Number...> initial_;
  std::tuple<Number...> key_;
  Ptr<RowOf<Table>> row_;
  uint32_t generation_ = TableLoader::Generation();
};

}  // namespace brelm
