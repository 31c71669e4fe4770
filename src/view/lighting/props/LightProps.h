#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Light;
class Material;
class MeshRenderer;
}  // namespace engine

namespace brelm {

// Small things that artists do with lights.

/// Turns a water's light so that its highlight lies towards the camera.
class WaterReflectLight : public Component {
 public:
  void onStart() override;
  void onFrame() override;

  float m_Pitch = 40;
  Ptr<MeshRenderer> m_MeshRenderer;

 private:
  Ptr<Material> m_Material;
};

/// Lets the light beside it come up each time it is enabled.
class WeatherSpotLight : public Component {
 public:
  void onEnable() override;
  void onFrame() override;
  void onDisable() override { onEnable(); }

  float m_startIntensity = 0, m_endIntensity = 1, m_duration = 1;

 private:
  Ptr<Light> m_light;
};

/// Gives the materials of one object a second sun, as it is at the enabling.
class SceneSecLightController : public Component {
 public:
  void UpdateSecLight() const;
  void onEnable() override;
  void onDisable() override;

  Ptr<Light> m_secLight;

 private:
  List<Ptr<Material>> m_mats;
};

/// Lights the figure of the login scene with three lights.
class LoginLighting : public Component {
 public:
  void onStart() override;
  void onFrame() override;

  Ptr<Light> mainlight, light1, light2;
  Ptr<Material> mat;
};

/// A light that trails a target, one step each time that a timeline says so.
class FollowTargetLight : public Component {
 public:
  void DoTracing();

  Ptr<Transform> m_followTarget;
  float m_followSpeed = 20;
  /// From the light to the target.
  Vector3 m_followOffset;
};

}  // namespace brelm
