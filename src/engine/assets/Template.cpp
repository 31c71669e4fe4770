#include "engine/assets/Template.h"

#include "engine/assets/TreeReader.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

/// How many references lead into the tree, those within it included.
uint32_t referencesTo(const SceneObject& object) {
  uint32_t count = object.referenceCount();
  for (const auto& component : object.components<Component>()) count += component.raw()->referenceCount();
  for (const auto& child : object.transform()->children()) count += referencesTo(*child->object());
  return count;
}

}  // namespace

Template::Template(const Ptr<SceneObject>& object) {
  if (!object->isAsleep()) throw InvalidArgument(concat("\"", object->name(), "\" is awake and cannot be a template"));
  object_ = object;
  setName(object->name());
}

Template::~Template() { destroyNow(object_); }

Ptr<SceneObject> Template::create(const Ptr<Transform>& parent) const { return object_->clone(parent); }

void Template::readText(const TextNode& text) {
  TreeReader reader;
  object_ = reader.read(text);
  reader.fillFields();
  if (!text.find("object")) object_->setName(name());
}

void Template::onUnload() { destroyNow(object_); }

// Many hold the object and not the template. A copy that nobody else knows tells how many references are its own.
bool Template::isUsed() const {
  if (Asset::isUsed()) return true;
  if (!object_) return false;
  if (ownReferences_ == 0) {
    const Ptr<SceneObject> copy = object_->cloneAsleep();
    ownReferences_ = referencesTo(*copy) - 1;
    destroyNow(copy);
  }
  return referencesTo(*object_) > ownReferences_;
}

}  // namespace engine
