#pragma once
#include <optional>
#include <unordered_map>

#include "core/systems/TSingleton.h"
#include "resources/bundles/AssetKey.h"
#include "resources/bundles/BundleKey.h"
#include "resources/bundles/LoadAssetBundleResultType.h"

namespace brelm {

class AsyncLoadTask;
class Bundle;
class BundleAsyncLoadTask;

/// Knows all assets and bundles, and which of them are loaded or on their way.
///
/// No bundle is ever searched. A database of four files, made together with the bundles, tells which bundle holds an
/// asset and which others it needs, all by the StringHash of paths in lower case. Assets are kept once and not counted;
/// bundles are counted by their assets.
class AssetBundleManager : public TSingleton<AssetBundleManager> {
 public:
  // ---- The database

  /// Reads it. A file that is missing or damaged is logged and leaves its table empty.
  void Init();
  /// An update's file if there is one, else the package's.
  static std::optional<std::string> ReadStreamFile(const std::string& fileName);
  static std::string GetAssetBundlePath();

  /// By a path in lower case.
  bool ContainsAsset(std::string_view fullPath) const { return m_allAssets.contains(StringHash(fullPath)); }
  // What the database does not know gives an invalid key, or an empty list.
  AssetKey GetAssetKeyByHash(int32_t hash) const;
  BundleKey GetBundleKeyByHash(int32_t hash) const;
  /// The bundle that holds it, then those that it needs.
  List<int32_t> GetBundlesHashByAssetHash(int32_t hash) const;
  List<int32_t> GetBundleDepList(int32_t mainBundleHash) const;

  // ---- Loading, by paths in letters of any case

  /// None for a path that the database does not know.
  Ptr<BundledAsset> LoadAsset(const std::string& path);
  /// Gives a task that the caller has to start; none when the callback has been answered, or has joined another task.
  Ptr<AsyncLoadTask> LoadAssetAsync(const std::string& path, const AssetBundleAsyncLoadCallBack& callback);
  /// Ends a task that will never be started. Tells whether there was one.
  bool CancelLoadingJob(const std::string& path);
  void UnloadAsset(const std::string& path);

  /// Opens the bundles of a scene, if it has any; they stay until the asset "<name>.scene" is unloaded.
  void LoadScene(const std::string& sceneName);
  /// False, and no call, when the database does not know the scene.
  bool LoadSceneAsync(const std::string& sceneName, const Delegate<void()>& handle);

  // ---- What is loaded. Of two with the same key the first stays, and is the answer.

  Ptr<BundledAsset> GetLoadedAsset(const AssetKey& key) const;
  Ptr<BundledAsset> AddLoadedAsset(const Ptr<BundledAsset>& asset);
  void RemoveLoadedAsset(const AssetKey& key);
  Ptr<Bundle> GetLoadedBundle(int32_t hash) const;
  Ptr<Bundle> AddLoadedBundle(const Ptr<Bundle>& bundle);
  void RemoveLoadedBundle(int32_t hash);
  /// A bundle in use refers to it, directly or through other open ones.
  bool IsNeededByOthers(int32_t bundleHash) const;
  /// A bundle has closed, or never opened: those that it needs are no longer open for its sake.
  void UnloadDepBundles(int32_t mainBundleHash);

  int LoadedAssetCount() const { return m_loadedAssets.count(); }
  int LoadedBundleCount() const { return m_loadedBundles.count(); }
  /// Into the log of errors, where a developer sees it.
  void PrintBundleNum(bool each) const;

  // ---- What is on its way

  Ptr<AsyncLoadTask> GetLoadingAsset(const AssetKey& key) const;
  void AddLoadingAsset(const AssetKey& key, const Ptr<AsyncLoadTask>& task);
  void RemoveLoadingAsset(const AssetKey& key);
  Ptr<BundleAsyncLoadTask> GetLoadingBundle(int32_t hash) const;
  void AddLoadingBundle(int32_t hash, const Ptr<BundleAsyncLoadTask>& task);
  void RemoveLoadingBundle(int32_t hash);

  /// Ends all tasks without a word, and closes all bundles.
  void Dispose() override;

 private:
  AssetKey Find(const std::string& path) const { return GetAssetKeyByHash(AssetKey(path).GetHashCode()); }
  template <class Task>
  Ptr<AsyncLoadTask> JoinOrMake(const std::string& path, const AssetBundleAsyncLoadCallBack& callback);

  std::unordered_map<int32_t, AssetKey> m_allAssets;
  std::unordered_map<int32_t, BundleKey> m_allBundles;
  std::unordered_map<int32_t, List<int32_t>> m_assetBundleMap, m_bundleDepDic;

  /// Assets by path, bundles by hash.
  OrderedMap<std::string, Ptr<BundledAsset>> m_loadedAssets;
  OrderedMap<std::string, Ptr<AsyncLoadTask>> m_loadingAssets;
  OrderedMap<int32_t, Ptr<Bundle>> m_loadedBundles;
  OrderedMap<int32_t, Ptr<BundleAsyncLoadTask>> m_loadingBundles;
};

}  // namespace brelm
