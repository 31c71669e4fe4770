#include "client/packer/BundlePacker.h"

#include "engine/assets/AssetPath.h"
#include "engine/assets/BundleBuilder.h"
#include "engine/device/FileStore.h"
#include "records/Codec.h"
#include "resources/bundles/StringHash.h"
#include "schema/resources/asset_bundles.h"

namespace brelm {
namespace {

struct PackedAsset {
  std::string bundle;
  List<std::string> needs;
};
using Assets = OrderedMap<std::string, PackedAsset>;

void packAll(const std::string& sources, const std::string& folder, Assets& assets) {
  for (const std::string& name : FileStore::list(sources)) {
    if (!name.ends_with('/')) continue;
    const std::string bundle = lowerText(name.substr(0, name.size() - 1)) + ".brelmab";
    if (FileStore::isFile(folder + bundle)) throw FormatError(concat("two folders would be the bundle ", bundle));
    for (const auto& entry : BundleBuilder::build(concat(sources, "/", name), folder + bundle)) {
      if (!assets.add(entry.path, {bundle, entry.needs}))
        throw FormatError(concat(entry.path, " lies in two bundles: ", assets.at(entry.path).bundle, " and ", bundle));
    }
  }
}

/// The other bundles that have to be open before the asset can be read.
void addBundles(const Assets& assets, const std::string& path, OrderedSet<std::string>& visited,
                OrderedSet<std::string>& bundles) {
  if (!visited.add(path)) return;
  const PackedAsset& asset = assets.at(path);
  for (const std::string& needed : asset.needs) {
    const std::string found =
        AssetPath::resolve(path, needed, [&](const std::string& one) { return assets.contains(one); });
    if (found.empty()) throw FormatError(concat(path, " uses ", needed, ", which is in no bundle"));
    addBundles(assets, found, visited, bundles);
    bundles.add(assets.at(found).bundle);
  }
}

Ptr<AssetBundleConfig> named(const std::string& name) {
  const auto config = make<AssetBundleConfig>();
  config->hash = StringHash(name);
  config->value = name;
  return config;
}

}  // namespace

void BundlePacker::Pack(const List<std::string>& sources, const std::string& package) {
  const std::string folder = package + "/AssetBundle/";
  FileStore::makeFolder(folder);
  Assets assets;
  for (const std::string& source : sources) packAll(source, folder, assets);
  const auto assetList = make<AssetBundleConfigs>(), bundleList = make<AssetBundleConfigs>();
  const auto assetBundles = make<AssetBundleDepConfigs>();
  const auto bundleNeeds = make<AssetBundleMainDepConfig>();
  OrderedMap<std::string, OrderedSet<std::string>> needsOfBundles;
  for (const auto& [path, asset] : assets) {
    OrderedSet<std::string> visited, needed;
    addBundles(assets, path, visited, needed);
    needed.remove(asset.bundle);
    assetList->list.add(named(path));
    const auto where = make<AssetBundleDepConfig>();
    where->asset = StringHash(path);
    where->bundle.add(StringHash(asset.bundle));
    auto& ofBundle = needsOfBundles[asset.bundle];
    for (const std::string& bundle : needed) {
      where->bundle.add(StringHash(bundle));
      ofBundle.add(bundle);
    }
    assetBundles->list.add(where);
  }
  for (const auto& [bundle, needed] : needsOfBundles) {
    bundleList->list.add(named(bundle));
    const auto item = make<AssetBundleDepItem>();
    item->hash = StringHash(bundle);
    for (const std::string& one : needed) item->depHash.add(StringHash(one));
    if (!needed.empty()) bundleNeeds->list.add(item);
  }
  FileStore::write(folder + "ABDatabase_asset.json", encode(*assetList));
  FileStore::write(folder + "ABDatabase_bundle.json", encode(*bundleList));
  FileStore::write(folder + "ABDatabase_dep.json", encode(*assetBundles));
  FileStore::write(folder + "ABDatabase_bundleDep.json", encode(*bundleNeeds));
}

}  // namespace brelm
