#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// The flare of a scene's sun.
class LensFlareSetUpController : public Component {
 public:
  /// That of the present scene, or none.
  static Ptr<LensFlareSetUpController>& Instance() { return processState<Ptr<LensFlareSetUpController>>(); }
  void OpenEffect(bool open, bool forceRefresh);
};

}  // namespace brelm
