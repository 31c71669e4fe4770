#pragma once
#include "resources/loaders/CachingLoader.h"

namespace brelm {

/// Loads assets of any kind: behaviour trees, fonts, mixers.
class AssetLoaderManager : public TypedLoader<AssetLoaderManager> {
 public:
  /// None when it cannot be loaded.
  Ptr<Object> LoadAsset(const std::string& resourcePath) { return LoadResource(resourcePath); }
  void LoadAssetAsync(const std::string& resourcePath, const ResourceLoadedSuccessCallbackWithParam& success,
                      const Ptr<Object>& customParam = nullptr,
                      const ResourceLoadedFailCallbackWithParam& fail = nullptr,
                      JobPriority priority = JobPriority::Normal) {
    LoadResourceAsync(resourcePath, success, customParam, fail, priority);
  }

 private:
  bool IsOwnKind(const Ptr<Object>& resource) const override { return resource != nullptr; }
};

}  // namespace brelm
