/*
 * Turns parsed text nodes into the registered fields of objects. Filling walks a group member by
 * member, finds the field for each name and builds a value that fits its type, recursing through
 * lists, maps and nested groups. References are resolved on the way, either to assets through the
 * store or to objects and components of the tree around the target. Errors are thrown at the node
 * concerned and caught around each member, so one bad member leaves its neighbours alone. Objects
 * that relative references lead to must exist before the fields are filled.
 */
#include "engine/assets/AssetText.h"

#include <algorithm>

#include "engine/assets/AssetPath.h"
#include "engine/assets/AssetSource.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/base/TypeRegistry.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// Quotes turn a would-be reference into ordinary text. Only the beginning counts: "./a" is a
// reference, while ".5" is not.
bool isReference(const TextNode& node) {
  const std::string& text = node.text;
  return node.isScalar() && !node.quoted &&
         (text.starts_with('$') || text.starts_with("./") || text.starts_with("../") || text == "." || text == "..");
}

/// Whether there is nothing in it but numbers, texts and lists of them.
bool isPlain(const TextNode& node) {
  // Goes down through nested lists; a map or a reference at any depth makes the whole node not
  // plain. A node without items passes, so a none counts as plain.
  return !node.isMap() && !isReference(node) && std::all_of(node.items.begin(), node.items.end(), isPlain);
}

/// "$a" can be a text like any other, too: it depends on what is wanted.
bool wantsText(const FieldType& type) {
  // Probes the type with a sample text and a sample map. A field that takes anything accepts both
  // and so does not count as wanting text; there "$a" is read as a reference.
  return type.fit(Value("?")) != Fit::No && type.fit(Ptr<Object>(make<ValueMap>())) == Fit::No;
}

bool isAsset(const std::string& path) { return AssetStore::has(path); }

/// As files call the type, where they can.
std::string nameOf(const std::type_info& type) {
  const TypeInfo* info = TypeRegistry::find(type);
  return info ? info->shortName() : readableName(type.name());
}

Ptr<Asset> findAsset(const TextNode& reference, std::string_view path) {
  // The path is resolved against the file that the node was read from, or against an empty one
  // when the node knows no file.
  const std::string found = AssetPath::resolve(reference.file ? *reference.file : "", path, &isAsset);
  if (found.empty()) reference.fail(concat("there is no asset \"", path, "\""));
  const Ptr<Asset> asset = AssetStore::load(found);
  if (!asset) reference.fail(concat("the asset \"", path, "\" is broken"));
  return asset;
}

/// Brings text into the fields of one object and of what it holds by value.
class FieldReader {
 public:
  // Null when the target is no component; relative references then fail.
  explicit FieldReader(SceneObject* here) : here_(here) {}

  void fill(Object& target, const TextNode& group, std::initializer_list<std::string_view> except) const {
    if (group.isNone()) return;
    if (!group.isMap()) group.fail("a group of members is wanted here");
    // Without a registered type each member that is not excepted fails by itself below, so the log
    // names them one by one.
    const TypeInfo* type = TypeRegistry::nearest(target);
    for (const auto& [name, node] : group.members) {
      if (std::find(except.begin(), except.end(), name) != except.end()) continue;
      AssetText::attempt(node, [&, &name = name, &node = node] {
        const FieldInfo* field = type ? type->field(name) : nullptr;
        if (!field)
          node.fail(concat(type ? type->shortName() : nameOf(typeid(target)), " has no field \"", name, "\""));
        assign(target, *field, node);
      });
    }
  }

 private:
  void assign(Object& target, const FieldInfo& field, const TextNode& node) const {
    // Past this line the value is a group, a reference or a list that contains one, and the field
    // has a setter.
    if (isPlain(node) || !field.set) return node.assignTo(target, field);
    // A struct keeps what the group does not name; its box is a copy.
    const Value current = node.isMap() && !field.type->item ? field.get(target) : Value();
    // Only a box is handed on as the starting object. Anything else that the field holds becomes
    // null here, so the group fills a newly created object and leaves the old one unchanged.
    field.set(target, read(node, *field.type, dynamic_cast<Box*>(current.objectOrNull())));
  }

  // The order of the checks matters. Collections come before groups because a map field is also
  // written as a group, and references come before plain values because they would otherwise pass
  // as text.
  Value read(const TextNode& node, const FieldType& type, Ptr<Object> current = nullptr) const {
    if (node.isNone()) return {};
    if (type.item) return collection(node, type);
    if (node.isMap()) return group(node, type, std::move(current));
    if (isReference(node) && !wantsText(type)) return reference(node, type);
    const Value natural = node.value();
    node.checkMember(natural, *type.type);
    if (type.fit(natural) != Fit::No) return natural;
    // Second chance for a scalar whose natural value does not fit: 12 in a field that takes only
    // text is handed over as "12".
    if (node.isScalar() && type.fit(Value(node.text)) != Fit::No) return node.text;
    node.fail(concat("this is no ", nameOf(*type.type)));
  }

  Value collection(const TextNode& node, const FieldType& type) const {
    // The shape must match the type: a group for a type with keys, a list for one without. A list
    // given to a map field fails because false differs from true.
    if (node.isMap() != (type.key != nullptr) || node.isScalar()) {
      node.fail(type.key ? "a group of members is wanted here" : "a list is wanted here");
    }
    const auto list = make<ValueList>();
    for (const TextNode& one : node.items) list->items.add(read(one, *type.item));
    if (node.isList()) return list;
    const auto map = make<ValueMap>();
    for (const auto& [name, one] : node.members) map->entries[key(name, *type.key)] = read(one, *type.item);
    return map;
  }

  // Names in a group are text, so a name like "7" becomes the number 7 if the key type takes
  // numbers and stays text otherwise. The number is read only after parsing has succeeded.
  static Value key(const std::string& name, const FieldType& type) {
    int64_t number;
    return parseNumber(name, number) && type.fit(number) != Fit::No ? Value(number) : Value(name);
  }

  Value group(const TextNode& node, const FieldType& type, Ptr<Object> object) const {
    const TypeInfo* info = TypeRegistry::find(*type.type);
    // An unregistered type that accepts a map, such as a field for any value, gets the group as an
    // ordered map of free keys and values.
    if (!info && type.fit(Ptr<Object>(make<ValueMap>())) != Fit::No) {
      return collection(node, detail::FieldTypeOf<OrderedMap<Value, Value>>::value);
    }
    if (!object && info && info->canCreate()) object = info->create();
    // Components and assets cannot be written in place; they are reached by reference. A type that
    // cannot be created ends here too, unless a current object was passed in.
    if (!object || as<Component>(object) || as<Asset>(object)) {
      node.fail(concat("no group of members can be a ", nameOf(*type.type)));
    }
    // The nested fill uses the same reader, so relative references inside the group are still seen
    // from the same scene object. Its bad members are logged there, and the object is returned
    // with the others set.
    fill(*object, node, {});
    return object;
  }

  Value reference(const TextNode& node, const FieldType& type) const {
    const size_t colon = node.text.rfind(':');
    // The colon must stand behind the last slash with at least one character between. In
    // "./a:Type" the slash is at 1 and the colon at 3, which gives "./a" and "Type"; in "$a:b/c"
    // the colon stays part of the path.
    const bool isTyped = colon != std::string::npos && colon > node.text.rfind('/') + 1;
    const std::string path = node.text.substr(0, isTyped ? colon : node.text.size());
    const std::string component = isTyped ? node.text.substr(colon + 1) : "";

    Ptr<SceneObject> object;
    if (path.starts_with('$')) {
      const Ptr<Asset> asset = findAsset(node, path.substr(1));
      // The asset itself goes first: a field for templates gets the template, and a field for
      // scene objects gets the object inside it.
      if (component.empty() && type.fit(asset) != Fit::No) return asset;
      if (const auto made = as<Template>(asset)) object = made->object();
    } else {
      object = relative(node, path);
    }
    if (object) {
      if (component.empty() && type.fit(object) != Fit::No) return object;
      // The first component that fits wins, in the order in which the object lists them; a type
      // name after the colon narrows the choice.
      for (const auto& one : object->components<Component>()) {
        if (type.fit(one) != Fit::No && (component.empty() || isCalled(*one, component))) return one;
      }
    }
    node.fail(concat("\"", node.text, "\" is no ", nameOf(*type.type)));
  }

  static bool isCalled(const Component& component, const std::string& name) {
    const TypeInfo* type = TypeRegistry::find(name);
    return type && type->isInstance(&component);
  }

  Ptr<SceneObject> relative(const TextNode& node, const std::string& path) const {
    if (!here_) node.fail("only a component can refer to objects of its tree");
    Ptr<Transform> place = here_->transform();
    // "../panel" goes to the parent and then to what is found there as "panel". The check after
    // each step keeps the next one from going on from null, for example above the root.
    for (const std::string& step : splitText(path, "/")) {
      if (step != ".") place = step == ".." ? place->parent() : place->find(step);
      if (!place) node.fail(concat("there is no object \"", path, "\""));
    }
    return place->object();
  }

  SceneObject* here_;
};

}  // namespace

void AssetText::fill(Object& target, const TextNode& group, std::initializer_list<std::string_view> except) {
  const auto* component = dynamic_cast<const Component*>(&target);
  FieldReader(component ? component->object().get() : nullptr).fill(target, group, except);
}

Ptr<Asset> AssetText::asset(const TextNode& reference, Test test, const std::type_info& type) {
  // Set only after the type test has passed, so it stays none when the attempt ends in a logged
  // error.
  Ptr<Asset> found;
  attempt(reference, [&] {
    if (!reference.isScalar() || !reference.text.starts_with('$')) reference.fail("wanted \"$\" and a path");
    const Ptr<Asset> asset = findAsset(reference, std::string_view(reference.text).substr(1));
    if (!test(asset.get())) reference.fail(concat("\"", reference.text, "\" is no ", nameOf(type)));
    found = asset;
  });
  return found;
}

// Runs inside the catch block of attempt, while the exception is still the current one. The
// qualified name is needed because the member hides the free function.
void AssetText::logFault(const TextNode& part) { engine::logFault(part.file ? *part.file : "", part.place()); }

}  // namespace engine
