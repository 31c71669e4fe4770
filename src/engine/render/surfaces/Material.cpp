/*
 * Holds a shader together with values, keywords and an optional queue, and reads them from an
 * asset file. Lookups try the material's own values first and fall back to the shader, so a
 * material without a shader still works and gives neutral answers. `readText` sets the shader,
 * queue and keywords, then passes each entry under `values` to `readValue`, which picks the type
 * from the way the text is written.
 */
#include "engine/render/surfaces/Material.h"

#include "engine/assets/AssetText.h"
#include "engine/base/ProcessState.h"
#include "engine/render/surfaces/Texture.h"

namespace engine {
namespace {

/// Looked up once, since every draw reads them.
struct CommonIds {
  PropertyId mainTexture = "_MainTex", color = "_Color";
};

/// Values are read as whatever the shader wants, so the text alone says what each one is.
void readValue(Material& material, PropertyId id, const TextNode& text) {
  // The order of the tests decides: `$skin.png` is a texture, 1 an integer, [1, 0, 0, 1] a colour,
  // [1, 2] a list of floats and 0.5 a float. A list of three or four numbers therefore becomes a
  // colour and never a float list.
  const Value value = text.value();
  Color color;
  if (text.text.starts_with('$')) {
    material.setTexture(id, AssetText::asset<Texture>(text));
  } else if (value.kind() == Value::Kind::Integer) {
    material.setInt(id, text.as<int>());
  } else if (value.kind() == Value::Kind::Text && Color::parse(text.text, color)) {
    material.setColor(id, color);
  } else if (text.items.size() == 3 || text.items.size() == 4) {
    material.setColor(id, text.as<Color>());
  } else if (text.isList()) {
    material.setFloats(id, text.as<List<float>>());
  } else {
    material.setFloat(id, text.as<float>());
  }
}

}  // namespace

PropertyId Material::mainTextureId() { return processState<CommonIds>().mainTexture; }
PropertyId Material::colorId() { return processState<CommonIds>().color; }

Ptr<Material> Material::clone() const {
  const auto copy = make<Material>();
  // `copyFrom` leaves the name alone, so it is copied separately.
  copy->copyFrom(*this);
  copy->setName(name());
  return copy;
}

void Material::copyFrom(const Material& other) {
  ShaderValues::operator=(other);
  shader_ = other.shader_;
  queue_ = other.queue_;
  keywords_ = other.keywords_;
}

int Material::queue() const {
  // Any negative number counts as not set; without a shader the geometry queue applies.
  if (queue_ >= 0) return queue_;
  return shader_ ? shader_->queue : static_cast<int>(Shader::Geometry);
}

void Material::setKeyword(const std::string& keyword, bool enabled) {
  enabled ? keywords_.add(keyword) : keywords_.remove(keyword);
}

bool Material::hasProperty(PropertyId id) const { return shader_ && shader_->hasProperty(id); }
int Material::passCount() const { return shader_ ? static_cast<int>(shader_->passes.size()) : 0; }
int Material::findPass(std::string_view passName) const { return shader_ ? shader_->findPass(passName) : -1; }

std::string Material::tag(const std::string& tagName, const std::string& other) const {
  return shader_ ? shader_->tags.valueOr(tagName, other) : other;
}

const ShaderValues::Content* Material::find(PropertyId id) const {
  const Content* content = own(id);
  // An own value wins even if the shader does not declare it; null means that neither side has
  // one.
  return content || !shader_ ? content : shader_->defaults.find(id);
}

void Material::readText(const TextNode& text) {
  const TextNode& shader = text.at("shader");
  AssetText::attempt(shader, [&] {
    // A leading `$` means an asset reference, other text the name of a shader.
    shader_ = shader.text.starts_with('$') ? AssetText::asset<Shader>(shader) : Shader::find(shader.text);
    if (!shader_) shader.fail(concat("there is no shader \"", shader.text, "\""));
  });
  // A file without a queue gives -1, which follows the shader.
  setQueue(text.get("queue", -1));
  // Keywords are added to those already present.
  for (const std::string& keyword : text.get("keywords", List<std::string>())) enableKeyword(keyword);
  if (const TextNode* values = text.find("values")) {
    for (const auto& [name, value] : values->members) {
      AssetText::attempt(value, [&, &name = name, &value = value] { readValue(*this, name, value); });
    }
  }
}

}  // namespace engine
