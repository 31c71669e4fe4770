#pragma once
#include "Ground.h"
#include "engine/animation/Timeline.h"

namespace brelm {

/// The track of a cut scene on which it says from when on it may be skipped.
class SkipPlayableTrack : public TimelineTrack {};

/// Tells the scripts so when its clip begins to play.
class SkipPlayableBehaviour : public TimelineBehaviour {
 public:
  void onPlay() override;
};

class SkipPlayableAsset : public TimelineClip {
 public:
  Ptr<TimelineBehaviour> createBehaviour(const Ptr<SceneObject>& director) override;
};

}  // namespace brelm
