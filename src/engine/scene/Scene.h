#pragma once
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/Containers.h"
#include "engine/scene/Request.h"

namespace engine {

class SceneObject;
class Transform;

/// A group of objects that come and go together.
class Scene : public Object {
 public:
  const std::string& name() const noexcept { return name_; }
  /// Fully open: all its objects are there and awake.
  bool isOpen() const noexcept { return open_ && !isGone(); }
  /// Objects without a parent, in their order.
  List<Ptr<SceneObject>> roots() const;

  /// What another module of the layer keeps for each scene, for instance its fog and light maps. Made at first use.
  template <class T>
  T& part() {
    Ptr<Object>& held = parts_[std::type_index(typeid(T))];
    if (!held) held = make<T>();
    return static_cast<T&>(*held.raw());
  }

  /// For who builds the scene: puts a sleeping tree into it. It wakes when the scene is whole.
  void add(const Ptr<SceneObject>& root);

 private:
  friend class ObjectLife;
  friend class SceneSet;

  std::string name_;
  bool open_ = false;
  std::vector<Ptr<Transform>> roots_;
  OrderedMap<std::type_index, Ptr<Object>> parts_;
};

/// The scenes that are open. There is always an active one: new objects go there, and its light and fog are in force.
class SceneSet {
 public:
  enum class Mode { Single, Additive };
  /// Fills a new scene with sleeping trees.
  using Builder = Delegate<void(Scene&)>;
  /// Answers with the builder of the scene of that name, or with none.
  using Source = Delegate<Builder(const std::string& name)>;

  /// Scenes can be opened only when a source knows them; the first that does is taken.
  static void addSource(const Source& source);

  /// Opens the scene at the end of this frame. Single mode first destroys everything but kept objects. False, and a
  /// line in the log, when no source knows it.
  static bool open(const std::string& name, Mode mode = Mode::Single);
  /// Opens it in a later frame, in which the request is done. None when no source knows it.
  static Ptr<Request> openLater(const std::string& name, Mode mode = Mode::Single);
  /// Destroys the scene's objects at the end of this frame; the request is done in the next. None when it isn't open.
  static Ptr<Request> close(const Ptr<Scene>& scene);

  /// In the order in which they were opened.
  static List<Ptr<Scene>> all();
  /// The first open scene of that name, or none.
  static Ptr<Scene> find(const std::string& name);
  static Ptr<Scene> active();
  /// Throws InvalidArgument for a scene that isn't open.
  static void setActive(const Ptr<Scene>& scene);

  /// Takes a root object out of its scene: it outlives every change of scenes. A line in the log for an object that has
  /// a parent.
  static void keep(const Ptr<SceneObject>& root);
  /// The roots that were kept, in order.
  static List<Ptr<SceneObject>> kept();

 private:
  friend class Engine;
  friend class FrameLoop;
  friend class SceneObject;
  /// The open scenes, and last the one of the kept objects.
  static List<Ptr<Scene>> withKept();
  static void openAndClose();
  static void endAll();

  struct State;
  class OpenRequest;
  class CloseRequest;
  static void openNow(const std::string& name, const Builder& builder, Mode mode);
  static void closeNow(const Ptr<Scene>& scene);
  static void end(const List<Ptr<Scene>>& scenes);
};

}  // namespace engine
