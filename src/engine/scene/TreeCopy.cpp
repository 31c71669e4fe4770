#include <unordered_map>
#include <unordered_set>

#include "engine/base/Log.h"
#include "engine/scene/ObjectLife.h"

namespace engine {
namespace {

/// Copies a tree in two rounds: first all objects and components, then the fields, so that a reference to anything in
/// the tree finds its counterpart.
class TreeCopy {
 public:
  Ptr<SceneObject> run(const SceneObject& original) {
    Ptr<SceneObject> copy = copyObject(original);
    for (const auto& [from, to] : components_) copyFields(*from, *to);
    return copy;
  }

 private:
  Ptr<SceneObject> copyObject(const SceneObject& original) {
    Ptr<SceneObject> copy = SceneObject::createAsleep(original.name());
    copy->setTag(original.tag());
    copy->setLayer(original.layer());
    copy->setActive(original.activeSelf());
    copy->hideFlags = original.hideFlags;
    counterparts_[&original] = copy;
    copyPlace(*original.transform(), *copy->transform());
    for (const auto& component : original.components<Component>()) {
      if (component.raw() == original.transform().raw()) continue;
      const Ptr<Component> made = ObjectLife::append(*copy, component->componentClass());
      made->setEnabled(component->enabled());
      counterparts_[component.raw()] = made;
      components_.emplace_back(component, made);
    }
    for (const auto& child : original.transform()->children()) {
      if (child) copyObject(*child->object())->transform()->setParent(copy->transform(), false);
    }
    return copy;
  }

  void copyPlace(const Transform& original, Transform& copy) {
    counterparts_[&original] = &copy;
    copy.setLocalPosition(original.localPosition());
    copy.setLocalRotation(original.localRotation());
    copy.setLocalScale(original.localScale());
  }

  void copyFields(Component& original, Component& copy) {
    // A class that nobody registered has at least the fields of its nearest registered base.
    const TypeInfo* type = TypeRegistry::nearest(original);
    if (!type) return;
    for (const FieldInfo* field : type->fields()) {
      if (field->set) runCallback(copy, [&] { copyField(*field, original, copy); });
    }
  }

  /// Who listens to the original has not asked to hear the copy.
  void copyField(const FieldInfo& field, Component& original, Component& copy) {
    const Value value = field.get(original);
    if (!dynamic_cast<const Callable*>(value.objectOrNull())) field.set(copy, translated(value));
  }

  Value translated(const Value& value) {
    if (value.kind() != Value::Kind::Object) return value;
    const Ptr<Object> object = value.object();
    if (const auto* list = dynamic_cast<const ValueList*>(object.raw())) {
      auto copy = make<ValueList>();
      for (const Value& item : list->items) copy->items.add(translated(item));
      return copy;
    }
    if (const auto* map = dynamic_cast<const ValueMap*>(object.raw())) {
      auto copy = make<ValueMap>();
      for (const auto& [key, item] : map->entries) copy->entries[translated(key)] = translated(item);
      return copy;
    }
    if (auto* box = dynamic_cast<Box*>(object.raw())) {
      return box->content() == Box::Content::Struct ? translated(*box) : value;
    }
    const auto counterpart = counterparts_.find(object.raw());
    return counterpart == counterparts_.end() ? value : Value(counterpart->second);
  }

  /// A struct may hold references itself. Most are plain numbers, like vectors, and need no second look.
  Ptr<Object> translated(Box& original) {
    const TypeInfo* type = TypeRegistry::of(original);
    const Ptr<Object> copy = type && !plain_.count(type) ? original.copy() : nullptr;
    if (!copy) return &original;
    bool isPlain = true;
    for (const FieldInfo* field : type->fields()) {
      const Value value = field->get(*copy);
      isPlain = isPlain && value.kind() != Value::Kind::Object && value.kind() != Value::Kind::None;
      if (field->set) field->set(*copy, translated(value));
    }
    if (!isPlain) return copy;
    plain_.insert(type);
    return &original;
  }

  std::unordered_map<const Object*, Ptr<Object>> counterparts_;
  std::vector<std::pair<Ptr<Component>, Ptr<Component>>> components_;
  std::unordered_set<const TypeInfo*> plain_;
};

}  // namespace

Ptr<SceneObject> SceneObject::cloneAsleep() const {
  Ptr<SceneObject> copy = TreeCopy().run(*this);
  copy->name_ += "(Clone)";
  return copy;
}

}  // namespace engine
