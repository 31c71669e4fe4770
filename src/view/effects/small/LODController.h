#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Light;
class LodGroup;
}  // namespace engine

namespace brelm {

/// Shows a building or prop fine, coarse or not at all, by its distance to the follow camera. The manager goes on
/// asking it while it has switched its own object off.
class LODController : public Component {
 public:
  void OnUpdate(const Vector3& cameraPos) { ComputeLODLevel(cameraPos); }
  void SetActive(bool state);
  int GetLodIndex() const { return curLodIndex; }

  void onStart() override;
  void onEnable() override;
  void onDestroy() override;

  Ptr<LodGroup> lodGroup;
  /// From where on it is coarse, and from where on hidden; the manager scales both.
  float lod_distance = 0, distance = 0;
  /// As measured last.
  float CameraDistance = 0;
  /// Its shadow is cast by the renderers of the level that is shown: by all, or by those at these indices.
  bool UseGaoMoCastShadow = false;
  List<int> GaoMoIndices;

 private:
  void ComputeLODLevel(const Vector3& cameraPos);

  int curLodIndex = 0;
};

/// Evaluates all controllers ten times a second, and only when the camera has moved.
class LODControllerMgr : public Component {
 public:
  /// Made at its first use, on an object that outlives scenes.
  static const Ptr<LODControllerMgr>& Instance();
  static const Ptr<LODControllerMgr>& InstanceIfExists();

  void Register(const Ptr<LODController>& controller);
  void UnRegister(const Ptr<LODController>& controller) { m_item.remove(controller); }

  void onFrame() override;
  void onDestroy() override { m_item.clear(); }

  /// Set by the quality of the scene.
  float LodDistanceScale = 1, CullingDistanceScale = 1;

 private:
  static constexpr double m_interval = 0.1;

  double m_timer = 0;
  Ptr<Transform> cameraTrans;
  Vector3 lastCameraPos;
  List<Ptr<LODController>> m_item;
};

/// The light beside it lights nothing while the main camera is far away.
class BrelmLightLodGroup : public Component {
 public:
  void onStart() override;
  void onFrame() override;

  int m_lodDistance = 20;

 private:
  uint32_t m_originalMask = 0;
  Ptr<Light> m_light;
  Ptr<Transform> m_cameraTrans;
};

}  // namespace brelm
