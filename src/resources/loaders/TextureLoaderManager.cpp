#include "resources/loaders/TextureLoaderManager.h"

#include "engine/render/surfaces/Texture.h"

namespace brelm {

bool TextureLoaderManager::IsOwnKind(const Ptr<Object>& resource) const { return as<Texture>(resource) != nullptr; }

Ptr<Texture> TextureLoaderManager::LoadTexture(const std::string& resourcePath) {
  return as<Texture>(LoadResource(resourcePath));
}

void TextureLoaderManager::LoadTextureAsync(const std::string& resourcePath,
                                            const ResourceLoadedSuccessCallbackWithParam& success,
                                            const Ptr<Object>& customParam, JobPriority priority) {
  LoadResourceAsync(resourcePath, success, customParam, nullptr, priority);
}

void TextureLoaderManager::LoadTextureNow(const std::string& resourcePath,
                                          const ResourceLoadedSuccessCallbackWithParam& success,
                                          const Ptr<Object>& customParam, JobPriority priority) {
  // What this finds, the next call hands over from the cache.
  LoadTexture(resourcePath);
  LoadTextureAsync(resourcePath, success, customParam, priority);
}

}  // namespace brelm
