#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
class Projector;
}  // namespace engine

namespace brelm {

/// The heart of a shadow rig: while it is enabled, the camera beside it draws into a small texture, which the projector
/// below it casts.
class ProjectedShadowTexture : public Component {
 public:
  /// Square, with one channel where the device can.
  static Ptr<RenderTexture> MakeRenderTexture(int size);
  void ReleaseUnusedRes();

  void onWake() override;
  void onEnable() override;
  void onFrame() override;
  void onDisable() override { ReleaseUnusedRes(); }

  int renderTexSize = 512;
  /// Of the rig, in degrees.
  float xRotation = 0, yRotation = 0;
  Ptr<Material> mat;
  Ptr<Projector> proj;
  Ptr<Camera> cam;

 protected:
  Ptr<RenderTexture> renderTexture;
};

/// That of the hero's rig. Each frame begins at a fixed place, from which `FollowPlayerOffset` takes it to the hero.
class ShadowRender : public ProjectedShadowTexture {
 public:
  void onFrame() override;
};

}  // namespace brelm
