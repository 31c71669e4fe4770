/*
 * Packs a folder into one zip archive and reports what each asset in it refers to. A first pass
 * over the files fills the archive, the manifest and a map of entries; the manifest is added last,
 * when it is complete. References are resolved in a second pass, because a file may refer to one
 * that is listed after it.
 */
#include "engine/assets/BundleBuilder.h"

#include "engine/assets/AssetPath.h"
#include "engine/assets/DataFile.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/base/TextNode.h"
#include "engine/data/Yaml.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/FileStore.h"

namespace engine {
namespace {

constexpr const char* kManifest = "manifest.txt";

/// Pictures, sounds and fonts have no references, nor has what the game reads itself.
bool isAssetText(const std::string& kind, const std::string& bytes) {
  // The kind must already be in lower case to match. A zero byte anywhere marks the content as
  // binary.
  const auto& plain = DataFile::kExtensions;
  return std::find(std::begin(plain), std::end(plain), kind) == std::end(plain) &&
         bytes.find('\0') == std::string::npos;
}

void collectReferences(const TextNode& node, OrderedSet<std::string>& references) {
  if (node.isScalar() && !node.quoted && node.text.starts_with('$')) {
    // In "$ui/a.prefab:T" the colon is found at 12, and the 11 characters from 1 on give
    // "ui/a.prefab". Without a colon the count stays huge and the rest of the text is taken.
    const size_t type = node.text.find(':', node.text.rfind('/') + 1);
    references.add(lowerText(node.text.substr(1, type - 1)));
  }
  for (const TextNode& item : node.items) collectReferences(item, references);
  for (const auto& member : node.members) collectReferences(member.node, references);
}

bool isHidden(const std::string& file) { return file.starts_with('.') || file.find("/.") != std::string::npos; }

}  // namespace

List<BundleBuilder::Entry> BundleBuilder::build(const std::string& folder, const std::string& bundle,
                                                const std::string& prefix) {
  OrderedMap<std::string, Entry> entries;
  ZipWriter archive;
  std::string manifest;
  for (const std::string& file : FileStore::list(folder, true)) {
    if (file.ends_with('/') || isHidden(file)) continue;
    if (file == kManifest) throw FormatError(concat(folder, "/", file, ": the bundle needs this name for itself"));
    Entry entry{lowerText(prefix + file), lowerText(AssetPath::extension(file)), {}};
    const std::string bytes = FileStore::read(concat(folder, "/", file));
    if (isAssetText(entry.kind, bytes)) {
      OrderedSet<std::string> references;
      collectReferences(parseYaml(bytes, concat(folder, "/", file)), references);
      for (const std::string& reference : references) entry.needs.add(reference);
    }
    // The first column is the lower-case path with the prefix, the third the name in the archive
    // as spelled on disk. BundleFile splits the line at the tabs and expects exactly these three
    // parts.
    manifest += concat(entry.path, "\t", entry.kind, "\t", file, "\n");
    archive.add(file, bytes);
    // Thrown before the archive is saved.
    if (!entries.add(entry.path, entry)) throw FormatError(concat(entry.path, ": two files differ only in case"));
  }
  archive.add(kManifest, manifest);
  archive.save(bundle);

  List<Entry> result;
  for (auto& [path, entry] : entries) {
    for (std::string& needed : entry.needs) {
      // Looked up from the path of the referring entry. What is not in this bundle keeps its
      // written form, in lower case.
      const std::string found =
          AssetPath::resolve(path, needed, [&](const std::string& one) { return entries.contains(one); });
      if (!found.empty()) needed = found;
    }
    result.add(entry);
  }
  return result;
}

}  // namespace engine
