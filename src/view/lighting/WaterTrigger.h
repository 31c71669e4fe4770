#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

class WaterRenderer;

/// Lets a water surface afford reflections and depth only while the hero is in this trigger.
class WaterTrigger : public Component {
 public:
  void Init(const Ptr<WaterRenderer>& renderer) { water_renderer = renderer; }

  void onTriggerEnter(const Ptr<Collider>& other) override;
  void onTriggerStay(const Ptr<Collider>& other) override;
  void onTriggerExit(const Ptr<Collider>& other) override;

  Ptr<WaterRenderer> water_renderer;

 private:
  /// Remembers the hero's object.
  bool IsTarget(const Ptr<SceneObject>& visitor);
  void SetWater(bool isOn) const;

  LifePtr<SceneObject> targetObject;
  bool isTriggerStay = false;
};

}  // namespace brelm
