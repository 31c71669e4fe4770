/*
 * Creates scene objects, gives them components, and finds both by type, name, path or tag. The
 * searches are built from two visitors: walk goes down a tree, walkScenes through the trees of all
 * scenes, kept objects last, and a callback that returns true ends either. Type searches pass a
 * cast through takeComponents, so one piece of code serves all types. Waking, activation and
 * destruction are handed to ObjectLife, and sendMessage and tellAll bring calls to the components.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <set>

#include "engine/base/Log.h"
#include "engine/scene/Layers.h"
#include "engine/scene/ObjectLife.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

/// A search for a tag that nothing has ever had is quick, and so may be made in every frame.
struct GivenTags {
  // Tags are added by setTag and not taken out, so a tag that no object bears any more merely
  // costs a full search. The transparent comparison allows a lookup by string_view without making
  // a string.
  std::set<std::string, std::less<>> all{"Untagged"};
};

/// Whether a search that passes over inactive objects stops at this one. In a template only the objects' own switches
/// count, since nothing there is active.
bool counts(const SceneObject& object, bool inactiveToo) {
  return inactiveToo || (object.isAsleep() ? object.activeSelf() : object.isActive());
}

/// Visits the object and what is below it in the order of the hierarchy until a visit says true.
template <class Visit>
bool walk(const SceneObject& top, bool inactiveToo, const Visit& visit) {
  // An object that does not count hides everything below it.
  if (!counts(top, inactiveToo)) return false;
  if (visit(top)) return true;
  const Transform& transform = *top.transform().raw();
  for (int i = 0; i < transform.childCount(); ++i) {
    const SceneObject& child = *transform.child(i).raw()->object().raw();
    // Children that are gone are skipped, unless the top is gone too: a tree on its way out can
    // still be searched.
    if (child.isGone() && !top.isGone()) continue;
    if (walk(child, inactiveToo, visit)) return true;
  }
  return false;
}

/// The same for all scenes.
template <class Visit>
bool walkScenes(const List<Ptr<Scene>>& scenes, bool inactiveToo, const Visit& visit) {
  for (const auto& scene : scenes) {
    for (const auto& root : scene.raw()->roots()) {
      // Sleeping trees are left out even when inactive objects are wanted.
      if (root && !root->isAsleep() && walk(*root, inactiveToo, visit)) return true;
    }
  }
  return false;
}

/// The first active object at the path below the top.
const SceneObject* activeAt(const SceneObject& top, std::string_view path) {
  // Without a slash, substr(0, npos) is the whole path and this is the last step. If two children
  // are called "a" and only the second has a "b", the path "a/b" still succeeds, because the loop
  // goes on after a failed branch.
  const size_t slash = path.find('/');
  for (const auto& child : top.transform()->children()) {
    if (!child || !child->object()->isActive() || child->object()->name() != path.substr(0, slash)) continue;
    if (slash == std::string_view::npos) return child->object().raw();
    if (const SceneObject* found = activeAt(*child->object(), path.substr(slash + 1))) return found;
  }
  return nullptr;
}

}  // namespace

SceneObject::SceneObject() = default;
SceneObject::~SceneObject() = default;

// ---- Birth

Ptr<SceneObject> SceneObject::create(std::string name, const Ptr<Transform>& parent) {
  Ptr<SceneObject> object = createAsleep(std::move(name));
  object->transform_->setParent(parent, false);
  // Woken only after it has its parent, so it wakes in its final place. Below a sleeping parent it
  // stays asleep.
  if (!parent || !parent->object()->isAsleep()) object->wake();
  return object;
}

Ptr<SceneObject> SceneObject::createAsleep(std::string name) { return ObjectLife::newObject(std::move(name)); }

void SceneObject::wake() {
  if (asleep_) ObjectLife::wake({this});
}

Ptr<SceneObject> SceneObject::clone(const Ptr<Transform>& parent) const {
  Ptr<SceneObject> copy = cloneAsleep();
  copy->transform_->setParent(parent, false);
  if (!parent || !parent->object()->isAsleep()) copy->wake();
  return copy;
}

// ---- What it is

void SceneObject::setName(std::string name) {
  ObjectLife::checkThread();
  name_ = std::move(name);
}
void SceneObject::setTag(std::string tag) {
  ObjectLife::checkThread();
  // Inserted before the move, which leaves tag without its text.
  processState<GivenTags>().all.insert(tag);
  tag_ = std::move(tag);
}
void SceneObject::setLayer(int layer) {
  ObjectLife::checkThread();
  if (layer < 0 || layer >= Layers::kCount) throwIndexOutOfRange(layer, Layers::kCount);
  layer_ = layer;
}

Ptr<Scene> SceneObject::scene() const {
  // The scene is read from the topmost object alone, so a child's own scene_ plays no part and
  // moving a subtree needs no update for this.
  const Transform* top = transform_.raw();
  while (top && top->parent().raw()) top = top->parent().raw();
  return top ? top->object()->scene_ : nullptr;
}

void SceneObject::setActive(bool active) {
  if (activeSelf_ == active) return;
  activeSelf_ = active;
  ObjectLife::updateActive(*this);
}

// ---- Components

Ptr<Component> SceneObject::addComponent(const ComponentClass& type) {
  ObjectLife::checkThread();
  if (&type == &ComponentClass::of<Transform>()) throw InvalidArgument("an object has exactly one transform");
  // What the type needs is added first and so stands before it in the list. Each check looks at
  // the list anew, as an earlier addition may have brought the next one along. Needs must not form
  // a circle: the component itself is appended only after them, so the recursion would not end.
  for (const ComponentClass* needed : type.needs()) {
    const bool isThere = std::any_of(components_.begin(), components_.end(),
                                     [&](const auto& one) { return one && needed->isInstance(*one); });
    if (!isThere) addComponent(*needed);
  }
  Ptr<Component> component = ObjectLife::append(*this, type);
  ObjectLife::arrive(*component.raw());
  return component;
}

Ptr<Component> SceneObject::addComponent(const TypeInfo& type) {
  const ComponentClass* found = ComponentClass::of(type);
  if (!found) throw InvalidArgument(type.name() + " is not registered as a component");
  return addComponent(*found);
}

Ptr<Component> SceneObject::addComponent(std::string_view typeName) {
  // The name leads to a TypeInfo and that to a ComponentClass, and a failure at either step
  // throws. component with an unknown name returns none instead.
  const TypeInfo* type = TypeRegistry::find(typeName);
  if (!type) throw InvalidArgument(concat("there is no component \"", typeName, "\""));
  return addComponent(*type);
}

Ptr<Component> SceneObject::component(const TypeInfo& type) const {
  const auto found = components(type);
  return found.empty() ? nullptr : found[0];
}

Ptr<Component> SceneObject::component(std::string_view typeName) const {
  const TypeInfo* type = TypeRegistry::find(typeName);
  return type ? component(*type) : nullptr;
}

List<Ptr<Component>> SceneObject::components(const TypeInfo& type) const {
  List<Ptr<Component>> found;
  for (const auto& one : components_) {
    if ((one || isGone()) && type.isInstance(one.raw())) found.add(one);
  }
  return found;
}

/// Components that are gone are passed over, but those of an object that is gone can still be read.
template <class Take>
bool SceneObject::takeComponents(Cast cast, const Take& take) const {
  for (const auto& one : components_) {
    if (one.raw()->isGone() && !isGone()) continue;
    // The cast gives null for a component of another type. A true from take ends the search at
    // this object and, through the callers, the whole search.
    if (void* found = cast(*one.raw()); found && take(found)) return true;
  }
  return false;
}

template <class Take>
void SceneObject::search(Cast cast, Where where, bool inactiveToo, const Take& take) const {
  // Here does not look at whether the object is active. The other two directions do, and both
  // begin with the object itself.
  if (where == Where::Here) {
    takeComponents(cast, take);
  } else if (where == Where::Children) {
    walk(*this, inactiveToo, [&](const SceneObject& object) { return object.takeComponents(cast, take); });
  } else {
    for (const Transform* one = transform_.raw(); one; one = one->parent().raw()) {
      const SceneObject& object = *one->object().raw();
      // Unlike on the way down, an object that does not count is only passed over, and the climb
      // goes on above it.
      if (counts(object, inactiveToo) && object.takeComponents(cast, take)) return;
    }
  }
}

void* SceneObject::first(Cast cast, Where where, bool inactiveToo) const {
  void* first = nullptr;
  // The assignment is also the result: a found pointer is not null, converts to true and ends the
  // search.
  search(cast, where, inactiveToo, [&](void* found) { return first = found; });
  return first;
}

std::vector<void*> SceneObject::all(Cast cast, Where where, bool inactiveToo) const {
  std::vector<void*> all;
  search(cast, where, inactiveToo, [&](void* found) {
    all.push_back(found);
    // False keeps the search going, so every match is collected.
    return false;
  });
  return all;
}

// ---- Searches through all scenes

void* SceneObject::firstInScenes(Cast cast, bool inactiveToo) {
  void* first = nullptr;
  walkScenes(SceneSet::withKept(), inactiveToo, [&](const SceneObject& object) {
    return object.takeComponents(cast, [&](void* found) { return first = found; });
  });
  return first;
}

std::vector<void*> SceneObject::allInScenes(Cast cast, bool inactiveToo) {
  std::vector<void*> all;
  walkScenes(SceneSet::withKept(), inactiveToo, [&](const SceneObject& object) {
    return object.takeComponents(cast, [&](void* found) {
      all.push_back(found);
      return false;
    });
  });
  return all;
}

Ptr<SceneObject> SceneObject::find(std::string_view nameOrPath) {
  // "/House/Door/Knob" loses its first slash; name becomes "House", which must have no parent, and
  // activeAt looks for "Door/Knob" below it. Without the leading slash, a "House" at any depth
  // will do.
  const bool fromRoot = nameOrPath.starts_with('/');
  if (fromRoot) nameOrPath.remove_prefix(1);
  const size_t slash = nameOrPath.find('/');
  const std::string_view name = nameOrPath.substr(0, slash);
  Ptr<SceneObject> found;
  walkScenes(SceneSet::withKept(), false, [&](const SceneObject& object) {
    if (object.name_ != name || (fromRoot && object.transform_->parent())) return false;
    const bool isPath = slash != std::string_view::npos;
    found = const_cast<SceneObject*>(isPath ? activeAt(object, nameOrPath.substr(slash + 1)) : &object);
    // If the rest of the path is missing below this object, the walk goes on to the next one of
    // that name.
    return found != nullptr;
  });
  return found;
}

Ptr<SceneObject> SceneObject::findByTag(std::string_view tag) {
  // Inherits the preference of findAllByTag: an inactive object comes back only if no active one
  // has the tag.
  const auto found = findAllByTag(tag);
  return found.empty() ? nullptr : found[0];
}

List<Ptr<SceneObject>> SceneObject::findAllByTag(std::string_view tag) {
  if (!processState<GivenTags>().all.contains(tag)) return {};
  List<Ptr<SceneObject>> active, inactive;
  // Both kinds are gathered in one walk. Two active and three inactive matches give the two; the
  // three are returned only when there is no active one.
  walkScenes(SceneSet::withKept(), true, [&](const SceneObject& object) {
    if (object.tag_ == tag) (object.active_ ? active : inactive).add(const_cast<SceneObject*>(&object));
    return false;
  });
  return active.empty() ? inactive : active;
}

// ---- Messages

bool SceneObject::sendMessage(const std::string& method, const Value& argument) const {
  bool isHeard = false;
  // A copy, because a called method may add or remove components. Each one is tested again just
  // before its turn, since an earlier receiver may have destroyed it.
  const auto receivers = components_;
  for (const auto& one : receivers) {
    if (!one || !one->hasMethod(method)) continue;
    // Set before the call: a method that throws has still been heard.
    isHeard = true;
    runCallback(*one, [&] { one->callMethod(method, {&argument, 1}); });
  }
  return isHeard;
}

void SceneObject::sendMessage(std::string_view objectName, const std::string& method, const std::string& text) {
  const Ptr<SceneObject> object = find(objectName);
  // find sees active objects only, so a message to an inactive one ends in the warning, just like
  // one that no component has a method for.
  if (object && object->sendMessage(method, text)) return;
  Log::warning(concat("nobody hears the message ", method, " to \"", objectName, "\""), object);
}

// ---- The end

void destroy(const Ptr<Object>& object) { ObjectLife::doom(object); }
void destroy(const Ptr<Object>& object, float seconds) { ObjectLife::doomLater(object, seconds); }
void destroyNow(const Ptr<Object>& object) { ObjectLife::endNow(object); }

// Asks only whether some component overrides the callback, even if it is inactive or gone. True is
// therefore no promise that tellAll will call anyone.
bool SceneObject::hears(Callback callback) const noexcept {
  for (const auto& one : components_) {
    if (one.raw()->overrides(callback)) return true;
  }
  return false;
}

void SceneObject::tellAll(Callback callback, const Delegate<void(Component&)>& call) const {
  // Goes through a list of its own, so a call may change the components. Whether one is there and
  // active is checked right before its call, and each call has its own guard, so an error in one
  // does not keep the others from being told.
  for (const auto& component : components<Component>()) {
    if (component && component->overrides(callback) && component->isActive()) {
      guard([&] { call(*component); }, component->object());
    }
  }
}

}  // namespace engine
