#pragma once
#include "Ground.h"
#include "view/passes/DepthCameras.h"
#include "view/post/PostEffectsProfile.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {

/// The pictures of the standing scene's depth that some screen effects read as global textures: depth with normals,
/// and plain depth for god rays, for directional occlusion and for whoever wants his own. Each has a hidden camera for
/// as long as its model is enabled.
class DepthPictures : public Object {
 public:
  DepthPictures(const Ptr<Camera>& camera, const Ptr<PostEffectsProfile>& profile)
      : m_camera(camera), m_profile(profile) {}

  /// Before the camera draws.
  void Render();
  void Clear();

 private:
  template <class DepthCamera>
  struct Picture {
    /// Has it drawn anew, or lets go of everything. One whose shader is missing is tried again once it was off.
    void Update(const Ptr<Camera>& source, bool isWanted);

    const char* shader;
    PropertyId globalName;
    Ptr<DepthCamera> camera;
    Ptr<RenderTexture> texture;
  };

  void DrawNearActors() const;

  Ptr<Camera> m_camera;
  Ptr<PostEffectsProfile> m_profile;
  Picture<CustomDepthNormalCamera> m_depthNormals{"Unlit/CustomDepthNormalOnly",
                                                  ShaderPropertyIDs::CustomDepthNormalTex};
  Picture<CustomDepthCamera> m_godRays{"Unlit/CustomDepthOnly", "_GodRayDepthTexture"},
      m_occlusion{"Unlit/CustomDepthOnlyGrass", "_DirectionalOcclusionDepthTexture"},
      m_custom{"Unlit/CustomDepthOnly", ShaderPropertyIDs::CustomCameraDepthTex};
};

}  // namespace brelm
