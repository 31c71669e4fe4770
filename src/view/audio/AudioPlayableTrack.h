#pragma once
#include "core/events/DllBridge.h"
#include "engine/animation/Timeline.h"

namespace brelm {

/// Hands its id to the scripts, who play the sound, whenever the playhead enters its clip.
class AudioPlayableBehaviour : public TimelineBehaviour {
 public:
  explicit AudioPlayableBehaviour(std::string audioId) : AudioId(std::move(audioId)) {}
  void onPlay() override {
    if (const auto& hook = DllBridge::AudioPlayableCallback()) hook(AudioId);
  }

  std::string AudioId;
};

class AudioPlayableAsset : public TimelineClip {
 public:
  Ptr<TimelineBehaviour> createBehaviour(const Ptr<SceneObject>&) override {
    return make<AudioPlayableBehaviour>(audioId);
  }

  std::string audioId;
};

/// The sounds of a scripted scene.
class AudioPlayableTrack : public TimelineTrack {};

}  // namespace brelm
