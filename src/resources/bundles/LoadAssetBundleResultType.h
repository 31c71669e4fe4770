#pragma once
#include "Ground.h"

namespace brelm {

class BundledAsset;

enum class LoadAssetBundleResultType : int32_t {
  Success = 0,
  /// The database names no bundle for it.
  Failed_Bundle = 1,
  /// Its bundle cannot be opened, or does not give it.
  Failed_Asset = 2,
  /// The database does not know it.
  AssetKey_invalid = 3,
};

/// The asset is none unless the load has succeeded.
using AssetBundleAsyncLoadCallBack = Delegate<void(const Ptr<BundledAsset>& asset, LoadAssetBundleResultType result)>;

}  // namespace brelm
