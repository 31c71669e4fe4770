#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

class SceneActor;

/// Shows the numbers and words that rise over actors.
class DamagePopupMgr : public TCoreSystem<DamagePopupMgr> {
 public:
  void InitData(const Ptr<Transform>& root, const List<int>& npcPreloadCounts, const List<int>& playerPreloadCounts);
  void Cleanup();
  /// Whether the player wants to see them over an actor of this size.
  bool CheckDamagePopupEnable(SceneActor* actor) const;

  void Init() override;
};

}  // namespace brelm
