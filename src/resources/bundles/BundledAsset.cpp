#include "resources/bundles/BundledAsset.h"

#include "resources/bundles/AssetBundleManager.h"
#include "resources/bundles/Bundle.h"

namespace brelm {

void BundledAsset::SetDepMainBundle(const Ptr<Bundle>& bundle) {
  bundle->AddReferenceCount(1);
  m_bundles.add(bundle);
}

void BundledAsset::SetDepBundle(const Ptr<Bundle>& bundle) {
  bundle->AddReferenceCount(1);
  m_bundles.add(bundle);
}

void BundledAsset::SubBundlesReferenceCount() {
  for (const Ptr<Bundle>& bundle : std::exchange(m_bundles, {})) bundle->SubReferenceCount(1);
}

void BundledAsset::SubBundleReferenceCountAndUnload() {
  const std::optional<int32_t> mainHash = std::exchange(m_mainBundleHash, std::nullopt);
  if (!mainHash) return;
  SubBundlesReferenceCount();
  const Ptr<AssetBundleManager> bundles = AssetBundleManager::Instance();
  const Ptr<Bundle> main = bundles->GetLoadedBundle(*mainHash);
  if (!main) {
    bundles->UnloadDepBundles(*mainHash);
  } else if (main->CheckCanUnload()) {
    main->Unload();
  }
}

}  // namespace brelm
