/*
 * Builds the lookup of a table's rows from its decoded parts. A new object starts from the one
 * before it and takes in one more part, so readers of the old one are not disturbed. Rows lie in a
 * vector in table order, and a map leads from each key to its place there.
 */
#include "tables/TableRows.h"

namespace brelm {
namespace {

using Kind = RecordField::Kind;

// Zero is a valid number here, and an empty text is a valid key as long as it is not missing. A
// missing text, an absent record or a field of another kind throws.
TableKey keyOf(const Record& row, const RecordField& id) {
  if (id.kind == Kind::Int32) return id.in<int32_t>(row);
  if (id.kind == Kind::Int64) return id.in<int64_t>(row);
  if (id.kind == Kind::Text && !id.in<MaybeText>(row).isMissing()) return id.in<MaybeText>(row);
  if (id.kind == Kind::Record && id.in<Object*>(row)) return *static_cast<Record*>(id.in<Object*>(row));
  throw FormatError(concat("a row of ", row.recordClass().name(), " has no ID"));
}

}  // namespace

TableKey keyOf(const Record& row) { return keyOf(row, *row.recordClass().field("ID")); }

TableRows::TableRows(const TableRows* before, const Ptr<Record>& container, int part) {
  if (before) parts_ = before->parts_;
  // Only a part behind all others can be appended to a copy. If parts 1 and 3 are there, 4 is
  // appended, but 2 makes all rows be laid out again from parts_, so that it lands between them.
  const bool isLast = parts_.empty() || parts_.rbegin()->first < part;
  parts_[part] = container;
  if (before && isLast) {
    rows_ = before->rows_;
    places_ = before->places_;
    append(*container);
  } else {
    for (const auto& [number, rows] : parts_) append(*rows);
  }
}

void TableRows::append(const Record& container) {
  const RecordField& list = *container.recordClass().field("list");
  const RecordField& id = *list.record->field("ID");
  const auto rows = list.elements(container);
  rows_.reserve(rows_.size() + rows.size());
  for (Object* object : rows) {
    const Ptr<Record> row = static_cast<Record*>(object);
    const TableKey key = keyOf(*row, id);
    // The key refers to its row, so both are replaced.
    const auto node = places_.extract(key);
    // A known key keeps its place: if it stood at 5, the new row goes to 5 and the order of the
    // others stays.
    const size_t place = node ? node.mapped() : rows_.size();
    places_.emplace(key, place);
    place < rows_.size() ? void(rows_[place] = row) : rows_.push_back(row);
  }
}

Ptr<Record> TableRows::find(const TableKey& key) const {
  const auto found = places_.find(key);
  return found == places_.end() ? Ptr<Record>() : rows_[found->second];
}

}  // namespace brelm
