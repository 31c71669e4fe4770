#include "client/autoplay/SampleUpdate.h"

#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "engine/data/Yaml.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/FileStore.h"
#include "records/Codec.h"
#include "records/RecordText.h"
#include "schema/map/map_file.h"
#include "tables/TablePacker.h"

namespace brelm {

void SampleUpdate::ChangeScript(Text module, Text text) {
  m_files[concat("/Lua/", replaceText(module, ".", "/"), ".lua")] =
      GlobalCrypto::Encrypte(GlobalCrypto::Compress(text));
}

void SampleUpdate::ChangeRows(Text table, Text rows) {
  const std::string bench = FileStore::folder(FileStore::Folder::Cache) + "/SampleUpdate";
  const auto take = [&](const std::string& file) { FileStore::write(bench + file, FileStore::read(m_package + file)); };
  take("/Json/ConfigRule.bytes");
  // A table may be split.
  List<std::string> parts;
  for (const std::string& file : FileStore::list(m_package + "/Table")) {
    if (file.starts_with(table)) take(parts.emplace_back("/Table/" + file));
  }
  TablePacker::Unpack(bench, bench + "/sources");
  TablePacker::PackWith(bench + "/sources", table, rows, bench);
  for (const std::string& file : parts) m_files[file] = FileStore::read(bench + file);
  FileStore::remove(bench);
}

void SampleUpdate::ChangeAsset(Text bundle, Text asset, Text before, Text after) {
  Rewrite(bundle, asset, [&](std::string& text) {
    const size_t place = text.find(before);
    if (place == std::string::npos) throw KeyMissing(concat(asset, " has no \"", before, "\""));
    text.replace(place, before.size(), after);
  });
}

void SampleUpdate::ReplaceAsset(Text bundle, Text asset, Text text) {
  Rewrite(bundle, asset, [&](std::string& old) { old = text; });
}

/// Several assets of a bundle may change.
template <class Change>
void SampleUpdate::Rewrite(Text bundle, Text asset, Change change) {
  const std::string file = concat("/AssetBundle/", bundle, ".brelmab");
  const auto known = m_files.find(file);
  const ZipArchive present = known == m_files.end() ? ZipArchive::open(m_package + file) : ZipArchive::fromBytes(known->second);
  if (!present.has(asset)) throw KeyMissing(concat(bundle, " has no ", asset));
  ZipWriter newer;
  for (const ZipArchive::Entry& entry : present.entries()) {
    std::string text = present.read(entry.name);
    if (entry.name == asset) change(text);
    newer.add(entry.name, text);
  }
  m_files[file] = newer.bytes();
}

void SampleUpdate::AddMap(Text name, Text like, Text points) {
  const auto file = [](Text map) { return concat("/MapFile/", map, ".mapFile"); };
  const Ptr<ReqMap> map = decode<ReqMap>(FileStore::read(m_package + file(like)));
  for (const TextNode& point : parseYaml(points, "the points of " + name).items)
    map->m_mapItemList.add(as<ReqMapItem>(fromText(ReqMapItem::kType, point)));
  m_files[file(name)] = encode(*map);
}

void SampleUpdate::Install() const {
  for (const auto& [file, bytes] : m_files) FileStore::write(FilePathTool::CachePath() + file, bytes);
}

}  // namespace brelm
