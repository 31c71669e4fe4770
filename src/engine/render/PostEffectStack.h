#pragma once
#include <string>

#include "engine/base/Containers.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

namespace engine {

/// Materials by the name of their shader, each made at its first use.
class MaterialFactory {
 public:
  /// None when there is no such shader; the log says so.
  Ptr<Material> get(const std::string& shaderName);
  /// Destroys them all.
  void dispose();

 private:
  OrderedMap<std::string, Ptr<Material>> materials_;
};

/// Temporary textures that are all given back together.
class TextureFactory {
 public:
  ~TextureFactory() { releaseAll(); }
  Ptr<RenderTexture> get(int width, int height, int depthBits = 0, PixelFormat format = PixelFormat::Rgba32,
                         const std::string& name = "");
  Ptr<RenderTexture> getLike(const RenderTexture& other);
  /// Gives one back before the others. Nothing happens for one that isn't from here.
  void release(const Ptr<RenderTexture>& texture);
  void releaseAll();

 private:
  List<Ptr<RenderTexture>> out_;
};

/// What the effects of one camera share.
class PostEffectContext : public Object {
 public:
  Ptr<Camera> camera;
  MaterialFactory materials;
  TextureFactory textures;
  /// Somebody wants the effects to pause: none is active meanwhile.
  bool isInterrupted = false;
};

/// The settings of one effect and whether it is wanted. A model of its own adds `settings`.
class PostEffectModel : public Object {
 public:
  virtual bool isEnabled() const { return enabled_; }
  void setEnabled(bool enabled);
  /// Back to the default settings.
  virtual void reset() {}

 protected:
  /// After settings were changed from outside: bring them into their ranges.
  virtual void validate() {}

 private:
  bool enabled_ = false;
};

/// One step over a finished picture. Effects that only need the picture itself prepare one combined material, with
/// which it is then drawn once for all of them.
class PostEffect : public Object {
 public:
  void init(const Ptr<PostEffectContext>& context, const Ptr<PostEffectModel>& model);
  const Ptr<PostEffectContext>& context() const noexcept { return context_; }

  /// Its model is enabled and nobody has interrupted the effects.
  virtual bool isActive() const;
  /// Sum of Camera::DepthTextures that it reads.
  virtual int depthTextures() const { return Camera::NoDepth; }
  virtual void enable() {}
  /// Releases what it holds.
  virtual void disable() {}
  /// Sets keywords and values of the combined material for this picture.
  virtual void prepare(const Ptr<RenderTexture>& source, const Ptr<Material>& combined);

 protected:
  Ptr<PostEffectModel> model_;

 private:
  Ptr<PostEffectContext> context_;
};

/// Effects in the order in which they prepare the combined material.
class PostEffectStack : public Object {
 public:
  explicit PostEffectStack(const Ptr<Camera>& camera, std::string combinedShader = "Hidden/Post FX/Uber Shader");

  const Ptr<PostEffectContext>& context() const noexcept { return context_; }
  void add(const Ptr<PostEffect>& effect, const Ptr<PostEffectModel>& model);
  const List<Ptr<PostEffect>>& effects() const noexcept { return effects_; }

  /// Before the camera draws: asks it for the depth textures that active effects read, and switches effects on or off.
  void beforeRender();
  /// Draws the source into the destination through the active effects, or as it is when there is none, and gives all
  /// temporary textures back.
  void render(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination);
  /// Disables all effects and destroys the materials.
  void dispose();

 private:
  Ptr<PostEffectContext> context_;
  std::string combinedShader_;
  List<Ptr<PostEffect>> effects_, running_;
};

}  // namespace engine
