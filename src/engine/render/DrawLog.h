#pragma once
#include <string>
#include <vector>

#include "engine/base/Containers.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Rect.h"
#include "engine/render/lights/Daylight.h"
#include "engine/render/surfaces/ShaderValues.h"

namespace engine {

class Camera;
class Material;
class Mesh;
class Renderer;
class RenderTexture;
class Shader;

/// Where and from where a run of draws looks; shared by all of them.
class DrawView : public Object {
 public:
  /// None outside of cameras.
  Ptr<Camera> camera;
  /// None is the screen.
  Ptr<RenderTexture> target;
  /// Of a target with several pictures; -1 is all of them, between which the shader chooses.
  int layer = 0;
  /// Whose depth is used in place of the target's own, and what else is drawn into at the same time.
  Ptr<RenderTexture> depth;
  List<Ptr<RenderTexture>> furtherTargets;
  /// Of the target.
  int width = 0, height = 0;
  /// Pixels from the bottom left.
  Rect viewport;
  Matrix4 worldToCamera, projection;
  bool invertsCulling = false;
  Daylight light;
};

/// One thing that was done to a target. The values are those of that moment, whatever has become of the materials
/// since. Objects may have been destroyed meanwhile: `raw()` still leads to them.
struct DrawEntry {
  enum class Kind { Clear, Draw, Blit };

  Kind kind = Kind::Draw;
  Ptr<DrawView> view;

  // ---- Clear: what, and with what. With the colour comes the sky, if the camera shows one: its material.
  bool clearsColor = false, clearsDepth = false;
  Color color;

  // ---- Draw and blit
  Ptr<Renderer> renderer;
  /// On which the renderer's object is.
  int layer = 0;
  Ptr<Mesh> mesh;
  int submesh = 0;
  Ptr<Material> material;
  /// That of the material, or what stands in for it.
  Ptr<Shader> shader;
  int pass = 0;
  int queue = 0;
  Matrix4 place;
  /// Copies drawn at once, and where; empty for a single one.
  std::vector<Matrix4> copies;
  /// For each bone the way from the mesh at rest to the world, if the log keeps poses.
  std::vector<Matrix4> pose;
  /// Pixels of the target outside of which nothing is drawn.
  Rect scissor;

  // ---- Blit: the whole source, laid on by scale and offset. Without a material it is copied as it is. None is the
  // screen.
  Ptr<Texture> source;
  Vector2 scale{1, 1}, offset;

  /// The value that the shader sees: that of the renderer's block, else of the material, else the global one; nullptr
  /// if there is none.
  const ShaderValues::Content* value(PropertyId id) const;
  ShaderValues block, own, globals;
};

/// Everything that was drawn since the beginning of the last frame, in order. It is emptied when unused assets are
/// unloaded, so that it keeps none of them.
class DrawLog {
 public:
  static const std::vector<DrawEntry>& entries();
  /// One line for each entry, for tests and for curious people: the camera, the target, and what was done.
  ///   Main > screen: clear
  ///   Main > screen: draw Hero/0 with Skin/0
  ///   Main > Copy: blit Portrait with Blur/1
  static std::string text();
  static void clear();

  /// Whether skinned renderers note where their bones are; off unless a picture is wanted, since it takes time.
  static void setKeepsPoses(bool keeps);
  static bool keepsPoses();

 private:
  friend class Painter;
  friend class RenderStep;
  static DrawEntry& add(DrawEntry::Kind kind, const Ptr<DrawView>& view);
};

}  // namespace engine
