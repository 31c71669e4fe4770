#pragma once
#include "map/collision/ColliderExportInfo.h"

namespace brelm {

class ByteReader;

/// The enciphered files that hold the shapes of monsters and bullets by their ids.
class ColliderExportTool {
 public:
  using Table = OrderedMap<int, Ptr<ColliderExportInfo>>;

  /// Empty when there is no such file. A cut one, or one with an id twice, throws FormatError.
  static Table LoadColliderData(const std::string& fileName);
  /// Into the package.
  static void ExportColliderData(const std::string& fileName, const Table& table);

  // The plain bytes
  static Table Decode(std::string_view bytes);
  static std::string Encode(const Table& table);
  /// Answers with the record's id.
  static int ReadColliderInfo(ColliderExportInfo& outData, ByteReader& reader);
  static void WirteColliderInfo(int id, const ColliderExportInfo& data, std::string& bytes);
};

}  // namespace brelm
