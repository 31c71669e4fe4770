#pragma once
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Containers.h"
#include "engine/scene/ComponentClass.h"

namespace engine {

class Scene;
class Transform;

/// A reference to a T, or a plain pointer when T is an interface that is no Object.
template <class T>
using Found = std::conditional_t<std::is_base_of_v<Object, T>, Ptr<T>, T*>;

/// A thing in a scene: a name, a place among other things (its Transform), and components that make it what it is.
///
/// An object is either awake, in a scene, or asleep: a tree under construction or a template, which no search finds and
/// whose components get no callback until `wake`. Only the main thread makes and changes objects; another one gets an
/// InvalidOperation.
class SceneObject final : public Object {
 public:
  // ---- Birth

  /// A new object under the parent, or at the root of the active scene. Under a sleeping parent it sleeps.
  static Ptr<SceneObject> create(std::string name = "", const Ptr<Transform>& parent = nullptr);
  /// A new object outside all scenes. It lives until it is destroyed: its owner has to do that.
  static Ptr<SceneObject> createAsleep(std::string name = "");
  /// Brings a sleeping tree to life, whole: it enters the active scene (unless it has a parent), then parents before
  /// children and in the order of the components each gets `onWake` and at once `onEnable`, inside this call. What is
  /// inactive waits for its first activation.
  void wake();
  bool isAsleep() const noexcept { return asleep_; }

  /// A copy of the whole tree, named "<name>(Clone)", with local position, rotation and scale kept. Registered fields
  /// are copied; references inside the tree lead into the copy.
  Ptr<SceneObject> clone(const Ptr<Transform>& parent = nullptr) const;
  /// The same, still asleep, for who wants to change it before it wakes.
  Ptr<SceneObject> cloneAsleep() const;

  // ---- What it is

  const std::string& name() const noexcept { return name_; }
  void setName(std::string name);
  /// "Untagged" unless set.
  const std::string& tag() const noexcept { return tag_; }
  void setTag(std::string tag);
  /// 0 to 31, see Layers. Another number throws IndexOutOfRange.
  int layer() const noexcept { return layer_; }
  void setLayer(int layer);
  /// Another number for every object of the process, never 0.
  int instanceId() const noexcept { return instanceId_; }
  /// Kept for tools, without any effect.
  int hideFlags = 0;

  const Ptr<Transform>& transform() const noexcept { return transform_; }
  /// The scene of its root; none for a tree that has not entered one.
  Ptr<Scene> scene() const;

  /// The object's own switch. Setting it to what it is does nothing; otherwise `onEnable` or `onDisable` of the tree
  /// run inside the call, parents first.
  bool activeSelf() const noexcept { return activeSelf_; }
  void setActive(bool active);
  /// Whether it and all its parents are switched on, and the tree is awake.
  bool isActive() const noexcept { return active_; }
  /// Another number each time it is switched on in that sense.
  uint32_t activation() const noexcept { return activation_; }

  // ---- Components, in the order in which they were added. T may be an interface.

  template <class T>
  Ptr<T> addComponent() {
    return Ptr<T>(static_cast<T*>(addComponent(ComponentClass::of<T>()).raw()));
  }
  Ptr<Component> addComponent(const ComponentClass& type);
  /// By registered type or name. Throws InvalidArgument when it is none of a component.
  Ptr<Component> addComponent(const TypeInfo& type);
  Ptr<Component> addComponent(std::string_view typeName);

  /// The first component that is a T.
  template <class T>
  Found<T> component() const {
    return first<T>(Where::Here, true);
  }
  template <class T>
  List<Found<T>> components() const {
    return all<T>(Where::Here, true);
  }
  /// Here first, then depth first in the order of the children. Inactive objects are passed over unless asked for.
  template <class T>
  Found<T> componentInChildren(bool inactiveToo = false) const {
    return first<T>(Where::Children, inactiveToo);
  }
  template <class T>
  List<Found<T>> componentsInChildren(bool inactiveToo = false) const {
    return all<T>(Where::Children, inactiveToo);
  }
  /// Here first, then the nearest parent.
  template <class T>
  Found<T> componentInParents(bool inactiveToo = false) const {
    return first<T>(Where::Parents, inactiveToo);
  }
  template <class T>
  List<Found<T>> componentsInParents(bool inactiveToo = false) const {
    return all<T>(Where::Parents, inactiveToo);
  }
  Ptr<Component> component(const TypeInfo& type) const;
  /// None when there is no type of that name.
  Ptr<Component> component(std::string_view typeName) const;
  List<Ptr<Component>> components(const TypeInfo& type) const;

  // ---- Searches through all scenes, in the order of the hierarchy

  /// The first active object of that name; "a/b/c" is a path, from a root when it begins with "/".
  static Ptr<SceneObject> find(std::string_view nameOrPath);
  /// Inactive objects are found only when no active one has the tag.
  static Ptr<SceneObject> findByTag(std::string_view tag);
  static List<Ptr<SceneObject>> findAllByTag(std::string_view tag);
  template <class T>
  static Found<T> findComponent(bool inactiveToo = false) {
    return static_cast<T*>(firstInScenes(&castTo<T>, inactiveToo));
  }
  template <class T>
  static List<Found<T>> findComponents(bool inactiveToo = false) {
    return listOf<T>(allInScenes(&castTo<T>, inactiveToo));
  }

  // ---- Messages: calls of registered methods by name

  /// To every component here that has the method, with the text or, if it takes none, without. Tells whether one had.
  bool sendMessage(const std::string& method, const Value& argument) const;
  /// To the active object of that name; what cannot be delivered is logged.
  static void sendMessage(std::string_view objectName, const std::string& method, const std::string& text);

  // ---- Callbacks

  /// Hands every active component here that overrides the callback to `call`. An error is logged with the object, and
  /// the next component follows.
  template <class Call>
  void tell(Callback callback, const Call& call) const {
    if (hears(callback)) tellAll(callback, call);
  }

 private:
  friend class ObjectLife;
  friend class Transform;

  enum class Where { Here, Children, Parents };
  /// The component as the wanted type, or nullptr.
  using Cast = void* (*)(Component&);
  template <class T>
  static void* castTo(Component& component) {
    return dynamic_cast<T*>(&component);
  }
  template <class T>
  static List<Found<T>> listOf(const std::vector<void*>& found) {
    List<Found<T>> result;
    result.reserve(found.size());
    for (void* one : found) result.push_back(static_cast<T*>(one));
    return result;
  }
  template <class T>
  Found<T> first(Where where, bool inactiveToo) const {
    return static_cast<T*>(first(&castTo<T>, where, inactiveToo));
  }
  template <class T>
  List<Found<T>> all(Where where, bool inactiveToo) const {
    return listOf<T>(all(&castTo<T>, where, inactiveToo));
  }
  /// Hands over what the cast finds, until `take` says true.
  template <class Take>
  bool takeComponents(Cast cast, const Take& take) const;
  template <class Take>
  void search(Cast cast, Where where, bool inactiveToo, const Take& take) const;
  void* first(Cast cast, Where where, bool inactiveToo) const;
  std::vector<void*> all(Cast cast, Where where, bool inactiveToo) const;
  static void* firstInScenes(Cast cast, bool inactiveToo);
  static std::vector<void*> allInScenes(Cast cast, bool inactiveToo);

  bool hears(Callback callback) const noexcept;
  void tellAll(Callback callback, const Delegate<void(Component&)>& call) const;

  SceneObject();
  ~SceneObject() override;

  std::string name_, tag_ = "Untagged";
  int layer_ = 0;
  int instanceId_ = 0;
  bool activeSelf_ = true;
  bool active_ = false;
  bool asleep_ = true;
  bool ending_ = false;
  uint32_t activation_ = 0;
  Ptr<Transform> transform_;
  std::vector<Ptr<Component>> components_;
  /// Only of roots.
  Ptr<Scene> scene_;
  /// All objects of the process, so that a reset finds those that nobody would free.
  SceneObject* previous_ = nullptr;
  SceneObject* next_ = nullptr;
};

/// Ends the life of a scene object with its tree, of one component, or of any other object such as an asset.
///
/// From the call on it is none in every test, no search finds it, it gets no frame callback and its routines end; but
/// who still holds it can read it, and it keeps its place among its parent's children, until the end of the frame. Then
/// `onDisable` and `onDestroy` run. Destroying none does nothing.
void destroy(const Ptr<Object>& object);
/// The same after some seconds of game time.
void destroy(const Ptr<Object>& object, float seconds);
/// The callbacks and the end come inside the call, also when the object calls this from a callback of its own.
void destroyNow(const Ptr<Object>& object);

}  // namespace engine
