#pragma once
#include <string>

#include "Ground.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
class Shader;
}

namespace brelm {

/// A hidden camera that draws what another one sees, with a shader for depth, into its owner's texture when he asks.
class DepthCameraBase : public Object {
 public:
  ~DepthCameraBase() override;

  void SetRenderTexture(const Ptr<RenderTexture>& texture);
  void SetCullingMask(uint32_t mask);
  /// Nothing before an `Init` that succeeded.
  virtual void RenderBeforeUse();
  /// The owner calls this when he is switched off. Another `Init` may follow.
  virtual void Clear();

 protected:
  struct Setup {
    Ptr<Camera> source;
    Ptr<RenderTexture> texture;
    std::string shaderName, replaceTag;
    uint32_t cullingMask;
    bool occlusionCulling;
    float depth;
    Color background;
  };
  bool Init(const Setup& setup, Ptr<Shader> (*findShader)(const std::string&));

  Ptr<Camera> m_depthCamera, m_orgCamera;
  Ptr<Shader> m_depthShader;
  std::string m_replaceTag = "RenderType";
};

/// Depth alone. It also follows the other's clip distances, and never culls what is hidden.
class CustomDepthCamera : public DepthCameraBase {
 public:
  /// False, and an error in the log, without camera, texture or shader.
  bool Init(const Ptr<Camera>& source, const Ptr<RenderTexture>& texture, const std::string& shaderName,
            const std::string& replaceTag, uint32_t cullingMask, bool occlusionCulling, float cameraDepth);
  void RenderBeforeUse() override;
  void Clear() override;
};

/// Depth and normals.
class CustomDepthNormalCamera : public DepthCameraBase {
 public:
  bool Init(const Ptr<Camera>& source, const Ptr<RenderTexture>& texture, const std::string& shaderName,
            const std::string& replaceTag, uint32_t cullingMask, bool occlusionCulling, float cameraDepth);
};

/// Has the camera beside it make the engine's own depth texture, and no other.
class EnableDepthInForwardCamera : public Component {
 public:
  void onEnable() override;
  void onFrame() override;
};

}  // namespace brelm
