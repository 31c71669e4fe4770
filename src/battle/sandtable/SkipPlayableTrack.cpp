#include "battle/sandtable/SkipPlayableTrack.h"

#include "SKIPHEADER"

namespace brelm {

Ptr<TimelineBehaviour> SkipPlayableAsset::createBehaviour(const Ptr<SceneObject>&) {
  return make<SkipPlayableBehaviour>();
}

}  // namespace brelm
