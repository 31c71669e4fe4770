#pragma once
#include "engine/math/Vector3.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// Pulls its object to a place while it is enabled, fast at first and ever slower, and disables itself there.
class UiSpring : public Component {
 public:
  Vector3 target;
  /// 10 takes about half a second.
  float strength = 10;
  bool ignoresTimeScale = false;
  Delegate<void()> onFinished;

  /// Starts the object's spring of that kind, without a callback, and adds one if there is none.
  template <class T>
  static Ptr<T> begin(const Ptr<SceneObject>& object, const Vector3& target, float strength) {
    Ptr<T> spring = object->component<T>();
    if (!spring) spring = object->addComponent<T>();
    spring->target = target;
    spring->strength = strength;
    spring->onFinished = nullptr;
    spring->setEnabled(true);
    return spring;
  }

  void onFrame() override;
  void onDestroy() override { onFinished = nullptr; }

 protected:
  /// The target as the parent sees it.
  virtual Vector3 localTarget() const { return target; }
  virtual void moveTo(const Vector3& place);
};

}  // namespace engine
