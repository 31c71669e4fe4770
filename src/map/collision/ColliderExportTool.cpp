/*
 * Converts between a table of collider shapes and its bytes: a count, then one record of varying
 * length after another. Reading and writing both go through visitStored, so that the order and the
 * conditions of the members stand in one place and cannot drift apart. Loading decodes what
 * TableLoader hands over, and exporting enciphers the encoded bytes before they are written.
 */
#include "map/collision/ColliderExportTool.h"

#include "core/files/ByteReader.h"
#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "engine/device/FileStore.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

/// Id, kind, one size and three flags.
constexpr size_t kSmallestColliderRecord = 15;

/// The members that the file holds of a record, in its order. Which they are depends on those before.
template <class Info, class Visit>
void visitStored(Info& info, Visit visit) {
  // Comes first, because a reader fills in the kind here and the conditions below already depend
  // on it.
  visit(info.m_colliderType);
  visit(info.m_param0);
  const bool isBox = info.m_colliderType == ActorColliderType::Box;
  if (isBox || info.m_colliderType == ActorColliderType::Capsule) visit(info.m_param1);
  if (isBox) visit(info.m_param2);
  visit(info.m_haveOffset);
  if (info.m_haveOffset) {
    for (auto* offset : {&info.m_offsetX, &info.m_offsetY, &info.m_offsetZ}) visit(*offset);
  }
  visit(info.m_haveRotateY);
  if (info.m_haveRotateY) visit(info.m_rotateY);
  visit(info.m_isTrigger);
}

}  // namespace

// Members that the record leaves out keep what `outData` held, so it should be a fresh one, as in
// Decode.
int ColliderExportTool::ReadColliderInfo(ColliderExportInfo& outData, ByteReader& reader) {
  const int id = reader.ReadInt32();
  visitStored(outData, [&]<class T>(T& member) {
    member = static_cast<T>(std::is_same_v<T, bool> ? reader.ReadBoolean() : reader.ReadInt32());
  });
  return id;
}

void ColliderExportTool::WirteColliderInfo(int id, const ColliderExportInfo& data, std::string& bytes) {
  appendLittleEndian(bytes, id);
  // Flags take one byte and all else four. A sphere without offset and turn thus takes 4 + 4 + 4 +
  // 3 = 15 bytes with its id, a box with both 39.
  visitStored(data, [&]<class T>(const T& member) {
    appendLittleEndian(bytes, static_cast<std::conditional_t<std::is_same_v<T, bool>, uint8_t, int32_t>>(member));
  });
}

ColliderExportTool::Table ColliderExportTool::Decode(std::string_view bytes) {
  ByteReader reader(bytes);
  Table table;
  for (int left = reader.ReadCount(kSmallestColliderRecord); left > 0; --left) {
    const auto info = make<ColliderExportInfo>();
    const int id = ReadColliderInfo(*info, reader);
    if (!table.add(id, info)) throw FormatError(concat("two colliders have the id ", id));
  }
  return table;
}

std::string ColliderExportTool::Encode(const Table& table) {
  std::string bytes;
  appendLittleEndian(bytes, table.count());
  for (const auto& [id, info] : table) WirteColliderInfo(id, *info, bytes);
  return bytes;
}

ColliderExportTool::Table ColliderExportTool::LoadColliderData(const std::string& fileName) {
  // A missing file and an empty one look alike from here on, and neither reaches Decode.
  const std::string bytes = TableLoader::Instance()->Load(fileName, true).value_or("");
  return bytes.empty() ? Table() : Decode(bytes);
}

void ColliderExportTool::ExportColliderData(const std::string& fileName, const Table& table) {
  FileStore::write(concat(FilePathTool::StreamPath(), "/", fileName), GlobalCrypto::Encrypte(Encode(table)));
}

}  // namespace brelm
