/*
 * Builds sleeping object trees from text in two steps. Reading makes each object, new or as a copy
 * of a template, and runs the reader for each of its members, which comes back here for children.
 * Fields of components are only noted meanwhile, as pointers into the text; a final call fills
 * them when the trees are complete, so references can reach objects written later. The text must
 * therefore stay alive and in place until that call.
 */
#include "engine/assets/TreeReader.h"

#include "engine/assets/AssetText.h"
#include "engine/assets/Template.h"
#include "engine/base/TypeRegistry.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// Templates made of templates multiply: ten lines can ask for more objects than there is memory.
constexpr int kMostObjects = 20'000, kDeepestTree = 200;

struct Extent {
  int objects = 1, depth = 1;
};
// Counts the root itself. A root with two children, one of which has a child of its own, gives 4
// objects and a depth of 3.
Extent extentOf(const Transform& root) {
  Extent extent;
  for (int i = 0; i < root.childCount(); ++i) {
    const Extent below = extentOf(*root.child(i));
    extent = {extent.objects + below.objects, std::max(extent.depth, below.depth + 1)};
  }
  return extent;
}

void readLayer(SceneObject& object, const TextNode& text) {
  const Value value = text.value();
  // Takes a number or a name. A negative result, written or looked up, counts as no layer.
  const int number = value.isNumber() ? text.as<int>() : Layers::number(text.as<std::string>());
  if (number < 0) text.fail(concat("there is no layer \"", text.text, "\""));
  object.setLayer(number);
}

}  // namespace

struct TreeReader::Member {
  const char* name;
  void (*read)(TreeReader& reader, SceneObject& object, const TextNode& text);
};

// Searched by name for each member of an object. The readers run in the order of the text, not of
// this table.
const TreeReader::Member TreeReader::kMembers[] = {
    {"object", [](TreeReader&, SceneObject& object, const TextNode& text) { object.setName(text.as<std::string>()); }},
    // Already read: it makes the object.
    {"template", [](TreeReader&, SceneObject&, const TextNode&) {}},
    {"layer", [](TreeReader&, SceneObject& object, const TextNode& text) { readLayer(object, text); }},
    {"tag", [](TreeReader&, SceneObject& object, const TextNode& text) { object.setTag(text.as<std::string>()); }},
    {"active", [](TreeReader&, SceneObject& object, const TextNode& text) { object.setActive(text.as<bool>()); }},
    {"pos", [](TreeReader&, SceneObject& object,
               const TextNode& text) { object.transform()->setLocalPosition(text.as<Vector3>()); }},
    {"rot", [](TreeReader&, SceneObject& object,
               const TextNode& text) { object.transform()->setLocalEulerAngles(text.as<Vector3>()); }},
    {"scale", [](TreeReader&, SceneObject& object,
                 const TextNode& text) { object.transform()->setLocalScale(text.as<Vector3>()); }},
    {"components",
     [](TreeReader& reader, SceneObject& object, const TextNode& text) { reader.readComponents(object, text); }},
    {"children",
     [](TreeReader& reader, SceneObject& object, const TextNode& text) { reader.readChildren(object, text); }},
};

Ptr<SceneObject> TreeReader::read(const TextNode& text) {
  if (!text.isMap()) text.fail("an object is a group of members");
  // Looked up ahead of the loop because it makes the object that the other members change,
  // wherever it stands in the text.
  const TextNode* base = text.find("template");
  // A template that is missing or of another class is logged there, and reading goes on with a
  // new, empty object.
  const Ptr<Template> original = base ? AssetText::asset<Template>(*base) : nullptr;
  // Template::readText sets its object only after this function has returned, so a template met
  // while its own text is still being read has none.
  if (original && !original->object()) base->fail("a template cannot contain itself");
  // Measured on the original, so a copy that is too large is refused before it is made.
  const Extent extent = original ? extentOf(*original->object()->transform()) : Extent();
  if (extent.depth >= kDeepestTree) text.fail(concat("objects are nested more than ", kDeepestTree, " deep"));
  // The sum runs over everything that this reader reads. With 19,990 counted, a template of 10
  // objects still passes and one of 11 fails.
  if ((objects_ += extent.objects) > kMostObjects) text.fail(concat("more than ", kMostObjects, " objects"));
  const Ptr<SceneObject> object = original ? original->object()->cloneAsleep() : SceneObject::createAsleep();
  if (original) object->setName(original->object()->name());
  for (const auto& [name, node] : text.members) {
    AssetText::attempt(node, [&, &name = name, &node = node] {
      for (const Member& member : kMembers) {
        if (name == member.name) return member.read(*this, *object, node);
      }
      node.fail(concat("an object has no member \"", name, "\""));
    });
  }
  return object;
}

void TreeReader::readComponents(SceneObject& object, const TextNode& list) {
  if (!list.isList()) list.fail("the components are a list");
  for (const TextNode& item : list.items) {
    AssetText::attempt(item, [&] {
      // A bare name stands for a component without fields. The empty node is a temporary, which
      // works because no pointer is kept to a node that is none.
      if (item.isScalar()) return readComponent(object, item.text, TextNode());
      if (item.members.size() != 1) item.fail("each item of the list is one component");
      readComponent(object, item.members[0].name, item.members[0].node);
    });
  }
}

void TreeReader::readComponent(SceneObject& object, const std::string& name, const TextNode& fields) {
  const TypeInfo* type = TypeRegistry::find(name);
  // Thrown without a place; the attempt around the list item adds it to the log.
  if (!type || !ComponentClass::of(*type)) throw FormatError(concat("there is no component \"", name, "\""));
  Ptr<Component> component;
  // What a template or another component has brought along is changed, not added once more.
  for (const auto& existing : object.components(*type)) {
    // Only the exact type matches, and only a component that the text has not named yet. If a
    // template brings one BoxCollider and the text names two, the first changes the copied one and
    // the second is added.
    if (!component && TypeRegistry::nearest(*existing) == type && !named_.contains(existing.raw()))
      component = existing;
  }
  if (!component) component = object.addComponent(*type);
  named_.insert(component.raw());
  if (!fields.isNone()) fields_.emplace_back(component, &fields);
}

void TreeReader::readChildren(SceneObject& object, const TextNode& list) {
  if (!list.isList()) list.fail("the children are a list");
  for (const TextNode& child : list.items) {
    // A child is attached only when it has been read; if that fails, it is left out and its
    // siblings go on.
    AssetText::attempt(child, [&] { read(child)->transform()->setParent(object.transform(), false); });
  }
}

void TreeReader::fillFields() {
  // Goes in the order in which the components were named.
  for (const auto& [component, text] : fields_) AssetText::fill(*component, *text);
}

}  // namespace engine
