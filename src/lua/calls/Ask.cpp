/*
 * Reads counted lists from script tables. The given count decides, not the table's length: {count
 * = 3, data = {7}} gives 7, 0, 0.
 */
#include "lua/calls/Ask.h"

namespace brelm::CSCallLua {

List<int> Numbers(const Ptr<ScriptTable>& list, int count) {
  List<int> numbers;
  const Fields entries(list);
  for (int i = 1; entries && i <= count; ++i) numbers.add(entries[i]);
  return numbers;
}

std::optional<List<int>> CountedList(const Ptr<ScriptTable>& table) {
  if (!table) return std::nullopt;
  const Fields fields(table);
  return Numbers(fields.Table("data"), fields["count"]);
}

}  // namespace brelm::CSCallLua
