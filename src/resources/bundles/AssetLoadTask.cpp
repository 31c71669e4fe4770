/*
 * Loads an asset, or the bundles of a scene, in one call, and holds the steps that background
 * loads share. The constructor looks up the bundle list and makes an asset without an object;
 * opening the bundles ties them to it, and AddAssetToLoadedManage hands it to the manager. From
 * then on m_asset is null, so a later Release gives nothing back.
 */
#include "resources/bundles/AssetLoadTask.h"

#include "resources/bundles/AssetBundleManager.h"
#include "resources/bundles/Bundle.h"
#include "resources/bundles/BundleLoadTask.h"

namespace brelm {

namespace {

Ptr<Bundle> loadBundleNow(int32_t hash) {
  const Ptr<Bundle> loaded = AssetBundleManager::Instance()->GetLoadedBundle(hash);
  return loaded ? loaded : make<BundleSyncLoadTask>(hash)->Load();
}

}  // namespace

AssetLoadTask::AssetLoadTask(const AssetKey& key)
    : m_key(key),
      bundleHashs(AssetBundleManager::Instance()->GetBundlesHashByAssetHash(key.GetHashCode())),
      m_asset(make<BundledAsset>(key)) {}

Ptr<Bundle> AssetLoadTask::LoadBundlesNow() {
  if (bundleHashs.empty()) return nullptr;
  m_asset->SetMainBundleHash(bundleHashs[0]);
  // For the list [7, 3, 5] this takes 5, then 3, and leaves 7, the main bundle, to the lines
  // below.
  for (int i = bundleHashs.count() - 1; i > 0; --i) m_asset->SetDepBundle(loadBundleNow(bundleHashs[i]));
  const Ptr<Bundle> main = loadBundleNow(bundleHashs[0]);
  m_asset->SetDepMainBundle(main);
  return main;
}

Ptr<BundledAsset> AssetSyncLoadTask::Load() {
  const Ptr<Bundle> main = LoadBundlesNow();
  return main ? AddAssetToLoadedManage(main->LoadAsset(m_key.fullName())) : nullptr;
}

void SceneSyncLoadTask::Load() {
  LoadBundlesNow();
  AddAssetToLoadedManage(nullptr);
}

Ptr<BundledAsset> AssetLoadTask::AddAssetToLoadedManage(const Ptr<Object>& object) {
  m_asset->obj = object;
  return AssetBundleManager::Instance()->AddLoadedAsset(std::exchange(m_asset, nullptr));
}

void AssetLoadTask::Release() {
  if (const Ptr<BundledAsset> asset = std::exchange(m_asset, nullptr)) asset->SubBundleReferenceCountAndUnload();
}

}  // namespace brelm
