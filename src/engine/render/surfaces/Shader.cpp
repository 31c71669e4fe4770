/*
 * Builds shaders from parsed text and keeps the process-wide state around them: the shaders by
 * name, the global values and the enabled keywords. Reading goes from name and queue through tags,
 * properties and passes, and registers the shader last, under the name read first. Words from a
 * fixed choice are looked up in small tables.
 */
#include "engine/render/surfaces/Shader.h"

#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/base/TextNode.h"
#include "engine/render/surfaces/Texture.h"

namespace engine {
namespace {

struct Shaders {
  OrderedMap<std::string, Ptr<Shader>> byName;
  ShaderValues globals;
  OrderedSet<std::string> keywords;
};

template <class T>
struct Named {
  std::string_view name;
  T value;
};

constexpr Named<int> kQueues[] = {{"Background", Shader::Background},
                                  {"Geometry", Shader::Geometry},
                                  {"AlphaTest", Shader::AlphaTest},
                                  {"Transparent", Shader::Transparent},
                                  {"Overlay", Shader::Overlay}};
constexpr Named<Shader::Type> kTypes[] = {{"int", Shader::Type::Int},         {"float", Shader::Type::Float},
                                          {"vector", Shader::Type::Vector},   {"color", Shader::Type::Color},
                                          {"texture", Shader::Type::Texture}, {"matrix", Shader::Type::Matrix}};

// A word outside the table fails with all choices listed: "red" as a texture default reports that
// it is none of white, black. No return follows fail, so it must not come back.
template <class T, size_t kCount>
T readName(const TextNode& text, const Named<T> (&names)[kCount]) {
  std::string known;
  for (const auto& one : names) {
    if (text.text == one.name) return one.value;
    known += concat(known.empty() ? "" : ", ", one.name);
  }
  text.fail(concat("\"", text.text, "\" is none of ", known));
}

Shader::Tags readTags(const TextNode* text) {
  Shader::Tags tags;
  if (!text) return tags;
  if (!text->isMap()) text->fail("tags are names with texts");
  for (const auto& [name, value] : text->members) tags[name] = value.as<std::string>();
  return tags;
}

Shader::Pass readPass(const TextNode& text) {
  // A bare word is the name of a pass without tags, which makes it one for cameras.
  if (text.isScalar()) return {text.text, {}};
  return {text.get<std::string>("name", ""), readTags(text.find("tags"))};
}

void readDefault(ShaderValues& values, const Shader::Property& property, const TextNode* text) {
  // An untouched colour or texture must not turn the picture black.
  if (property.type == Shader::Type::Color) values.setColor(property.id, text ? text->as<Color>() : Color::white);
  // Without a default the other types stay unset, so a lookup in the defaults finds nothing.
  if (!text) return;
  switch (property.type) {
    case Shader::Type::Int:
      return values.setInt(property.id, text->as<int>());
    case Shader::Type::Float:
      return values.setFloat(property.id, text->as<float>());
    case Shader::Type::Vector:
      return values.setVector(property.id, text->as<Vector4>());
    case Shader::Type::Texture: {
      // The table holds functions, not textures, so the texture is fetched from the process state
      // at the time of reading and no static keeps one alive.
      static constexpr Named<Ptr<Texture> (*)()> kTextures[] = {{"white", &Texture::white}, {"black", &Texture::black}};
      return values.setTexture(property.id, readName(*text, kTextures)());
    }
    // Reached only when a default was written; a matrix property without one has returned above.
    case Shader::Type::Matrix:
      text->fail("a matrix has no default");
    case Shader::Type::Color:
      return;
  }
}

}  // namespace

// The one unnamed pass has no tags, so cameras draw a shader that was never read from text.
Shader::Shader(std::string name) : passes{{"", {}}} { setName(std::move(name)); }

void Shader::readText(const TextNode& text) {
  setName(text.at("shader").as<std::string>());
  if (const TextNode* when = text.find("queue")) {
    int32_t number = 0;
    // A number is tried first, then the names: 2450 and AlphaTest give the same queue, and a text
    // that is neither fails.
    queue = parseNumber(when->text, number) ? number : readName(*when, kQueues);
  }
  tags = readTags(text.find("tags"));
  if (const TextNode* group = text.find("properties")) {
    for (const auto& [name, content] : group->members) {
      const Property property{name, readName(content.isMap() ? content.at("type") : content, kTypes)};
      properties.push_back(property);
      readDefault(defaults, property, content.find("default"));
    }
  }
  if (const TextNode* list = text.find("passes")) {
    // Drops the unnamed pass of the constructor. It stays when the text has no list, while an
    // empty list leaves the shader without passes.
    passes.clear();
    for (const TextNode& pass : list->items) passes.push_back(readPass(pass));
  }
  add(this);
}

bool Shader::Pass::isForCameras() const {
  const std::string* mode = tags.get("LightMode");
  return !mode || *mode == "Always" || *mode == "ForwardBase";
}

bool Shader::hasProperty(PropertyId id) const {
  for (const Property& property : properties) {
    if (property.id == id) return true;
  }
  return false;
}

int Shader::findPass(std::string_view passName) const {
  const std::string wanted = lowerText(std::string(passName));
  // When names differ only in case, the first pass wins.
  for (size_t i = 0; i < passes.size(); ++i) {
    if (lowerText(passes[i].name) == wanted) return static_cast<int>(i);
  }
  return -1;
}

Ptr<Shader> Shader::find(const std::string& name) { return processState<Shaders>().byName.valueOr(name, nullptr); }

// The key is the name at this moment, so the shader has to be named before it is added.
void Shader::add(const Ptr<Shader>& shader) { processState<Shaders>().byName[shader->name()] = shader; }

ShaderValues& Shader::globals() { return processState<Shaders>().globals; }

void Shader::setKeyword(const std::string& keyword, bool enabled) {
  auto& keywords = processState<Shaders>().keywords;
  enabled ? keywords.add(keyword) : keywords.remove(keyword);
}

bool Shader::isKeywordEnabled(const std::string& keyword) { return processState<Shaders>().keywords.contains(keyword); }

}  // namespace engine
