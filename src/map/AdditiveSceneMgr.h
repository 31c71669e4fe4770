#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Scenes that are open beside the main one.
class AdditiveSceneMgr : public TCoreSystem<AdditiveSceneMgr> {
 public:
  /// Closes them all.
  void ReleaseAdditiveScene();
  /// Remembers the active scene as the main one.
  void ResetCurScene();

  void Init() override;
};

}  // namespace brelm
