#pragma once
#include <map>
#include <unordered_map>
#include <vector>

#include "records/RecordClass.h"
#include "tables/TableKey.h"

namespace brelm {

/// What the row is found by. Refers to the row. Throws FormatError when it has no `ID`.
TableKey keyOf(const Record& row);

/// The rows of one table by their `ID`, in table order. Nothing of it ever changes: it can be read from any thread and
/// stays good after the table was dropped.
class TableRows : public Object {
 public:
  /// The rows of `before`, if any, and of one more decoded part. They stand in the order of the parts' numbers and
  /// within a part as in its file, whichever part was needed first: all players of a battle walk them alike. A later
  /// row takes the place of an earlier one with the same key. Throws FormatError for a row without a key.
  TableRows(const TableRows* before, const Ptr<Record>& container, int part);

  const std::vector<Ptr<Record>>& rows() const noexcept { return rows_; }
  /// None when there is no such row.
  Ptr<Record> find(const TableKey& key) const;
  bool contains(const TableKey& key) const { return places_.contains(key); }

 private:
  void append(const Record& container);

  std::map<int, Ptr<Record>> parts_;
  std::vector<Ptr<Record>> rows_;
  std::unordered_map<TableKey, size_t> places_;
};

/// The same with the type of the rows.
template <class Row>
class Rows {
 public:
  class Walk {
   public:
    using difference_type = std::ptrdiff_t;
    using value_type = Ptr<Row>;
    Walk() = default;
    explicit Walk(const Ptr<Record>* at) : at_(at) {}
    Ptr<Row> operator*() const { return static_cast<Row*>(at_->raw()); }
    Walk& operator++() {
      ++at_;
      return *this;
    }
    Walk operator++(int) { return Walk(at_++); }
    friend bool operator==(const Walk&, const Walk&) = default;

   private:
    const Ptr<Record>* at_ = nullptr;
  };

  Rows() = default;
  explicit Rows(Ptr<const TableRows> rows) : rows_(std::move(rows)) {}

  /// Whether the table could be loaded; without it there are no rows.
  explicit operator bool() const noexcept { return rows_.raw(); }
  int count() const noexcept { return rows_.raw() ? static_cast<int>(rows_->rows().size()) : 0; }
  Ptr<Row> find(const TableKey& key) const { return rows_.raw() ? static_cast<Row*>(rows_->find(key).raw()) : nullptr; }
  Walk begin() const { return Walk(rows_.raw() ? rows_->rows().data() : nullptr); }
  Walk end() const { return Walk(rows_.raw() ? rows_->rows().data() + rows_->rows().size() : nullptr); }

 private:
  Ptr<const TableRows> rows_;
};

}  // namespace brelm
