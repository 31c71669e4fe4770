#pragma once
#include "resources/bundles/BundledAsset.h"

namespace brelm {

/// The load of one asset: first the bundles that it needs, the last of its list first, then its own, then the asset.
/// The task owns the asset, and the references that it takes, until it enters it among the loaded ones.
class AssetLoadTask : public Object {
 public:
  explicit AssetLoadTask(const AssetKey& key);

  /// Ends the task where it stands: nobody is called, and what it has taken is given back.
  virtual void Release();

 protected:
  /// Gives the main bundle; none when the database names no bundle at all.
  Ptr<Bundle> LoadBundlesNow();
  /// An asset of that key that was loaded meanwhile wins.
  Ptr<BundledAsset> AddAssetToLoadedManage(const Ptr<Object>& object);

  AssetKey m_key;
  /// The main bundle first.
  List<int32_t> bundleHashs;
  Ptr<BundledAsset> m_asset;
};

/// All in one call.
class AssetSyncLoadTask : public AssetLoadTask {
 public:
  using AssetLoadTask::AssetLoadTask;
  /// An asset that cannot be had is entered too, without an object.
  Ptr<BundledAsset> Load();
};

/// The same for a scene, which the engine takes out of the bundles itself.
class SceneSyncLoadTask : public AssetLoadTask {
 public:
  using AssetLoadTask::AssetLoadTask;
  void Load();
};

}  // namespace brelm
