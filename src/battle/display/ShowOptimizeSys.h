#pragma once
#include <optional>

#include "core/systems/TCoreSystem.h"

namespace brelm {

class SceneActor;
enum class QualityLevel;

/// The lower the number, the sooner the actor is shown.
struct ShowPriorityRecord {
  SceneActor* actor;
  int priority;
};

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
  /// The hero first, then by distance. None for one who is not on the screen anyway.
  static std::optional<ShowPriorityRecord> CalcShowPriority(SceneActor* actor);

  bool Enable = true;
  float PlayerShowOptimizeInterval = 1;
  /// Scales the square of the radius of view.
  float SightRadiusScale = 1;

 private:
  float m_lastPlayerShowOptimizeTime = 0;
};

}  // namespace brelm
