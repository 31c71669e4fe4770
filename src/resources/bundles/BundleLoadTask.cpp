/*
 * Opens the file of a bundle, at once or in the background, and enters the outcome in the manager,
 * as an empty bundle if there is no file. A synchronous request that finds a background load of
 * the same hash finishes that one instead of opening the file twice. Both ways of finishing it
 * meet in BundleLoadCompleteHandle, which serves the waiters.
 */
#include "resources/bundles/BundleLoadTask.h"

#include "core/files/FilePathTool.h"
#include "core/files/SmallPkgFolder.h"
#include "engine/device/FileStore.h"
#include "resources/PathUtils.h"
#include "resources/bundles/AssetBundleManager.h"
#include "resources/bundles/AsyncLoadTask.h"
#include "resources/bundles/Bundle.h"

namespace brelm {

BundleLoadTask::BundleLoadTask(int32_t hash)
    : m_hash(hash), m_key(AssetBundleManager::Instance()->GetBundleKeyByHash(hash)) {}

std::string BundleLoadTask::GetAssetBundlePath() const {
  const std::string name = m_key.ToString();
  for (const std::string& path : {PathUtils::AssetBundlePersistPath() + name,
                                  concat(FilePathTool::CachePath(), "/", kSmallPkgFolder, "/AssetBundle/", name)}) {
    if (FileStore::isFile(path)) return path;
  }
  // Not checked for a file: if it is missing here too, opening fails and Enter logs this path.
  return PathUtils::AssetBundlePath() + name;
}

Ptr<Bundle> BundleLoadTask::Enter(const Ptr<BundleFile>& file) const {
  if (!file) Log::error(concat("There is no bundle ", GetAssetBundlePath()));
  return AssetBundleManager::Instance()->AddLoadedBundle(make<Bundle>(m_key, m_hash, file));
}

Ptr<Bundle> BundleSyncLoadTask::Load() {
  const Ptr<BundleAsyncLoadTask> loading = AssetBundleManager::Instance()->GetLoadingBundle(m_hash);
  return loading ? loading->SyncLoadBundle() : Enter(BundleFile::open(GetAssetBundlePath()));
}

// ---- In the background

void BundleAsyncLoadTask::Load() {
  AssetBundleManager::Instance()->AddLoadingBundle(m_hash, this);
  m_abcr = BundleFile::openLater(GetAssetBundlePath());
  m_onCompleted = [this](const Ptr<Request>&) {
    // All who waited may have left, or failed.
    if (const Ptr<Bundle> bundle = BundleLoadCompleteHandle(m_abcr->bundle()); bundle->CheckCanUnload())
      bundle->Unload();
  };
  m_abcr->addCompleted(m_onCompleted);
}

// Unlike the handler in Load, it does not close an unused bundle, because the caller is about to
// take a reference.
Ptr<Bundle> BundleAsyncLoadTask::SyncLoadBundle() {
  m_abcr->removeCompleted(m_onCompleted);
  return BundleLoadCompleteHandle(m_abcr->bundle());
}

Ptr<Bundle> BundleAsyncLoadTask::BundleLoadCompleteHandle(const Ptr<BundleFile>& file) {
  const Ptr<BundleAsyncLoadTask> self = this;
  DropRequest();
  const Ptr<Bundle> bundle = Enter(file);
  // Entered before it leaves this list, so the waiters already find it among the loaded bundles.
  AssetBundleManager::Instance()->RemoveLoadingBundle(m_hash);

  // What one waiter sets off may end another, and must not close the bundle before all have had it.
  bundle->AddReferenceCount(1);
  // Taken from the front one by one, since a waiter may cause others to leave the list.
  while (!m_loadedCallBacks.empty()) {
    const Ptr<AssetAsyncLoadTask> waiter = m_loadedCallBacks.front();
    m_loadedCallBacks.removeAt(0);
    guard([&] { waiter->BundleAsyncLoadComplete(self, bundle); });
  }
  bundle->SubReferenceCount(1);
  return bundle;
}

// Does not touch the manager's list, which the manager has emptied before calling this.
void BundleAsyncLoadTask::Dispose() {
  m_loadedCallBacks.clear();
  DropRequest();
}

void BundleAsyncLoadTask::DropRequest() {
  if (const Ptr<BundleRequest> request = std::exchange(m_abcr, nullptr)) request->removeCompleted(m_onCompleted);
}

}  // namespace brelm
