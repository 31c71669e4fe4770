#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// Lets a part of a model swing: hair, a skirt, ribbons. The bones stay where the animation puts them; the manager
/// knows whether and how stiffly they would swing.
class SpringManager : public Component {
 public:
  /// Which part of the model it is, a single bit by which the game switches parts on and off together.
  int type = 0;
  /// 0 to 1.
  float stiffness = 0.1f;
  /// Nothing swings that nobody sees.
  bool inSight = true;
  /// Holds everything still without switching the component off.
  bool forceStop = false;

  bool isRunning() const noexcept { return isActive() && inSight && !forceStop; }

  /// A soft start: the springs are stiff now and relax over the next frames.
  void smooth();
  /// The stiffness of this moment, 1 just after `smooth`.
  float presentStiffness() const;

 private:
  static constexpr float kRelaxTime = 0.5f;
  double smoothUntil_ = 0;
};

}  // namespace engine
