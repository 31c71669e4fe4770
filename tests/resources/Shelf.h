#pragma once
#include "client/ClientStage.h"
#include "client/packer/BundlePacker.h"
#include "resources/ResourceMgr.h"
#include "resources/bundles/AssetBundleManager.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/loaders/ResLoaderManager.h"

namespace brelm {

/// A client that has not started, with bundles of a test's own in place of the sample game's.
struct Shelf : ClientStage {
  /// Texts of assets, each by its bundle and its path: "things/box.prefab".
  using Files = std::vector<std::pair<std::string, std::string>>;

  static constexpr char kShader[] = "shader: Plain\nproperties: {_MainTex: {type: texture, default: white}}";

  explicit Shelf(const Files& files) {
    const std::string sources = writable + "/sources";
    for (const auto& [path, text] : files) FileStore::write(concat(sources, "/", path), text);
    std::filesystem::remove_all(package + "/AssetBundle");
    BundlePacker::Pack({sources}, package);
    ResourceMgr::Instance();
    ResLoaderManager::Instance()->Init();
  }

  /// There is no root that would update the systems.
  void frames(int count, double seconds = 0.02) {
    while (count-- > 0) {
      stage.frame(seconds);
      SystemManager::Instance()->OnUpdate();
    }
  }

  std::string bundleFile(const std::string& name) const { return concat(package, "/AssetBundle/", name, ".brelmab"); }
  static int bundles() { return AssetBundleManager::Instance()->LoadedBundleCount(); }
  static int assets() { return AssetBundleManager::Instance()->LoadedAssetCount(); }
  static ResLoaderManager& loader() { return *ResLoaderManager::Instance(); }
  static PrefabLoaderManager& prefabs() { return *PrefabLoaderManager::Instance(); }
};

}  // namespace brelm
