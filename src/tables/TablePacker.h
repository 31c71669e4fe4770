#pragma once
#include <string>

namespace brelm {

/// Turns readable tables into the files that the loader reads, and back.
///
/// A folder of sources has a file for each table, `ResTextList.yaml` (or .json), with a list of rows:
///   - {ID: 51, text: "Hello"}
/// or a folder of that name with several such files, taken in the order of their names; and, if tables are to be split,
/// their rules in `ConfigRule.json`. The cipher must have its key.
class TablePacker {
 public:
  /// Writes Table/*.bytes and the rules into the package. Throws FormatError with file and line for a row that does not
  /// fit the schema or has the key of another.
  static void Pack(const std::string& sources, const std::string& package);
  /// Writes one table again with more rows, which take the place of those that have their keys.
  static void PackWith(const std::string& sources, const std::string& table, const std::string& rows,
                       const std::string& package);
  /// Writes a source file for each table of the package. Throws FormatError rather than lose what the schema does not
  /// know.
  static void Unpack(const std::string& package, const std::string& sources);
};

}  // namespace brelm
