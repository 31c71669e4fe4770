#include "engine/scene/ObjectLife.h"

#include <algorithm>

#include "engine/base/ProcessState.h"
#include "engine/base/Threads.h"
#include "engine/scene/Clock.h"
#include "engine/scene/EndsEvenUnwoken.h"
#include "engine/scene/FramePasses.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/scene/Scene.h"

namespace engine {

struct ObjectLife::State {
  struct Later {
    Ptr<Object> object;
    double time;
  };

  SceneObject* newest = nullptr;
  int lastId = 0;
  uint64_t lastCreation = 0;
  std::vector<Ptr<Object>> doomed;
  std::vector<Later> later;

  // Objects and their components hold each other. Whatever still lives at a reset goes without callbacks.
  ~State() {
    while (newest) {
      const Ptr<SceneObject> held(newest);
      newest = held->next_;
      if (newest) newest->previous_ = nullptr;
      held->next_ = nullptr;
      takeApart(*held);
    }
  }
};

void ObjectLife::checkThread() {
  if (!MainThread::isCurrent()) throw InvalidOperation("scene objects belong to the main thread");
}

// ---- Making

Ptr<SceneObject> ObjectLife::newObject(std::string name) {
  checkThread();
  auto& state = processState<State>();
  Ptr<SceneObject> object(new SceneObject);
  object->name_ = std::move(name);
  object->instanceId_ = ++state.lastId;
  object->next_ = state.newest;
  if (state.newest) state.newest->previous_ = object.raw();
  state.newest = object.raw();
  object->transform_ = static_cast<Transform*>(append(*object, ComponentClass::of<Transform>()).raw());
  object->transform_->transform_ = object->transform_;
  return object;
}

void ObjectLife::forget(SceneObject& object) {
  auto& newest = processState<State>().newest;
  if (!object.previous_ && newest != &object) return;
  (object.previous_ ? object.previous_->next_ : newest) = object.next_;
  if (object.next_) object.next_->previous_ = object.previous_;
  object.previous_ = object.next_ = nullptr;
}

Ptr<Component> ObjectLife::append(SceneObject& object, const ComponentClass& type) {
  Ptr<Component> component = type.create();
  component->object_ = &object;
  component->transform_ = object.transform_;
  component->class_ = &type;
  component->creation_ = ++processState<State>().lastCreation;
  if (object.isGone()) component->markGone();
  object.components_.push_back(component);
  return component;
}

// ---- The tree

namespace {

void removeFrom(std::vector<Ptr<Transform>>* list, const Transform& transform) {
  if (list) std::erase_if(*list, [&](const auto& one) { return one.raw() == &transform; });
}

}  // namespace

std::vector<Ptr<Transform>>* ObjectLife::siblings(const Transform& transform) {
  if (transform.parent_.raw()) return &transform.parent_.raw()->children_;
  Scene* scene = transform.object()->scene_.raw();
  return scene ? &scene->roots_ : nullptr;
}

void ObjectLife::link(Transform& child, Transform* parent) {
  checkThread();
  SceneObject& object = *child.object();
  if (child.parent_.raw() == parent) return;
  if (object.ending_) throw InvalidOperation(concat("\"", object.name(), "\" is being destroyed and cannot move"));
  if (parent && parent->isChildOf(&child)) {
    throw InvalidArgument(concat("\"", object.name(), "\" cannot go below itself"));
  }
  if (parent && parent->object()->isAsleep() && !object.isAsleep()) {
    throw InvalidArgument(concat("\"", object.name(), "\" is awake and cannot go into a sleeping tree"));
  }
  // What is destroyed stays so when it leaves the tree that it was destroyed with.
  if (object.isGone()) processState<State>().doomed.emplace_back(&object);
  const Ptr<Scene> scene = object.scene();
  const Ptr<Transform> held(&child);
  removeFrom(siblings(child), child);
  object.scene_ = nullptr;
  child.parent_ = parent;
  if (parent) {
    parent->children_.push_back(held);
  } else if (scene.raw() && !object.asleep_) {
    enter(object, *scene.raw());
  }
}

void ObjectLife::enter(SceneObject& root, Scene& scene) {
  removeFrom(siblings(*root.transform_), *root.transform_);
  root.scene_ = &scene;
  scene.roots_.push_back(root.transform_);
}

void ObjectLife::settle(SceneObject& root) {
  for (const auto& object : wholeTree(root)) object->transform_->openingVersion_ = object->transform_->version();
}

int ObjectLife::siblingIndex(const Transform& transform) {
  const auto* list = siblings(transform);
  if (!list) return 0;
  const auto found = std::find_if(list->begin(), list->end(), [&](const auto& one) { return one.raw() == &transform; });
  return static_cast<int>(found - list->begin());
}

void ObjectLife::setSiblingIndex(Transform& transform, int index) {
  checkThread();
  auto* list = siblings(transform);
  if (!list) return;
  const auto from = list->begin() + siblingIndex(transform);
  const auto to = list->begin() + std::clamp(index, 0, static_cast<int>(list->size()) - 1);
  if (from < to) {
    std::rotate(from, from + 1, to + 1);
  } else {
    std::rotate(to, from, from + 1);
  }
}

template <class Enters>
void ObjectLife::collect(SceneObject& top, Tree& tree, Enters enters) {
  if (!enters(top)) return;
  tree.push_back(&top);
  for (const Ptr<Transform>& child : top.transform_.raw()->children_) {
    collect(*child.raw()->object_.raw(), tree, enters);
  }
}

ObjectLife::Tree ObjectLife::wholeTree(SceneObject& top) {
  Tree tree;
  collect(top, tree, [](SceneObject&) { return true; });
  return tree;
}

/// Calls with every component but the transforms, which have no callbacks. They may come and go meanwhile: what comes
/// has its callbacks by itself, and what has gone takes none.
template <class Call>
void ObjectLife::forComponents(const Tree& tree, Call call) {
  for (const auto& object : tree) {
    const std::vector<Ptr<Component>> components = object.raw()->components_;
    for (size_t i = 1; i < components.size(); ++i) call(*components[i].raw());
  }
}

// ---- On and off

void ObjectLife::wake(const Tree& tops) {
  checkThread();
  for (const auto& top : tops) {
    const Transform* parent = top->transform()->parent().raw();
    if (top->ending_) throw InvalidOperation(concat("\"", top->name(), "\" is being destroyed and cannot wake"));
    if (parent && parent->object()->isAsleep()) {
      throw InvalidOperation(concat("\"", top->name(), "\" cannot wake before the tree that it belongs to"));
    }
  }
  for (const auto& top : tops) {
    for (const auto& object : wholeTree(*top)) object->asleep_ = false;
    if (!top->transform()->parent().raw() && !top->scene_.raw()) enter(*top, *SceneSet::active());
  }
  switchOn(tops);
}

void ObjectLife::sleep(SceneObject& top) {
  const Tree tree = wholeTree(top);
  for (const auto& object : tree) object.raw()->asleep_ = true;
  switchOff(top);
  // When the callback that does this is itself part of switching a larger tree off, some were off but not told yet.
  forComponents(tree, leave);
}

void ObjectLife::switchOn(const Tree& tops) {
  Tree tree;
  for (const auto& top : tops) {
    const Transform* parent = top.raw()->transform_.raw()->parent_.raw();
    if (parent && !parent->object()->isActive()) continue;
    collect(*top.raw(), tree,
            [](SceneObject& object) { return object.active_ = object.activeSelf_ && !object.asleep_; });
  }
  for (const auto& object : tree) ++object.raw()->activation_;
  forComponents(tree, arrive);
}

void ObjectLife::switchOff(SceneObject& top) {
  Tree tree;
  collect(top, tree, [](SceneObject& object) { return std::exchange(object.active_, false); });
  forComponents(tree, [](Component& component) { RoutineRunner::stopAll(component); });
  forComponents(tree, leave);
}

void ObjectLife::updateActive(SceneObject& object) {
  checkThread();
  const Ptr<SceneObject> held(&object);
  const Transform* parent = object.transform_->parent_.raw();
  const bool wanted = object.activeSelf_ && !object.asleep_ && (!parent || parent->object()->isActive());
  if (wanted == object.active_) return;
  if (wanted) {
    switchOn({held});
  } else {
    switchOff(object);
  }
}

void ObjectLife::updateEnabled(Component& component) {
  checkThread();
  const Ptr<Component> held(&component);
  if (component.enabled_) {
    arrive(component);
  } else {
    leave(component);
  }
}

void ObjectLife::arrive(Component& component) {
  const SceneObject* object = component.object_.raw();
  if (!object || !object->active_ || component.isGone()) return;
  if (!std::exchange(component.woken_, true)) runCallback(component, [&] { component.onWake(); });
  if (component.running_ || !component.isActive()) return;
  component.running_ = true;
  runCallback(component, [&] { component.onEnable(); });
  if (component.isActive()) FramePasses::join(component);
}

void ObjectLife::leave(Component& component) {
  if (!component.running_ || component.isActive()) return;
  component.running_ = false;
  FramePasses::leave(component);
  runCallback(component, [&] { component.onDisable(); });
}

// ---- The end

namespace {

bool endsEvenUnwoken(const Component& component) {
  return !component.isDead() && dynamic_cast<const EndsEvenUnwoken*>(&component);
}

/// A transform cannot end alone.
bool isTransform(const Ptr<Object>& object) {
  const auto* transform = dynamic_cast<Transform*>(object.raw());
  if (transform) Log::error("a transform goes only with its object", transform->object());
  return transform;
}

}  // namespace

void ObjectLife::doom(const Ptr<Object>& object) {
  checkThread();
  if (!object || isTransform(object)) return;
  processState<State>().doomed.push_back(object);
  if (auto* top = dynamic_cast<SceneObject*>(object.raw())) {
    const Tree tree = wholeTree(*top);
    for (const auto& one : tree) {
      one.raw()->markGone();
      for (const auto& component : one.raw()->components_) component.raw()->markGone();
    }
    forComponents(tree, [](Component& component) { RoutineRunner::stopAll(component); });
  } else {
    object.raw()->markGone();
    if (auto* component = dynamic_cast<Component*>(object.raw())) RoutineRunner::stopAll(*component);
  }
}

void ObjectLife::doomLater(const Ptr<Object>& object, float seconds) {
  checkThread();
  if (object) processState<State>().later.push_back({object, Clock::time() + static_cast<double>(seconds)});
}

void ObjectLife::endDoomed() {
  auto& state = processState<State>();
  const auto due = std::stable_partition(state.later.begin(), state.later.end(),
                                         [](const State::Later& entry) { return entry.time > Clock::time(); });
  const std::vector<State::Later> doomedNow(due, state.later.end());
  state.later.erase(due, state.later.end());
  for (const State::Later& entry : doomedNow) doom(entry.object);
  while (!state.doomed.empty()) {
    std::vector<Ptr<Object>> batch;
    batch.swap(state.doomed);
    for (const auto& object : batch) endNow(object);
  }
}

void ObjectLife::endNow(const Ptr<Object>& object) {
  checkThread();
  if (!object.raw() || object.raw()->isDead() || isTransform(object)) return;
  if (auto* top = dynamic_cast<SceneObject*>(object.raw())) {
    end(*top);
  } else if (auto* component = dynamic_cast<Component*>(object.raw())) {
    end(*component);
  } else {
    object.raw()->markDead();
  }
}

// The tree falls asleep first, so that no callback can bring anything in it to life again.
void ObjectLife::end(SceneObject& top) {
  const Tree tree = wholeTree(top);
  for (const auto& object : tree) object.raw()->ending_ = true;
  sleep(top);
  forComponents(tree, tellEnd);
  if (top.isDead()) return;
  removeFrom(siblings(*top.transform_.raw()), *top.transform_.raw());
  for (const auto& object : wholeTree(top)) {
    forget(*object.raw());
    takeApart(*object.raw());
  }
}

void ObjectLife::end(Component& component) {
  const Ptr<Component> held(&component);
  RoutineRunner::stopAll(component);
  // Its last callbacks cannot bring it to life again.
  component.markGone();
  leave(component);
  tellEnd(component);
  if (component.isDead()) return;
  const Ptr<SceneObject> object = component.object_;
  takeApart(component);
  if (object.raw()) std::erase_if(object.raw()->components_, [&](const auto& one) { return one.raw() == &component; });
}

void ObjectLife::tellEnd(Component& component) {
  if (std::exchange(component.woken_, false) || endsEvenUnwoken(component))
    runCallback(component, [&] { component.onDestroy(); });
}

void ObjectLife::strip(const Tree& objects, const Component& kept) {
  forComponents(objects, leave);
  forComponents(objects, tellEnd);
  for (const auto& object : objects) {
    if (object.raw()->isDead()) continue;
    auto& components = object.raw()->components_;
    const auto ended = std::stable_partition(components.begin() + 1, components.end(),
                                             [&](const auto& one) { return one.raw() == &kept; });
    const std::vector<Ptr<Component>> held(ended, components.end());
    components.erase(ended, components.end());
    for (const auto& one : held) takeApart(*one.raw());
  }
}

void ObjectLife::takeApart(SceneObject& object) {
  object.markDead();
  Transform& transform = *object.transform_.raw();
  const Ptr<Transform> parent = std::exchange(transform.parent_, nullptr);
  const std::vector<Ptr<Transform>> children = std::exchange(transform.children_, {});
  const std::vector<Ptr<Component>> components = std::exchange(object.components_, {});
  for (const auto& component : components) takeApart(*component.raw());
  object.transform_ = nullptr;
  object.scene_ = nullptr;
}

void ObjectLife::takeApart(Component& component) {
  component.markDead();
  component.object_ = nullptr;
  component.transform_ = nullptr;
}

}  // namespace engine
