#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

enum class QualityLevel;

/// How many actors the quality level lets the screen show. In the main city it hides all but the nearest players.
class ShowOptimizeSys : public TCoreSystem<ShowOptimizeSys>, public IUpdateable {
 public:
  struct Limits {
    int MaxShowPlayerNum = 20, MaxShowActorNum = 120;
  };
  static Limits& Shared() { return processState<Limits>(); }

  void Init() override {}
  void Release() override;
  void Update() override;
  /// The rules take the new limits with the next map.
  void UpdateQualitySet(QualityLevel level);
  void DoShowOptimize();

  bool Enable = true;
  float PlayerShowOptimizeInterval = 1;
  /// Scales the square of the radius of view.
  float SightRadiusScale = 1;

 private:
  float m_lastPlayerShowOptimizeTime = 0;
};

}  // namespace brelm
