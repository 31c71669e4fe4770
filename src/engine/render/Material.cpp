/*
 * Lays a material's own values, keywords and switched-off passes over a shader that it shares with
 * other materials. Questions that need the shader get a neutral answer when there is none: no
 * passes, no properties, the fallback tag.
 */
#include "engine/render/Material.h"

#include "engine/base/ProcessState.h"

namespace engine {
namespace {

/// Looked up once, since every draw reads them.
struct CommonIds {
  PropertyId mainTexture = "_MainTex", color = "_Color";
};

}  // namespace

PropertyId Material::mainTextureId() { return processState<CommonIds>().mainTexture; }
PropertyId Material::colorId() { return processState<CommonIds>().color; }

Ptr<Material> Material::clone() const {
  const auto copy = make<Material>();
  copy->copyFrom(*this);
  // copyFrom() leaves the name alone, so a clone has to take it separately.
  copy->name = name;
  return copy;
}

void Material::copyFrom(const Material& other) {
  ShaderValues::operator=(other);
  shader_ = other.shader_;
  queue_ = other.queue_;
  keywords_ = other.keywords_;
  disabledPasses_ = other.disabledPasses_;
}

int Material::queue() const {
  // A negative queue_ means that the material has no queue of its own and follows its shader.
  if (queue_ >= 0) return queue_;
  return shader_ ? shader_->queue : static_cast<int>(Shader::Geometry);
}

void Material::setKeyword(const std::string& keyword, bool enabled) {
  enabled ? keywords_.add(keyword) : keywords_.remove(keyword);
}

// Only the shader is asked; a value set on the material does not count.
bool Material::hasProperty(PropertyId id) const { return shader_ && shader_->hasProperty(id); }
int Material::passCount() const { return shader_ ? static_cast<int>(shader_->passes.size()) : 0; }
int Material::findPass(std::string_view passName) const { return shader_ ? shader_->findPass(passName) : -1; }

std::string Material::tag(const std::string& tagName, const std::string& other) const {
  return shader_ ? shader_->tags.valueOr(tagName, other) : other;
}

void Material::setPassEnabled(const std::string& passName, bool enabled) {
  enabled ? disabledPasses_.remove(passName) : disabledPasses_.add(passName);
}

// A pass is off if either its name or its "LightMode" tag was disabled. The range check also
// covers a missing shader, since passCount() is then 0 and shader_ is never followed.
bool Material::isPassEnabled(int pass) const {
  if (pass < 0 || pass >= passCount()) return false;
  if (disabledPasses_.empty()) return true;
  const Shader::Pass& wanted = shader_->passes[pass];
  return !disabledPasses_.contains(wanted.name) && !disabledPasses_.contains(wanted.tags.valueOr("LightMode", ""));
}

const ShaderValues::Content* Material::find(PropertyId id) const {
  const Content* content = own(id);
  // An own value wins over the shader's default; without a shader the result may be nullptr.
  // Globals are not searched here.
  return content || !shader_ ? content : shader_->defaults.find(id);
}

}  // namespace engine
