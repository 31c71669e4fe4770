#pragma once
#include <string>

#include "engine/base/Containers.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"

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
  TextureFactory() = default;
  ~TextureFactory() { releaseAll(); }
  TextureFactory(const TextureFactory&) = delete;
  TextureFactory& operator=(const TextureFactory&) = delete;

  Ptr<RenderTexture> get(int width, int height, int depthBits = 0, PixelFormat format = PixelFormat::Rgba32);
  /// Gives one back before the others. Nothing happens for one that isn't from here.
  void release(const Ptr<RenderTexture>& texture);
  void releaseAll();

 private:
  OrderedSet<Ptr<RenderTexture>> out_;
};

/// What the effects of one camera share.
class PostEffectContext : public Object {
 public:
  explicit PostEffectContext(const Ptr<Camera>& camera) : camera(camera) {}

  Ptr<Camera> camera;
  MaterialFactory materials;
  TextureFactory textures;
  /// Somebody wants the effects to pause: none is active meanwhile.
  bool isInterrupted = false;
};

/// Whether an effect is wanted. The model of each effect adds its settings.
class PostEffectModel : public Object {
 public:
  bool isEnabled = false;
};

/// One step over a finished picture. It only prepares a material that all effects share; the picture is then drawn once
/// for all of them.
class PostEffect : public Object {
 public:
  void init(const Ptr<PostEffectContext>& context, const Ptr<PostEffectModel>& model);

  /// Its model is enabled, and nobody has interrupted the effects.
  virtual bool isActive() const;
  /// Sets keywords and values of the combined material for this picture.
  virtual void prepare(const Ptr<Texture>& source, const Ptr<Material>& combined) = 0;
  /// Releases what it holds.
  virtual void disable() {}

 protected:
  const Ptr<PostEffectContext>& context() const noexcept { return context_; }
  const Ptr<PostEffectModel>& model() const noexcept { return model_; }

 private:
  Ptr<PostEffectContext> context_;
  Ptr<PostEffectModel> model_;
};

/// The effects of one camera, in the order in which they prepare the combined material. Who drives them calls `render`
/// in the camera's image pass.
class PostEffectStack : public Object {
 public:
  explicit PostEffectStack(const Ptr<Camera>& camera, std::string combinedShader = "Hidden/Post FX/Uber Shader");

  const Ptr<PostEffectContext>& context() const noexcept { return context_; }
  void add(const Ptr<PostEffect>& effect, const Ptr<PostEffectModel>& model);

  const List<Ptr<PostEffect>>& effects() const noexcept { return effects_; }

  /// Draws the source into the destination through the active effects, as it is when there is none, and gives back all
  /// textures of the context.
  void render(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination);
  /// Disables all effects and lets go of all that the context holds.
  void dispose();

 private:
  Ptr<PostEffectContext> context_;
  std::string combinedShader_;
  List<Ptr<PostEffect>> effects_;
};

}  // namespace engine
