/*
 * Keeps the set of open scenes and carries out changes to it. open and close only note what is
 * wanted, and openAndClose does it later, closings first; openLater leaves it to a request. All
 * ways meet in openNow and closeNow, which share the State of the process. That state has an
 * active scene from its construction on, and closing the last scene puts an empty one in its
 * place. Kept objects live in a scene of their own outside the open ones.
 */
#include "engine/scene/Scene.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/scene/ObjectLife.h"

namespace engine {

// ---- Scene

List<Ptr<SceneObject>> Scene::roots() const {
  List<Ptr<SceneObject>> roots;
  // Gives a new list, so the caller may move or destroy objects while going through it.
  for (const auto& root : roots_) roots.add(root.raw()->object());
  return roots;
}

void Scene::add(const Ptr<SceneObject>& root) {
  if (!root->isAsleep() || root->transform()->parent()) {
    throw InvalidArgument(concat("\"", root->name(), "\" is no sleeping tree and cannot be put into a new scene"));
  }
  ObjectLife::enter(*root, *this);
}

// ---- SceneSet

struct SceneSet::State {
  struct Opening {
    std::string name;
    Builder builder;
    Mode mode;
  };

  List<Ptr<Scene>> open;
  Ptr<Scene> active;
  // Not in the open list, so a Single opening, which ends what all() returns, leaves it alone.
  Ptr<Scene> kept = make<Scene>();
  List<Source> sources;
  std::vector<Opening> opening;
  std::vector<Ptr<Scene>> closing;

  State() { addEmpty(); }
  /// There must always be a scene for new objects.
  void addEmpty() {
    active = make<Scene>();
    active->open_ = true;
    open.add(active);
  }
  Builder builderOf(const std::string& name) const {
    for (const Source& source : sources) {
      // Sources are asked in the order in which they were added, so an earlier one hides a later
      // one that knows the same name.
      if (Builder builder = source(name)) return builder;
    }
    return nullptr;
  }
};

/// A scene on its way in.
class SceneSet::OpenRequest : public Request {
 public:
  OpenRequest(std::string name, Builder builder, Mode mode)
      : Request(Kind::Scene), name_(std::move(name)), builder_(std::move(builder)), mode_(mode) {
    begin();
  }

 private:
  bool poll() override {
    finish();
    return true;
  }
  void finish() override { openNow(name_, builder_, mode_); }
  // progress shows 0.9 until the request is done, and 1 from then on.
  float workDone() const override { return 0.9f; }

  std::string name_;
  Builder builder_;
  Mode mode_;
};

/// A scene on its way out; its objects go at the end of the frame in which it was asked for.
class SceneSet::CloseRequest : public Request {
 public:
  explicit CloseRequest(Ptr<Scene> scene) : Request(Kind::Scene), scene_(std::move(scene)) { begin(); }

 private:
  // Only watches: as a rule the entry in closing brings the scene to its end. finish closes it
  // directly for those who cannot wait.
  bool poll() override { return scene_.raw()->isDead(); }
  void finish() override { closeNow(scene_); }

  Ptr<Scene> scene_;
};

void SceneSet::addSource(const Source& source) { processState<State>().sources.add(source); }

bool SceneSet::open(const std::string& name, Mode mode) {
  auto& state = processState<State>();
  Builder builder = state.builderOf(name);
  if (!builder) {
    Log::error(concat("the scene \"", name, "\" is neither built in nor in an open bundle"));
    return false;
  }
  // The builder found now is stored, and the sources are not asked again when the scene is opened.
  state.opening.push_back({name, std::move(builder), mode});
  return true;
}

Ptr<Request> SceneSet::openLater(const std::string& name, Mode mode) {
  Builder builder = processState<State>().builderOf(name);
  return builder ? Ptr<Request>(make<OpenRequest>(name, std::move(builder), mode)) : nullptr;
}

Ptr<Request> SceneSet::close(const Ptr<Scene>& scene) {
  auto& state = processState<State>();
  if (!scene || !state.open.contains(scene)) return nullptr;
  state.closing.push_back(scene);
  return make<CloseRequest>(scene);
}

List<Ptr<Scene>> SceneSet::all() { return processState<State>().open; }
Ptr<Scene> SceneSet::find(const std::string& name) {
  for (const auto& scene : processState<State>().open) {
    if (scene->name() == name) return scene;
  }
  return nullptr;
}
Ptr<Scene> SceneSet::active() { return processState<State>().active; }
void SceneSet::setActive(const Ptr<Scene>& scene) {
  auto& state = processState<State>();
  if (!state.open.contains(scene)) throw InvalidArgument("only an open scene can be the active one");
  state.active = scene;
}

void SceneSet::keep(const Ptr<SceneObject>& root) {
  if (root->transform()->parent()) {
    Log::warning(concat("\"", root->name(), "\" has a parent and is not kept"), root);
  } else {
    ObjectLife::enter(*root, *processState<State>().kept);
  }
}
List<Ptr<SceneObject>> SceneSet::kept() { return processState<State>().kept->roots(); }

List<Ptr<Scene>> SceneSet::withKept() {
  auto& state = processState<State>();
  List<Ptr<Scene>> scenes = state.open;
  scenes.add(state.kept);
  return scenes;
}

void SceneSet::openNow(const std::string& name, const Builder& builder, Mode mode) {
  auto& state = processState<State>();
  const Ptr<Scene> scene = make<Scene>();
  scene->name_ = name;
  if (mode == Mode::Single) {
    // The old scenes end while one of them may still be the active one, so what their objects
    // leave behind there is destroyed with them. Only then does the new scene take over.
    end(all());
    state.open.clear();
    state.active = scene;
  }
  state.open.add(scene);
  // A builder that throws does not stop the opening: the trees it had added by then are settled
  // and woken.
  guard([&] { builder(*scene.raw()); }, scene);
  const List<Ptr<SceneObject>> roots = scene->roots();
  // Every tree is settled before the first one wakes, so that waking starts from a whole scene.
  for (const auto& root : roots) ObjectLife::settle(*root);
  guard([&] { ObjectLife::wake(roots); }, scene);
  // Set last: isOpen is still false while the objects wake.
  scene->open_ = true;
}

void SceneSet::closeNow(const Ptr<Scene>& scene) {
  auto& state = processState<State>();
  // A scene can come here twice, for instance when its request was completed early and the entry
  // in closing follows.
  if (scene.raw()->isDead()) return;
  end({scene});
  state.open.remove(scene);
  // The order matters. If the last scene goes, addEmpty already makes the new one active and the
  // next line has nothing to do. If A goes while B stays and A was active, B moves up as open[0].
  if (state.open.empty()) state.addEmpty();
  if (state.active.raw() == scene.raw()) state.active = state.open[0];
}

// What goes may leave something new behind, in whichever scene is the active one.
void SceneSet::end(const List<Ptr<Scene>>& scenes) {
  const auto isEmpty = [](const Ptr<Scene>& scene) { return scene.raw()->roots_.empty(); };
  // With scenes A and B, the end of an object in B may create one in A, which was empty by then;
  // the outer loop therefore goes round until all are empty at once. The first root is fetched
  // anew each time, since a destruction can change the list. Objects that create another at every
  // end would keep this from finishing.
  while (!std::all_of(scenes.begin(), scenes.end(), isEmpty)) {
    for (const auto& scene : scenes) {
      while (!isEmpty(scene)) destroyNow(scene.raw()->roots_.front().raw()->object());
    }
  }
  for (const auto& scene : scenes) scene.raw()->markDead();
}

void SceneSet::openAndClose() {
  auto& state = processState<State>();
  // The lists are taken out first. What is asked for while scenes close goes into a fresh closing
  // list and waits for the next call, but an opening asked for then is still carried out below.
  for (const auto& scene : std::exchange(state.closing, {})) closeNow(scene);
  for (const auto& one : std::exchange(state.opening, {})) openNow(one.name, one.builder, one.mode);
}

void SceneSet::endAll() { end(withKept()); }

}  // namespace engine
