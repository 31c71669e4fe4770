#pragma once
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/DrawLog.h"
#include "engine/render/surfaces/RenderTexture.h"

namespace engine {

/// What is being drawn, and where to. Inner part of this folder.
struct DrawState {
  static DrawState& get();

  /// The innermost is last.
  List<Ptr<Camera>> cameras;
  Ptr<RenderTexture> target;
  bool invertsCulling = false;
  double busyMilliseconds = 0;
};

/// Carries out what cameras, command buffers and the game itself draw: notes it in the log. Inner part of this folder.
class Painter {
 public:
  /// One draw; the rest comes from the view.
  struct Work {
    Ptr<Renderer> renderer;
    Ptr<Mesh> mesh;
    int submesh = 0;
    Ptr<Material> material;
    /// -1 is all passes.
    int pass = -1;
    Matrix4 place;
    Ptr<PropertyBlock> block;
    std::vector<Matrix4> copies;
    Ptr<Shader> replacement;
  };

  /// Into the camera's part of the target, from where it looks.
  Painter(const Ptr<Camera>& camera, const Ptr<RenderTexture>& target);
  /// Into the active target, in the view of the camera that is drawing, if there is one.
  Painter();
  ~Painter();

  /// Runs the commands; the target is then the same as before.
  void run(const CommandBuffer& buffer);

  void setTargets(const List<Ptr<RenderTexture>>& targets, const Ptr<RenderTexture>& depth, int layer);
  void setTarget(const Ptr<RenderTexture>& target, int layer = 0) { setTargets({target}, nullptr, layer); }
  void setView(const Matrix4& worldToCamera, const Matrix4& projection);

  void clear(bool depth, bool color, const Color& background, const Ptr<Material>& sky = nullptr);
  void draw(const Work& work);
  void blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination, const Ptr<Material>& material, int pass,
            const Vector2& scale = {1, 1}, const Vector2& offset = {});

  // ---- Temporary textures of a command buffer, by name
  void takeTemporary(PropertyId name, int width, int height, int depthBits, PixelFormat format);
  void giveBackTemporary(PropertyId name);
  /// Throws KeyMissing.
  const Ptr<RenderTexture>& temporary(PropertyId name) const { return temporaries_.at(name.number()); }

  /// What the camera draws into.
  const Ptr<RenderTexture>& home() const { return home_->target; }
  const DrawView& view() const { return *view_; }

 private:
  void noteDraw(const Work& work, int pass);
  /// The view for a change; draws that have been noted keep theirs.
  DrawView& changedView();
  Rect scissor(const Renderer* renderer) const;

  Ptr<DrawView> home_, view_;
  OrderedMap<int, Ptr<RenderTexture>> temporaries_;
};

}  // namespace engine
