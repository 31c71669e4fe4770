#pragma once
#include <string>
#include <string_view>

#include "Ground.h"

namespace brelm {

/// Tells which tables are split into parts, and which part holds an id. Part 0 is the file named like the table, the
/// others are "<table>_s1", "<table>_s2" and so on.
class SplitRules {
 public:
  struct Range {
    int64_t first, last;
  };
  using Ranges = List<Range>;

  /// From the text of the rules file: [{"headName": "ResMonsterList", "idList": [[1, 299], [300, 599]]}]. Throws
  /// FormatError and its kin for another text.
  static SplitRules parse(std::string_view text);

  /// None when the table is not split.
  const Ranges* of(const std::string& table) const { return ruleDic.get(table); }
  /// All parts in their order, just one when the table is not split.
  std::vector<std::string> partsOf(const std::string& table) const;
  /// The part that holds the id; part 0 when the id lies in no range.
  std::string partOf(const std::string& table, double id) const;
  static std::string partName(const std::string& table, int index);

 private:
  OrderedMap<std::string, Ranges> ruleDic;
};

}  // namespace brelm
