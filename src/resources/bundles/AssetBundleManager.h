#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Knows all bundles, and which of them are loaded.
class AssetBundleManager : public TSingleton<AssetBundleManager> {};

}  // namespace brelm
