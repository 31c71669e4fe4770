/*
 * Keeps the parsed text of a scene and plays it into a scene on each build. Its members are
 * handled in the order of the file, by the object reader or by what a module has registered for
 * the name.
 */
#include "engine/assets/SceneFile.h"

#include "engine/assets/AssetText.h"
#include "engine/assets/TreeReader.h"
#include "engine/base/ProcessState.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

struct Parts {
  OrderedMap<std::string, SceneFile::PartReader> readers;
};

void addObjects(Scene& scene, const TextNode& list) {
  if (!list.isList()) list.fail("the objects are a list");
  TreeReader reader;
  List<Ptr<SceneObject>> roots;
  for (const TextNode& object : list.items) AssetText::attempt(object, [&] { roots.add(reader.read(object)); });
  // Fields wait until all objects are read, because a reference may lead to one written further
  // down. The roots join the scene only after that.
  reader.fillFields();
  for (const auto& root : roots) scene.add(root);
}

}  // namespace

void SceneFile::addPart(const std::string& member, const PartReader& reader) {
  if (!processState<Parts>().readers.add(member, reader)) {
    throw InvalidOperation(concat("two modules read the part \"", member, "\" of scenes"));
  }
}

void SceneFile::readText(const TextNode& text) {
  if (!text.isMap()) text.fail("a scene is a group of members");
  // A copy of its own, so building does not depend on the caller's node.
  text_ = std::make_shared<TextNode>(text);
}

void SceneFile::build(Scene& scene) const {
  for (const auto& [name, node] : text_->members) {
    AssetText::attempt(node, [&, &name = name, &node = node] {
      // Accepted but not used.
      if (name == "scene") return;
      if (name == "objects") return addObjects(scene, node);
      const PartReader* reader = processState<Parts>().readers.get(name);
      if (!reader) node.fail(concat("a scene has no part \"", name, "\""));
      (*reader)(scene, node);
    });
  }
}

}  // namespace engine
