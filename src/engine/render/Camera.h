#pragma once
#include <optional>
#include <vector>

#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

namespace engine {

class CommandBuffer;
class Ray;
class RenderTexture;
class Shader;

/// What can simply be set on a camera.
class CameraSettings {
 public:
  enum class ClearMode { Sky = 1, Color, Depth, Nothing };
  /// Textures of the scene's depth that it makes for shaders; may be added up.
  enum DepthTextures { NoDepth = 0, Depth = 1, DepthNormals = 2 };

  // ---- Lens. The field of view is the vertical angle in degrees, the orthographic size half the height of what is
  // seen.
  float fieldOfView = 60;
  float near = 0.3f, far = 1000;
  bool orthographic = false;
  float orthographicSize = 5;

  // ---- Picture
  /// Cameras draw by ascending depth, then in the order in which they were switched on.
  float depth = 0;
  /// One bit for each layer that it draws.
  uint32_t cullingMask = 0xffffffff;
  ClearMode clearMode = ClearMode::Sky;
  Color background{0.192f, 0.302f, 0.475f, 0};
  /// The part of the target that it fills, 0 to 1.
  Rect viewport{0, 0, 1, 1};
  /// None is the screen.
  Ptr<RenderTexture> target;
  /// Whose depth it uses in place of the target's own.
  Ptr<RenderTexture> depthTarget;
  bool hdr = true;
  bool antiAliasing = true;
  bool occlusionCulling = true;
  /// Sum of DepthTextures.
  int depthTextures = NoDepth;

 protected:
  std::optional<float> aspect_;
  std::optional<Matrix4> worldToCamera_, projection_;
};

/// Looks at the scene from where its object stands, along its forward, and draws it: into its target in every frame
/// while it is enabled, and whenever `render` is called.
///
/// Screen points are in pixels from the bottom left, viewport points from 0 to 1; z is the distance from the camera.
class Camera : public Component, public CameraSettings {
 public:
  /// Where command buffers can be added.
  enum class Event { BeforeOpaque, AfterOpaque, BeforeTransparent, AfterTransparent, AfterImagePass };

  /// Width by height: that of the picture unless set.
  float aspect() const;
  void setAspect(float aspect) { aspect_ = aspect; }
  /// The part of the target in pixels, and its size in whole ones.
  Rect pixelRect() const;
  int pixelWidth() const;
  int pixelHeight() const;

  // ---- Matrices: computed from all of the above unless set
  Matrix4 worldToCamera() const;
  void setWorldToCamera(const Matrix4& matrix) { worldToCamera_ = matrix; }
  void resetWorldToCamera() { worldToCamera_.reset(); }
  Matrix4 cameraToWorld() const;
  Matrix4 projection() const;
  void setProjection(const Matrix4& matrix) { projection_ = matrix; }
  /// The projection with a near plane that is this one, given in the camera's own space (normal and distance).
  Matrix4 obliqueProjection(const Vector4& plane) const;

  // ---- Conversions
  Vector3 worldToViewport(const Vector3& point) const;
  Vector3 viewportToWorld(const Vector3& point) const;
  Vector3 worldToScreen(const Vector3& point) const;
  Vector3 screenToWorld(const Vector3& point) const;
  Vector3 screenToViewport(const Vector3& point) const;
  Vector3 viewportToScreen(const Vector3& point) const;
  Ray viewportRay(const Vector2& point) const;
  Ray screenRay(const Vector2& point) const;
  /// The corners of a part of the viewport at that distance, in the space of the camera's object: bottom left, top
  /// left, top right, bottom right.
  List<Vector3> frustumCorners(const Rect& viewport, float distance) const;

  // ---- Drawing

  /// Draws now, also while it is switched off. May be called while another camera draws, which then goes on; a camera
  /// that is drawing already does nothing but log it.
  void render();
  /// The same with the replacement: see `setReplacement`.
  void renderWith(const Ptr<Shader>& shader, const std::string& tag);
  /// From now on everything is drawn with this shader in place of its own. With a tag, only what has a value for the
  /// tag that the shader has too.
  void setReplacement(const Ptr<Shader>& shader, const std::string& tag);

  /// Takes over all settings of the other and its place in the world.
  void copySettings(const Camera& other);

  void addBuffer(Event event, const Ptr<CommandBuffer>& buffer);
  /// As often as it was added there.
  void removeBuffer(Event event, const Ptr<CommandBuffer>& buffer);
  const List<Ptr<CommandBuffer>>& buffers(Event event) const { return buffers_[static_cast<int>(event)]; }

  // ---- All cameras

  /// The first enabled one whose object has the tag "MainCamera", or none.
  static Ptr<Camera> main();
  /// The one that is drawing, or none.
  static Ptr<Camera> current();
  /// Enabled ones in the order in which they draw.
  static List<Ptr<Camera>> all();

  using Notice = Delegate<void(const Ptr<Camera>&)>;
  /// Called for every camera: before it chooses what to draw, right before it draws, and after it has drawn.
  static Notice& beforeCullOfAny();
  static Notice& beforeRenderOfAny();
  static Notice& afterRenderOfAny();

  // A class that overrides one of these calls it as well.
  void onEnable() override;
  void onDisable() override;

 private:
  friend class RenderStep;
  Ptr<Shader> replacement_;
  std::string replacementTag_;
  List<Ptr<CommandBuffer>> buffers_[5];
};

}  // namespace engine
