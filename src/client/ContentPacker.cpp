/*
 * Builds an installed package from a folder of sources. Some files are copied as they are, scripts
 * and JSON are compressed and encrypted, bundles and tables go through packers of their own, and
 * maps turn from text into encoded records. The old package is removed first, and the plain files
 * come before the rest because the key for the encryption is read from among them.
 */
#include "client/ContentPacker.h"

#include "client/BundlePacker.h"
#include "core/files/GlobalCrypto.h"
#include "engine/data/Yaml.h"
#include "engine/device/FileStore.h"
#include "records/Codec.h"
#include "records/RecordText.h"
#include "schema/map/map_file.h"
#include "tables/TablePacker.h"

namespace brelm {
namespace {

constexpr char kKeyFile[] = "/DATA_KEY";

/// Calls for every file below the folder, with its path from there and its content.
template <class Use>
void eachFile(const std::string& folder, Use use) {
  // A source folder that is missing counts as an empty one.
  if (!FileStore::isFolder(folder)) return;
  for (const std::string& file : FileStore::list(folder, true)) {
    // Entries that end with a slash are folders and have no content to read.
    if (!file.ends_with('/')) use(file, FileStore::read(concat(folder, "/", file)));
  }
}

void removeOld(const std::string& package) {
  if (!FileStore::isFolder(package)) return;
  // A folder with content is deleted only if it holds the key file, so a path given by mistake
  // keeps its files. An empty folder passes.
  if (!FileStore::list(package).empty() && !FileStore::isFile(package + kKeyFile))
    throw InvalidArgument(package + " is no package and is not replaced by one");
  FileStore::remove(package);
}

std::string packedMap(const std::string& text, const std::string& path) {
  return encode(*fromText(ReqMap::kType, parseYaml(text, path)));
}

}  // namespace

void ContentPacker::Pack(const std::string& sources, const std::string& package) {
  removeOld(package);
  eachFile(sources + "/Package", [&](const std::string& file, const std::string& bytes) {
    FileStore::write(concat(package, "/", file), bytes);
  });
  GlobalCrypto::InitCry(trimText(FileStore::read(package + kKeyFile)));
  for (const char* folder : {"/Lua", "/Json"}) {
    eachFile(sources + folder, [&](const std::string& file, const std::string& text) {
      // Compression has to come first, since encrypted data hardly shrinks. A reader undoes the
      // two in the opposite order.
      FileStore::write(concat(package, folder, "/", file), GlobalCrypto::Encrypte(GlobalCrypto::Compress(text)));
    });
  }
  BundlePacker::Pack(sources + "/AssetBundle", package);
  TablePacker::Pack(sources + "/Table", package);
  eachFile(sources + "/MapFile", [&](const std::string& file, const std::string& text) {
    // Cuts only the last suffix and keeps the subfolders: `a/b.yaml` becomes `a/b.mapFile`.
    const std::string map = file.substr(0, file.rfind('.'));
    FileStore::write(concat(package, "/MapFile/", map, ".mapFile"),
                     packedMap(text, concat(sources, "/MapFile/", file)));
  });
}

}  // namespace brelm
