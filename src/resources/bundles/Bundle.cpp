#include "resources/bundles/Bundle.h"

#include "resources/bundles/AssetBundleManager.h"

namespace brelm {

void Bundle::AddReferenceCountAndDepHash(int32_t mainHash) {
  m_mainDepHash.insert(mainHash);
  AddReferenceCount(1);
}

void Bundle::CheckAndUnload(int32_t mainHash) {
  RemoveDepHash(mainHash);
  if (CheckCanUnload()) Unload();
}

void Bundle::Unload() {
  const Ptr<Bundle> self = this;
  const Ptr<AssetBundleManager> bundles = AssetBundleManager::Instance();
  bundles->RemoveLoadedBundle(m_hash);
  UnloadAndReturnObject(true);
  bundles->UnloadDepBundles(m_hash);
}

void Bundle::UnloadAndReturnObject(bool unloadAll) {
  if (const Ptr<BundleFile> file = std::exchange(assetBundle, nullptr)) file->close(unloadAll);
}

}  // namespace brelm
