/*
 * Turns the rules text into a list of ranges per table and answers from it. The position of a
 * range in its list is the number of its part, so the order in the text decides the file names.
 */
#include "tables/SplitRules.h"

#include "engine/data/Json.h"

namespace brelm {
namespace {

int64_t boundOf(const Json& bound) {
  int64_t number = 0;
  if (!parseNumber(bound.plainText(), number))
    throw FormatError(concat("\"", bound.plainText(), "\" is no bound of a range"));
  return number;
}

}  // namespace

SplitRules SplitRules::parse(std::string_view text) {
  SplitRules rules;
  const Json list = Json::parse(text);
  for (const Json& rule : list.items()) {
    Ranges& ranges = rules.ruleDic[rule["headName"].text()];
    for (const Json& range : rule["idList"].items()) ranges.add({boundOf(range[0]), boundOf(range[1])});
  }
  return rules;
}

std::vector<std::string> SplitRules::partsOf(const std::string& table) const {
  const Ranges* ranges = of(table);
  if (!ranges) return {table};
  std::vector<std::string> parts;
  for (int i = 0; i < ranges->count(); ++i) parts.push_back(partName(table, i));
  return parts;
}

// With the ranges [1, 299] and [300, 599], id 300 skips the first, as 299 < 300, and gives index
// 1, "_s1". Id 700 skips both and falls back to part 0, as does an id in a gap.
std::string SplitRules::partOf(const std::string& table, double id) const {
  const Ranges* ranges = of(table);
  if (!ranges) return table;
  // Ranges are sorted and do not overlap.
  const auto found = std::partition_point(ranges->begin(), ranges->end(),
                                          [&](const Range& range) { return static_cast<double>(range.last) < id; });
  const bool isInside = found != ranges->end() && static_cast<double>(found->first) <= id;
  return partName(table, isInside ? static_cast<int>(found - ranges->begin()) : 0);
}

std::string SplitRules::partName(const std::string& table, int index) {
  return index == 0 ? table : concat(table, "_s", index);
}

}  // namespace brelm
