#include "battle/sandtable/SkipPlayableTrack.h"

#include "core/events/DllBridge.h"

namespace brelm {

void SkipPlayableBehaviour::onPlay() {
  if (const auto callback = DllBridge::SkipPlayableCallback()) callback(true);
}

Ptr<TimelineBehaviour> SkipPlayableAsset::createBehaviour(const Ptr<SceneObject>&) {
  return make<SkipPlayableBehaviour>();
}

}  // namespace brelm
