#include "engine/scene/TreeCopy.h"

#include <algorithm>
#include <unordered_set>

#include "engine/scene/ObjectLife.h"

namespace engine {
namespace {

/// Structs of plain numbers, like vectors, need no second look for references.
struct PlainStructs {
  std::unordered_set<const TypeInfo*> types;
};

/// Who listens to the original has not asked to hear the copy.
bool isListener(const Value& value) { return dynamic_cast<const Callable*>(value.objectOrNull()); }

constexpr char kCopySuffix[] = "(Clone)";

}  // namespace

// ---- The copy

TreeCopy::TreeCopy(const SceneObject& original) {
  addParts(original, nullptr);
  renew();
}

void TreeCopy::addParts(const SceneObject& original, const Ptr<Transform>& parent) {
  const Ptr<SceneObject> copy = SceneObject::createAsleep(original.name());
  copy->transform()->setParent(parent, false);
  counterparts_[&original] = copy.raw();
  counterparts_[original.transform().raw()] = copy->transform().raw();
  List<Ptr<Component>> components = original.components<Component>();
  components.remove(original.transform());
  const size_t index = parts_.size();
  parts_.push_back({&original, std::move(components), copy});
  for (const auto& child : original.transform()->children()) {
    if (child) addParts(*child->object(), copy->transform());
  }
  parts_[index].end = parts_.size();
}

bool TreeCopy::isWhole() const {
  return std::ranges::all_of(parts_, [](const Part& part) { return bool(part.copy); });
}

bool TreeCopy::renew() {
  if (!isWhole()) return false;
  bringBack();
  if (!object()->isAsleep()) ObjectLife::sleep(*object());
  for (const Part& part : parts_) renewObject(part);
  makeComponents();
  return true;
}

void TreeCopy::renewObject(const Part& part) const {
  const SceneObject& original = *part.original;
  SceneObject& copy = *part.copy;
  const Transform& from = *original.transform();
  Transform& to = *copy.transform();
  const bool isTop = part.copy == object();
  if (isTop || copy.name() != original.name()) copy.setName(isTop ? original.name() + kCopySuffix : original.name());
  if (copy.tag() != original.tag()) copy.setTag(original.tag());
  copy.setLayer(original.layer());
  copy.setActive(original.activeSelf());
  copy.hideFlags = original.hideFlags;
  if (!isTop && to.siblingIndex() != from.siblingIndex()) to.setSiblingIndex(from.siblingIndex());
  to.setLocalPosition(from.localPosition());
  to.setLocalRotation(from.localRotation());
  to.setLocalScale(from.localScale());
}

/// All of them before the first field, so that a reference to anything in the tree finds its counterpart.
void TreeCopy::makeComponents() {
  std::vector<std::pair<Component*, Component*>> made;
  for (const Part& part : parts_) {
    for (const Ptr<Component>& original : part.components) {
      Component& copy = *ObjectLife::append(*part.copy, original->componentClass());
      copy.setEnabled(original->enabled());
      counterparts_[original.raw()] = &copy;
      made.emplace_back(original.raw(), &copy);
    }
  }
  for (const auto& [original, copy] : made) copyFields(*original, *copy);
}

void TreeCopy::copyFields(Component& original, Component& copy) const {
  // A class that nobody registered has at least the fields of its nearest registered base.
  const TypeInfo* type = TypeRegistry::nearest(original);
  if (!type) return;
  for (const FieldInfo* field : type->fields()) {
    if (!field->set) continue;
    runCallback(copy, [&] {
      const Value value = field->get(original);
      if (!isListener(value)) field->set(copy, translated(value));
    });
  }
}

Value TreeCopy::translated(const Value& value) const {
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
  return counterpart == counterparts_.end() ? value : Value(Ptr<Object>(counterpart->second));
}

Ptr<Object> TreeCopy::translated(Box& original) const {
  auto& plain = processState<PlainStructs>().types;
  const TypeInfo* type = TypeRegistry::of(original);
  const Ptr<Object> copy = type && !plain.count(type) ? original.copy() : nullptr;
  if (!copy) return &original;
  bool isPlain = true;
  for (const FieldInfo* field : type->fields()) {
    const Value value = field->get(*copy);
    isPlain = isPlain && value.kind() != Value::Kind::Object && value.kind() != Value::Kind::None;
    if (field->set) field->set(*copy, translated(value));
  }
  if (!isPlain) return copy;
  plain.insert(type);
  return &original;
}

Ptr<SceneObject> SceneObject::cloneAsleep() const { return TreeCopy(*this).object(); }

// ---- From user to user

void TreeCopy::bringBack() const {
  for (const Part& part : parts_) {
    if (part.copy == object()) continue;
    Transform& place = *part.copy->transform();
    const Ptr<Transform> parent(static_cast<Transform*>(counterparts_.at(part.original->transform()->parent().raw())));
    if (place.parent() != parent) place.setParent(parent, false);
  }
}

List<Ptr<SceneObject>> TreeCopy::tidy() {
  if (isWhole()) bringBack();
  List<Ptr<SceneObject>> others;
  for (size_t i = 0; i < parts_.size(); ++i) {
    if (parts_[i].copy) addOthers(i, others);
  }
  return others;
}

/// Its children mostly are what they were, in their order; only others are looked for.
void TreeCopy::addOthers(size_t part, List<Ptr<SceneObject>>& others) const {
  const Transform& place = *parts_[part].copy->transform();
  size_t expected = part + 1;
  for (int i = 0; i < place.childCount(); ++i) {
    const Ptr<SceneObject>& child = place.child(i).raw()->object();
    if (expected < parts_[part].end && parts_[expected].copy.raw() == child.raw()) {
      expected = parts_[expected].end;
    } else if (child && std::ranges::none_of(parts_, [&](const Part& one) { return one.copy.raw() == child.raw(); })) {
      others.add(child);
    }
  }
}

void TreeCopy::rest(const Component& mark) {
  ObjectLife::Tree objects;
  for (const Part& part : parts_) {
    if (!part.copy) continue;
    // Whoever holds a part of the tree has held it for this user.
    part.copy->endLife();
    part.copy->transform()->endLife();
    objects.push_back(part.copy);
  }
  ObjectLife::strip(objects, mark);
}

}  // namespace engine
