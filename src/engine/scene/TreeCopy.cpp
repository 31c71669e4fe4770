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

const KeptByCopies* keptOf(const Component& component) {
  const TypeInfo* type = TypeRegistry::nearest(component);
  return type ? type->facet<KeptByCopies>() : nullptr;
}

bool isSame(const Value& a, const Value& b);

bool isSameObject(Object& a, Object& b) {
  if (&a == &b) return true;
  const auto *list = dynamic_cast<const ValueList*>(&a), *other = dynamic_cast<const ValueList*>(&b);
  if (list && other) return std::ranges::equal(list->items, other->items, isSame);
  const TypeInfo* type = dynamic_cast<const Box*>(&a) ? TypeRegistry::of(a) : nullptr;
  if (!type || type != TypeRegistry::of(b)) return false;
  return std::ranges::all_of(type->fields(),
                             [&](const FieldInfo* field) { return isSame(field->get(a), field->get(b)); });
}

bool isSame(const Value& a, const Value& b) {
  return a == b || (a.objectOrNull() && b.objectOrNull() && isSameObject(*a.objectOrNull(), *b.objectOrNull()));
}

}  // namespace

// ---- The copy. First all objects and components, then the fields, so that a reference to anything in the tree finds
// its counterpart.

TreeCopy::TreeCopy(const SceneObject& original) {
  copyObject(original)->setName(original.name() + kCopySuffix);
  for (const Part& part : parts_) {
    for (const Pair& pair : part.components) copyFields(pair);
  }
}

Ptr<SceneObject> TreeCopy::copyObject(const SceneObject& original) {
  Ptr<SceneObject> copy = SceneObject::createAsleep(original.name());
  copy->setTag(original.tag());
  copy->setLayer(original.layer());
  copy->setActive(original.activeSelf());
  copy->hideFlags = original.hideFlags;
  Transform& place = *copy->transform();
  place.setLocalPosition(original.transform()->localPosition());
  place.setLocalRotation(original.transform()->localRotation());
  place.setLocalScale(original.transform()->localScale());
  counterparts_[&original] = copy.raw();
  counterparts_[original.transform().raw()] = &place;

  Part part{&original, copy};
  for (const auto& component : original.components<Component>()) {
    if (component.raw() == original.transform().raw()) continue;
    const Ptr<Component> made = ObjectLife::append(*copy, component->componentClass());
    made->setEnabled(component->enabled());
    counterparts_[component.raw()] = made.raw();
    part.components.push_back({component, made});
  }
  const size_t index = parts_.size();
  parts_.push_back(std::move(part));
  for (const auto& child : original.transform()->children()) {
    if (child) copyObject(*child->object())->transform()->setParent(copy->transform(), false);
  }
  parts_[index].end = parts_.size();
  return copy;
}

void TreeCopy::copyFields(const Pair& pair) const {
  // A class that nobody registered has at least the fields of its nearest registered base.
  const TypeInfo* type = TypeRegistry::nearest(*pair.original);
  if (!type) return;
  for (const FieldInfo* field : type->fields()) {
    if (field->set) runCallback(*pair.copy, [&] { copyField(*field, *pair.original, *pair.copy); });
  }
}

void TreeCopy::copyField(const FieldInfo& field, Component& original, Component& copy) const {
  const Value value = field.get(original);
  if (!isListener(value)) field.set(copy, translated(value));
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

List<Ptr<SceneObject>> TreeCopy::rest() {
  List<Ptr<SceneObject>> others;
  for (size_t i = 0; i < parts_.size(); ++i) {
    const Part& part = parts_[i];
    if (!part.copy) continue;
    addOthers(i, others);
    for (const Ptr<Component>& component : part.copy->components<Component>()) {
      if (!component || component == part.copy->transform()) continue;
      if (std::ranges::find(part.components, component, &Pair::copy) == part.components.end()) {
        if (const KeptByCopies* kept = keptOf(*component); !kept || !kept->fields.empty()) destroyNow(component);
      } else if (part.copy->isActive()) {
        component->stopAllRoutines();
        component->setEnabled(false);
      }
    }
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

bool TreeCopy::renew() {
  const auto isWhole = [](const Part& part) {
    return part.copy && std::ranges::all_of(part.components, [](const Pair& pair) { return bool(pair.copy); });
  };
  if (!std::ranges::all_of(parts_, isWhole)) return false;
  for (const Part& part : parts_) renewObject(part);
  for (const Part& part : parts_) {
    for (const Pair& pair : part.components) renewFields(pair, /*keptOnes=*/false);
  }
  // Whoever is switched on finds everything in its place.
  for (const Part& part : parts_) {
    for (const Pair& pair : part.components) pair.copy->setEnabled(pair.original->enabled());
    if (part.copy != object()) part.copy->setActive(part.original->activeSelf());
  }
  return true;
}

void TreeCopy::renewKept() {
  for (const Part& part : parts_) {
    for (const Pair& pair : part.components) {
      if (pair.copy) renewFields(pair, /*keptOnes=*/true);
    }
  }
}

void TreeCopy::renewObject(const Part& part) const {
  const SceneObject& original = *part.original;
  SceneObject& copy = *part.copy;
  const Transform& from = *original.transform();
  Transform& to = *copy.transform();
  if (part.copy == object()) {
    copy.setName(original.name() + kCopySuffix);
  } else {
    if (copy.name() != original.name()) copy.setName(original.name());
    const Ptr<Transform> parent(static_cast<Transform*>(counterparts_.at(from.parent().raw())));
    if (to.parent() != parent) {
      to.setParent(parent, false);
      to.setSiblingIndex(from.siblingIndex());
    }
  }
  if (copy.tag() != original.tag()) copy.setTag(original.tag());
  copy.setLayer(original.layer());
  copy.hideFlags = original.hideFlags;
  if (to.localPosition() != from.localPosition()) to.setLocalPosition(from.localPosition());
  if (to.localRotation() != from.localRotation()) to.setLocalRotation(from.localRotation());
  if (to.localScale() != from.localScale()) to.setLocalScale(from.localScale());
}

void TreeCopy::renewFields(const Pair& pair, bool keptOnes) const {
  const KeptByCopies* kept = keptOf(*pair.original);
  const TypeInfo* type = kept || !keptOnes ? TypeRegistry::nearest(*pair.original) : nullptr;
  if (!type) return;
  for (const FieldInfo* field : type->fields()) {
    const bool isKept = kept && std::ranges::count(kept->fields, field->name) > 0;
    if (!field->set || isKept != keptOnes) continue;
    runCallback(*pair.copy, [&] {
      const Value value = field->get(*pair.original), wanted = isListener(value) ? Value() : translated(value);
      if (!isSame(field->get(*pair.copy), wanted)) field->set(*pair.copy, wanted);
    });
  }
}

}  // namespace engine
