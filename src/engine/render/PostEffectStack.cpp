/*
 * Runs a camera's effects as one draw: each active effect sets up the same combined material, and
 * the source is then blitted once through it. Materials and temporary textures come from the
 * factories in the shared context, which the stack hands to an effect when it is added.
 */
#include "engine/render/PostEffectStack.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/Graphics.h"
#include "engine/scene/SceneObject.h"

namespace engine {

Ptr<Material> MaterialFactory::get(const std::string& shaderName) {
  // The lookup makes an empty entry for a new name. If the shader is missing it stays empty, so
  // the next call searches and logs again.
  Ptr<Material>& material = materials_[shaderName];
  if (!material) {
    const Ptr<Shader> shader = Shader::find(shaderName);
    if (!shader) {
      Log::error(concat("there is no shader \"", shaderName, "\""));
      return nullptr;
    }
    material = make<Material>(shader);
    material->setName(shaderName);
  }
  return material;
}

void MaterialFactory::dispose() {
  for (const auto& [name, material] : materials_) destroy(material);
  materials_.clear();
}

Ptr<RenderTexture> TextureFactory::get(int width, int height, int depthBits, PixelFormat format) {
  const Ptr<RenderTexture> texture = RenderTexture::temporary(width, height, depthBits, format);
  out_.add(texture);
  return texture;
}

void TextureFactory::release(const Ptr<RenderTexture>& texture) {
  // Removal from the set decides, so a texture released early isn't given back a second time by
  // releaseAll.
  if (out_.remove(texture)) RenderTexture::giveBack(texture);
}

void TextureFactory::releaseAll() {
  for (const Ptr<RenderTexture>& texture : out_) RenderTexture::giveBack(texture);
  out_.clear();
}

void PostEffect::init(const Ptr<PostEffectContext>& context, const Ptr<PostEffectModel>& model) {
  context_ = context;
  model_ = model;
}

// Also false before init, when there is neither context nor model.
bool PostEffect::isActive() const { return context_ && !context_->isInterrupted && model_ && model_->isEnabled; }

PostEffectStack::PostEffectStack(const Ptr<Camera>& camera, std::string combinedShader)
    : context_(make<PostEffectContext>(camera)), combinedShader_(std::move(combinedShader)) {}

void PostEffectStack::add(const Ptr<PostEffect>& effect, const Ptr<PostEffectModel>& model) {
  effect->init(context_, model);
  effects_.add(effect);
}

void PostEffectStack::render(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination) {
  Ptr<Material> combined;
  for (const Ptr<PostEffect>& effect : effects_) {
    if (!effect->isActive()) continue;
    if (!combined) {
      combined = context_->materials.get(combinedShader_);
      // Without the combined shader the loop ends and the picture is copied as it is.
      if (!combined) break;
      // Clears the keywords left from the last picture, before the first effect sets its own;
      // otherwise an effect that is now off would still show.
      combined->setKeywords({});
    }
    effect->prepare(source, combined);
  }
  Graphics::blit(source, destination, combined, combined ? 0 : -1);
  // Only after the blit, because the combined material may still use textures that effects took in
  // prepare.
  context_->textures.releaseAll();
}

void PostEffectStack::dispose() {
  // Effects go first, while the context's materials and textures still exist for them to release.
  for (const Ptr<PostEffect>& effect : effects_) effect->disable();
  effects_.clear();
  context_->materials.dispose();
  context_->textures.releaseAll();
}

}  // namespace engine
