/*
 * Decides whether a bundle may close, and closes it: out of the manager's table first, so that it
 * no longer counts as open when the bundles it needed are checked.
 */
#include "resources/bundles/Bundle.h"

#include "resources/bundles/AssetBundleManager.h"

namespace brelm {

bool Bundle::CheckCanUnload() const {
  return m_referenceCount < 1 && !AssetBundleManager::Instance()->IsNeededByOthers(m_hash);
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
