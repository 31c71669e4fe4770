#include "resources/loaders/AudioLoaderManager.h"

#include "engine/media/AudioClip.h"

namespace brelm {

bool AudioLoaderManager::IsOwnKind(const Ptr<Object>& resource) const { return as<AudioClip>(resource) != nullptr; }

Ptr<AudioClip> AudioLoaderManager::LoadAudioClip(const std::string& resourcePath) {
  return as<AudioClip>(LoadResource(resourcePath));
}

}  // namespace brelm
