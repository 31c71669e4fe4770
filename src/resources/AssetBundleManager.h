#pragma once
#include "core/TSingleton.h"

namespace brelm {

/// Knows all bundles, and which of them are loaded.
class AssetBundleManager : public TSingleton<AssetBundleManager> {};

}  // namespace brelm
