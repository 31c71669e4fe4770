/*
 * Carries a background load from its bundles to its callbacks. Load has the subclass open the
 * bundles, BundleLoadCompleteHandle asks the main one for the asset, and OnLoaded enters it;
 * success and failure both end in AssetLoadCompleteHandle. AssetAsyncLoadTask works in two rounds,
 * first the needed bundles, then the main one, and tells them apart by how many it has asked for.
 */
#include "resources/bundles/AsyncLoadTask.h"

#include "resources/bundles/AssetBundleManager.h"
#include "resources/bundles/Bundle.h"
#include "resources/bundles/BundleLoadTask.h"

namespace brelm {

void AsyncLoadTask::AddCB(const AssetBundleAsyncLoadCallBack& callback) {
  if (callback) m_loadedCallBacks.add(callback);
}

void AsyncLoadTask::Load() {
  if (m_isDone) return;
  // The load may end within this call and leave the manager's list, perhaps the last to hold it;
  // `self` keeps the object until the return.
  const Ptr<AsyncLoadTask> self = this;
  if (bundleHashs.empty()) return AssetLoadCompleteHandle(nullptr, LoadAssetBundleResultType::Failed_Bundle);
  m_asset->SetMainBundleHash(bundleHashs[0]);
  LoadBundles();
}

void AsyncLoadTask::BundleLoadCompleteHandle(const Ptr<Bundle>& main) {
  m_abr = main->LoadAssetAsync(m_key.fullName());
  // An empty bundle gives no request, so a missing file ends as Failed_Asset; Failed_Bundle stands
  // for an empty bundle list.
  if (!m_abr) return AssetLoadCompleteHandle(nullptr, LoadAssetBundleResultType::Failed_Asset);
  // Holds a bare `this`, so the handler is kept in a member, to be taken off the request in
  // Release or the destructor.
  m_onCompleted = [this](const Ptr<Request>&) { OnLoaded(); };
  m_abr->addCompleted(m_onCompleted);
}

void AsyncLoadTask::OnLoaded() {
  const Ptr<Object> object = m_abr->asset();
  if (!object) return AssetLoadCompleteHandle(nullptr, LoadAssetBundleResultType::Failed_Asset);
  AssetLoadCompleteHandle(AddAssetToLoadedManage(object), LoadAssetBundleResultType::Success);
}

void AsyncLoadTask::AssetLoadCompleteHandle(const Ptr<BundledAsset>& asset, LoadAssetBundleResultType result) {
  const Ptr<AsyncLoadTask> self = this;
  // Taken out first, since Release clears the list.
  const List<AssetBundleAsyncLoadCallBack> callbacks = std::exchange(m_loadedCallBacks, {});
  // Over before anybody hears of it: who tries again after a failure gets a new task, which looks for the files anew.
  Release();
  for (const AssetBundleAsyncLoadCallBack& callback : callbacks) guard([&] { callback(asset, result); });
}

void AsyncLoadTask::Release() {
  if (std::exchange(m_isDone, true)) return;
  const Ptr<AsyncLoadTask> self = this;
  m_loadedCallBacks.clear();
  ClearAssetBundleRequest();
  AssetBundleManager::Instance()->RemoveLoadingAsset(m_key);
  AssetLoadTask::Release();
}

void AsyncLoadTask::ClearAssetBundleRequest() {
  if (const Ptr<AssetRequest> request = std::exchange(m_abr, nullptr)) request->removeCompleted(m_onCompleted);
}

// ---- With bundles in the background

void AssetAsyncLoadTask::LoadBundles() {
  for (int i = bundleHashs.count() - 1; i > 0; --i) {
    if (const Ptr<Bundle> bundle = LoadBundle(bundleHashs[i])) m_asset->SetDepBundle(bundle);
  }
  CheckDepBundlesLoadComplete();
}

Ptr<Bundle> AssetAsyncLoadTask::LoadBundle(int32_t hash) {
  ++m_askedBundleNum;
  const Ptr<AssetBundleManager> bundles = AssetBundleManager::Instance();
  if (const Ptr<Bundle> loaded = bundles->GetLoadedBundle(hash)) return loaded;
  Ptr<BundleAsyncLoadTask> task = bundles->GetLoadingBundle(hash);
  if (!task) {
    task = make<BundleAsyncLoadTask>(hash);
    task->Load();
  }
  task->AddCB(this);
  m_bundleTasks.add(task);
  return nullptr;
}

void AssetAsyncLoadTask::BundleAsyncLoadComplete(const Ptr<BundleAsyncLoadTask>& task, const Ptr<Bundle>& bundle) {
  m_bundleTasks.remove(task);
  // With three bundles, two have been asked for in the first round, so an arrival is a needed one.
  // Asking for the main one makes it three, and the next arrival is the main one.
  if (m_askedBundleNum == bundleHashs.count()) return OnMainBundleLoaded(bundle);
  m_asset->SetDepBundle(bundle);
  CheckDepBundlesLoadComplete();
}

void AssetAsyncLoadTask::CheckDepBundlesLoadComplete() {
  if (!m_bundleTasks.empty()) return;
  if (const Ptr<Bundle> main = LoadBundle(bundleHashs[0])) OnMainBundleLoaded(main);
}

void AssetAsyncLoadTask::OnMainBundleLoaded(const Ptr<Bundle>& bundle) {
  m_asset->SetDepMainBundle(bundle);
  BundleLoadCompleteHandle(bundle);
}

float AssetAsyncLoadTask::progress() const {
  // Three bundles, two asked for, one of them open and the other half way: (2 - 1) + 0 + 0.5 = 1.5
  // of 4 steps, or 0.375.
  float steps = static_cast<float>(m_askedBundleNum - m_bundleTasks.count()) + AsyncLoadTask::progress();
  for (const Ptr<BundleAsyncLoadTask>& task : m_bundleTasks) steps += task->progress();
  return steps / static_cast<float>(bundleHashs.count() + 1);
}

void AssetAsyncLoadTask::Release() {
  // Done first, so that no bundle reports to a task whose m_asset is gone.
  LeaveBundleTasks();
  AsyncLoadTask::Release();
}

void AssetAsyncLoadTask::LeaveBundleTasks() {
  for (const Ptr<BundleAsyncLoadTask>& task : std::exchange(m_bundleTasks, {})) task->RemoveCB(this);
}

}  // namespace brelm
