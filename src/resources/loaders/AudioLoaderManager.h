#pragma once
#include "resources/loaders/CachingLoader.h"

namespace engine {
class AudioClip;
}

namespace brelm {

/// Loads sounds by their paths.
class AudioLoaderManager : public TypedLoader<AudioLoaderManager> {
 public:
  /// None when there is no such sound.
  Ptr<AudioClip> LoadAudioClip(const std::string& resourcePath);
  void LoadAudioClipAsync(const std::string& resourcePath, const ResourceLoadedSuccessCallbackWithParam& success,
                          const Ptr<Object>& customParam = nullptr,
                          const ResourceLoadedFailCallbackWithParam& fail = nullptr,
                          JobPriority priority = JobPriority::Normal) {
    LoadResourceAsync(resourcePath, success, customParam, fail, priority);
  }

 private:
  bool IsOwnKind(const Ptr<Object>& resource) const override;
};

}  // namespace brelm
