#pragma once
#include "engine/assets/Template.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace room {
using namespace engine;

/// Lights a lantern now and then, which rises and goes out.
class LanternMaker : public Component {
 public:
  Ptr<Template> lantern;
  /// Seconds between two of them, and those that each one has.
  float pause = 1, life = 3;

  void onStart() override { startRoutine(work()); }

 private:
  Routine work();
  Routine rise(Ptr<Transform> one);
};

}  // namespace room
