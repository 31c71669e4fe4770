#pragma once
#include <vector>

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {

/// How objects come to life and end, in the order that components rely on. Inner part of this folder: everybody else
/// uses SceneObject, Component and Transform, which lead here.
///
/// Each change first sets the state of a whole tree and then calls the components, parents first. A callback may change
/// anything, the tree itself included; each call therefore looks anew whether it is still due.
class ObjectLife {
 public:
  using Tree = std::vector<Ptr<SceneObject>>;

  /// Throws InvalidOperation on any thread but the main one.
  static void checkThread();

  static Ptr<SceneObject> newObject(std::string name);
  /// Without the components that the class needs, and without callbacks.
  static Ptr<Component> append(SceneObject& object, const ComponentClass& type);
  /// `onWake` and `onEnable`, as far as they are due.
  static void arrive(Component& component);

  /// Puts a tree below the parent or, with none, among the roots of the scene that it is in.
  static void link(Transform& child, Transform* parent);
  static void enter(SceneObject& root, Scene& scene);
  /// The places in the tree are those that its scene begins with.
  static void settle(SceneObject& root);
  static int siblingIndex(const Transform& transform);
  static void setSiblingIndex(Transform& transform, int index);

  /// Wakes sleeping trees together.
  static void wake(const Tree& tops);
  /// Puts a tree to sleep again.
  static void sleep(SceneObject& top);
  /// Switches the tree on or off if its parents want it otherwise than it is.
  static void updateActive(SceneObject& object);
  static void updateEnabled(Component& component);

  /// None in every test from now on; the end comes with `endDoomed`.
  static void doom(const Ptr<Object>& object);
  static void doomLater(const Ptr<Object>& object, float seconds);
  static void endDoomed();
  static void endNow(const Ptr<Object>& object);
  /// Ends the components of inactive objects, all but the one.
  static void strip(const Tree& objects, const Component& kept);

 private:
  struct State;
  /// The objects for which `enters` says yes, parents first; below a no it looks no further.
  template <class Enters>
  static void collect(SceneObject& top, Tree& tree, Enters enters);
  static Tree wholeTree(SceneObject& top);
  template <class Call>
  static void forComponents(const Tree& tree, Call call);
  static std::vector<Ptr<Transform>>* siblings(const Transform& transform);
  static void switchOn(const Tree& tops);
  static void switchOff(SceneObject& top);
  static void leave(Component& component);
  static void end(SceneObject& top);
  static void end(Component& component);
  static void tellEnd(Component& component);
  static void takeApart(SceneObject& object);
  static void takeApart(Component& component);
  static void forget(SceneObject& object);
  friend class SceneObject;
};

/// Runs a callback of the component; an error that leaves it is logged with the object, or with the component when it
/// has none anymore.
template <class F>
void runCallback(Component& component, F&& callback) {
  try {
    callback();
  } catch (...) {
    const Ptr<SceneObject>& object = component.object();
    Log::exception(currentError(), object ? Ptr<Object>(object) : Ptr<Object>(&component));
  }
}

}  // namespace engine
