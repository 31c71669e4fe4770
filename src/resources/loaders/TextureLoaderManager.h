#pragma once
#include "resources/loaders/CachingLoader.h"

namespace engine {
class Texture;
}

namespace brelm {

/// Loads textures by their paths. Of one that cannot be loaded nobody hears.
class TextureLoaderManager : public TypedLoader<TextureLoaderManager> {
 public:
  /// None when there is no such texture.
  Ptr<Texture> LoadTexture(const std::string& resourcePath);
  void LoadTextureAsync(const std::string& resourcePath, const ResourceLoadedSuccessCallbackWithParam& success,
                        const Ptr<Object>& customParam = nullptr, JobPriority priority = JobPriority::Normal);
  /// Tries at once, and then in the background.
  void LoadTextureNow(const std::string& resourcePath, const ResourceLoadedSuccessCallbackWithParam& success,
                      const Ptr<Object>& customParam = nullptr, JobPriority priority = JobPriority::Normal);

 private:
  bool IsOwnKind(const Ptr<Object>& resource) const override;
};

}  // namespace brelm
