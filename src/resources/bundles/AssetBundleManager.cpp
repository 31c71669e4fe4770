/*
 * Answers requests for assets and scenes from tables that Init has to fill first; until then Find
 * knows no path. A request turns its path into a key and goes on to an existing entry, a running
 * task or a new one. The tasks come back here for their bundle lists, to enter what they have
 * opened, and to leave the loading lists. Unloading runs the other way: the asset leaves its table
 * and gives up its bundle references, and a bundle that closes has UnloadDepBundles look at those
 * it needed.
 */
#include "resources/bundles/AssetBundleManager.h"

#include "core/files/FilePathTool.h"
#include "core/pools/GenericPool/PoolManager.h"
#include "core/settings/BrApplication.h"
#include "engine/device/FileStore.h"
#include "records/Codec.h"
#include "resources/PathUtils.h"
#include "resources/ResourcePathConst.h"
#include "resources/bundles/AsyncLoadTask.h"
#include "resources/bundles/Bundle.h"
#include "resources/bundles/BundleLoadTask.h"
#include "schema/resources/asset_bundles.h"

namespace brelm {
namespace {

/// Fills a table with what `entryOf` makes of each record of the file; of two with one hash the later counts.
template <class File, class Table, class EntryOf>
void readTable(const char* fileName, Table& table, EntryOf entryOf) {
  // Emptied before the file is read, so a second Init that fails leaves no old entries. Unreadable
  // and undecodable files end alike, with `file` still null.
  table.clear();
  Ptr<File> file;
  if (const auto bytes = AssetBundleManager::ReadStreamFile(fileName)) guard([&] { file = decode<File>(*bytes); });
  if (!file) return Log::error(concat(fileName, " not exist!"));
  for (const auto& record : file->list) {
    auto [hash, value] = entryOf(*record);
    table[hash] = std::move(value);
  }
}

template <class Table>
typename Table::mapped_type lookUp(const Table& table, int32_t hash) {
  const auto found = table.find(hash);
  return found == table.end() ? typename Table::mapped_type() : found->second;
}

}  // namespace

// ---- The database

void AssetBundleManager::Init() {
  // The hashes are taken from the records, not computed here. Find works only if they equal
  // StringHash of the path in lower case.
  readTable<AssetBundleConfigs>("ABDatabase_asset.json", m_allAssets,
                                [](const auto& one) { return std::pair(one.hash, AssetKey(one.value)); });
  readTable<AssetBundleConfigs>("ABDatabase_bundle.json", m_allBundles,
                                [](const auto& one) { return std::pair(one.hash, BundleKey(one.value)); });
  readTable<AssetBundleDepConfigs>("ABDatabase_dep.json", m_assetBundleMap,
                                   [](const auto& one) { return std::pair(one.asset, one.bundle); });
  readTable<AssetBundleMainDepConfig>("ABDatabase_bundleDep.json", m_bundleDepDic,
                                      [](const auto& one) { return std::pair(one.hash, one.depHash); });
}

std::optional<std::string> AssetBundleManager::ReadStreamFile(const std::string& fileName) {
  const std::string updated = PathUtils::AssetBundlePersistPath() + fileName;
  // Decided for each file by itself, so an update may bring just some of the four.
  return FilePathTool::ReadFile(FileStore::isFile(updated) ? updated : GetAssetBundlePath() + fileName);
}

// Callers put a file name straight behind it, so it has to end in a slash.
std::string AssetBundleManager::GetAssetBundlePath() {
  return DeviceFacts::current().isEditor() ? PathUtils::AssetBundlePath()
                                           : BrApplication::streamingAssetsPath() + "/AssetBundle/";
}

AssetKey AssetBundleManager::GetAssetKeyByHash(int32_t hash) const { return lookUp(m_allAssets, hash); }
BundleKey AssetBundleManager::GetBundleKeyByHash(int32_t hash) const { return lookUp(m_allBundles, hash); }
List<int32_t> AssetBundleManager::GetBundlesHashByAssetHash(int32_t hash) const {
  return lookUp(m_assetBundleMap, hash);
}
List<int32_t> AssetBundleManager::GetBundleDepList(int32_t mainBundleHash) const {
  return lookUp(m_bundleDepDic, mainBundleHash);
}

// ---- Loading

Ptr<BundledAsset> AssetBundleManager::LoadAsset(const std::string& path) {
  const AssetKey key = Find(path);
  if (!key.IsValid()) return nullptr;
  if (const Ptr<BundledAsset> loaded = GetLoadedAsset(key)) return loaded;
  return make<AssetSyncLoadTask>(key)->Load();
}

template <class Task>
Ptr<AsyncLoadTask> AssetBundleManager::JoinOrMake(const std::string& path,
                                                  const AssetBundleAsyncLoadCallBack& callback) {
  const AssetKey key = Find(path);
  const Ptr<BundledAsset> loaded = GetLoadedAsset(key);
  // Success means here that there is an entry; that of a scene carries no object.
  if (loaded || !key.IsValid()) {
    if (callback)
      callback(loaded, loaded ? LoadAssetBundleResultType::Success : LoadAssetBundleResultType::AssetKey_invalid);
    return nullptr;
  }
  if (const Ptr<AsyncLoadTask> running = GetLoadingAsset(key)) {
    running->AddCB(callback);
    return nullptr;
  }
  const Ptr<AsyncLoadTask> task = make<Task>(key);
  task->AddCB(callback);
  AddLoadingAsset(key, task);
  return task;
}

Ptr<AsyncLoadTask> AssetBundleManager::LoadAssetAsync(const std::string& path,
                                                      const AssetBundleAsyncLoadCallBack& callback) {
  return JoinOrMake<AssetAsyncLoadTask>(path, callback);
}

bool AssetBundleManager::CancelLoadingJob(const std::string& path) {
  const AssetKey key = Find(path);
  if (!key.IsValid()) {
    Log::error("assetKey is null");
    return true;
  }
  const Ptr<AsyncLoadTask> task = GetLoadingAsset(key);
  // Release takes the task off the loading list itself, and drops its callbacks uncalled.
  if (task) task->Release();
  return task != nullptr;
}

void AssetBundleManager::UnloadAsset(const std::string& path) {
  const Ptr<BundledAsset> asset = GetLoadedAsset(AssetKey(path));
  if (!asset) return;
  // The entry goes first, so that nobody is handed an asset whose bundles are closing. Assets are
  // not counted: one call ends it for all users.
  RemoveLoadedAsset(asset->key());
  asset->SubBundleReferenceCountAndUnload();
}

void AssetBundleManager::LoadScene(const std::string& sceneName) {
  const AssetKey key = Find(sceneName + ResourcePathConst::FILE_SUFFIX_SCENE);
  if (key.IsValid()) make<SceneSyncLoadTask>(key)->Load();
}

bool AssetBundleManager::LoadSceneAsync(const std::string& sceneName, const Delegate<void()>& handle) {
  const std::string path = sceneName + ResourcePathConst::FILE_SUFFIX_SCENE;
  // Asked before JoinOrMake, which answers an unknown path through the callback: `handle` would
  // then run for a scene that is not there.
  if (!Find(path).IsValid()) return false;
  // Drops the result, so `handle` tells that the attempt is over, not how it went.
  const auto ready = [handle](const Ptr<BundledAsset>&, LoadAssetBundleResultType) {
    if (handle) handle();
  };
  // A scene's bundles wait in no queue.
  if (const Ptr<AsyncLoadTask> task = JoinOrMake<SceneAsyncLoadTask>(path, ready)) task->Load();
  return true;
}

// ---- What is loaded

Ptr<BundledAsset> AssetBundleManager::GetLoadedAsset(const AssetKey& key) const {
  return m_loadedAssets.valueOr(key.fullName(), nullptr);
}

Ptr<BundledAsset> AssetBundleManager::AddLoadedAsset(const Ptr<BundledAsset>& asset) {
  // A synchronous load does not look for a running task, so two loads of one key can both arrive
  // here. The second gives up its own references; the first keeps its own.
  if (!m_loadedAssets.add(asset->key().fullName(), asset)) asset->SubBundlesReferenceCount();
  return GetLoadedAsset(asset->key());
}

void AssetBundleManager::RemoveLoadedAsset(const AssetKey& key) { m_loadedAssets.remove(key.fullName()); }

Ptr<Bundle> AssetBundleManager::GetLoadedBundle(int32_t hash) const { return m_loadedBundles.valueOr(hash, nullptr); }

Ptr<Bundle> AssetBundleManager::AddLoadedBundle(const Ptr<Bundle>& bundle) {
  // The caller has to go on with the returned bundle, since its own may just have been closed.
  if (!m_loadedBundles.add(bundle->hash(), bundle)) bundle->UnloadAndReturnObject(false);
  return GetLoadedBundle(bundle->hash());
}

void AssetBundleManager::RemoveLoadedBundle(int32_t hash) { m_loadedBundles.remove(hash); }

void AssetBundleManager::UnloadDepBundles(int32_t mainBundleHash) {
  // Each hash is looked up anew, because an earlier round may have closed it. Unload comes back
  // here for the next level: with A needing B and B needing C, all unused, closing A closes B, and
  // that closes C.
  for (const int32_t hash : GetBundleDepList(mainBundleHash)) {
    if (const Ptr<Bundle> needed = GetLoadedBundle(hash); needed && needed->CheckCanUnload()) needed->Unload();
  }
}

bool AssetBundleManager::IsNeededByOthers(int32_t bundleHash) const {
  // Bundles may refer to each other in a circle, so being open is not enough.
  List<int32_t> needed{bundleHash};
  // The list grows while it is walked, hence the index. Say A and B need each other, both with
  // count 0: asked about A, it adds B, then skips A as already listed, and answers false. If C,
  // with count 1, needs B, the second round finds C and answers true.
  for (int i = 0; i < needed.count(); ++i) {
    for (const auto& [hash, bundle] : m_loadedBundles) {
      const auto needs = m_bundleDepDic.find(hash);
      // A hash already listed is skipped, which ends circles and also leaves out the bundle asked
      // about; its own count is for the caller to check.
      if (needs == m_bundleDepDic.end() || !needs->second.contains(needed[i]) || needed.contains(hash)) continue;
      if (bundle->referenceCount() > 0) return true;
      needed.add(hash);
    }
  }
  return false;
}

void AssetBundleManager::PrintBundleNum(bool each) const {
  for (const auto& [hash, bundle] : m_loadedBundles) {
    if (each)
      Log::error(concat("======>>>       bundle name = ", bundle->name(),
                        "      bundle ref count = ", bundle->referenceCount()));
  }
  Log::error(concat("====>>>>   cache bundle num = ", m_loadedBundles.count()));
}

// ---- What is on its way

Ptr<AsyncLoadTask> AssetBundleManager::GetLoadingAsset(const AssetKey& key) const {
  return m_loadingAssets.valueOr(key.fullName(), nullptr);
}

void AssetBundleManager::AddLoadingAsset(const AssetKey& key, const Ptr<AsyncLoadTask>& task) {
  m_loadingAssets.add(key.fullName(), task);
}

void AssetBundleManager::RemoveLoadingAsset(const AssetKey& key) { m_loadingAssets.remove(key.fullName()); }
Ptr<BundleAsyncLoadTask> AssetBundleManager::GetLoadingBundle(int32_t hash) const {
  return m_loadingBundles.valueOr(hash, nullptr);
}
void AssetBundleManager::AddLoadingBundle(int32_t hash, const Ptr<BundleAsyncLoadTask>& task) {
  m_loadingBundles.add(hash, task);
}
void AssetBundleManager::RemoveLoadingBundle(int32_t hash) { m_loadingBundles.remove(hash); }

void AssetBundleManager::Dispose() {
  // The map is emptied before the loop, because each Release removes its key from the member,
  // which must not change while it is walked.
  for (const auto& [path, task] : std::exchange(m_loadingAssets, {})) task->Release();
  for (const auto& [hash, task] : std::exchange(m_loadingBundles, {})) task->Dispose();
  m_loadedAssets.clear();
  // Closes the files directly, not through Unload: all go, so neither counts nor needs matter any
  // more.
  for (const auto& [hash, bundle] : std::exchange(m_loadedBundles, {})) bundle->UnloadAndReturnObject(true);
  GenericPool::PoolManager::Instance().Dispose();
  // Comes last, since the Release calls above still go through Instance().
  TSingleton::Dispose();
}

}  // namespace brelm
