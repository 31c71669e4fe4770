#pragma once
#include "map/props/SceneProp.h"

namespace engine {
class Camera;
}  // namespace engine

namespace brelm {

/// A zone of a map in which an effect hangs before the camera: rain on the lens, say.
class SceneCameraEffectProp : public SceneProp {
 public:
  using SceneProp::SceneProp;

  std::string resPath() const override;
  bool isUpdate() const override { return false; }
  void HandleTriggerEnter(const Ptr<Collider>& other, const Ptr<SceneObject>& trigger) override;
  void HandleTriggerExit(const Ptr<Collider>& other, const Ptr<SceneObject>& trigger) override;

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnUnLoadRes() override;
  static bool IsHero(const Ptr<Collider>& collider);
  void AddCameraEffect(const std::string& name);
  /// It is only switched off, for the next time.
  void RemoveCameraEffect(const std::string& name);

  Ptr<Camera> camera;
};

}  // namespace brelm
