#include "client/autoplay/SampleUpdate.h"

#include "core/files/GlobalCrypto.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/FileStore.h"
#include "tables/TablePacker.h"

namespace brelm {

void SampleUpdate::ChangeScript(Text module, Text text) {
  m_files[concat("/Lua/", replaceText(module, ".", "/"), ".lua")] =
      GlobalCrypto::Encrypte(GlobalCrypto::Compress(text));
}

void SampleUpdate::ChangeRows(Text table, Text rows) {
  const std::string bench = FileStore::folder(FileStore::Folder::Cache) + "/SampleUpdate",
                    file = concat("/Table/", table, ".bytes");
  FileStore::write(bench + file, FileStore::read(m_package + file));
  TablePacker::Unpack(bench, bench + "/sources");
  TablePacker::PackWith(bench + "/sources", table, rows, bench);
  m_files[file] = FileStore::read(bench + file);
  FileStore::remove(bench);
}

void SampleUpdate::ChangeAsset(Text bundle, Text asset, Text before, Text after) {
  const std::string file = concat("/AssetBundle/", bundle, ".brelmab");
  const ZipArchive installed = ZipArchive::open(m_package + file);
  std::string changed = installed.read(asset);
  const size_t place = changed.find(before);
  if (place == std::string::npos) throw KeyMissing(concat(asset, " has no \"", before, "\""));
  changed.replace(place, before.size(), after);

  ZipWriter newer;
  for (const ZipArchive::Entry& entry : installed.entries())
    newer.add(entry.name, entry.name == asset ? changed : installed.read(entry.name));
  m_files[file] = newer.bytes();
}

}  // namespace brelm
