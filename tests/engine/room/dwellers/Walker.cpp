/*
 * Connects a scene component with the behaviour trees. Each frame Walker ticks its tree, the
 * tree's WalkTo task calls back walkTo for one step, and the animator hears afterwards whether the
 * position has changed.
 */
#include "engine/room/dwellers/Walker.h"

#include "engine/animation/Animator.h"
#include "engine/assets/NameHash.h"
#include "engine/base/Random.h"
#include "engine/data/Yaml.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/trees/StandardTasks.h"
#include "engine/trees/TreeRuntime.h"

namespace room {
namespace {

/// What trees count with here.
struct Numbers {
  using Number = float;
  static float now(TreeAgent&) { return static_cast<float>(Clock::time()); }
  static float random(TreeAgent&, float low, float high) { return Random::range(low, high); }
  static int random(TreeAgent&, int low, int high) { return Random::range(low, high); }
  static float toFloat(float value) { return value; }
  static float fromFloat(float value) { return value; }
};

/// Leads the walker to the object of that name.
class WalkTo : public TreeTask {
 public:
  std::string place;

  // Finds the mark anew in every update, so a mark that moves is followed and one that is gone
  // makes the task fail. The cast needs an agent that is a Walker.
  TreeStatus onUpdate() override {
    const Ptr<SceneObject> mark = SceneObject::find(place);
    if (!mark) return TreeStatus::Failure;
    const bool isThere = static_cast<Walker&>(agent()).walkTo(mark->transform()->position());
    return isThere ? TreeStatus::Success : TreeStatus::Running;
  }
};

}  // namespace

void registerWalker() {
  registerStandardTasks<Numbers>();
  TypeBuilder<WalkTo>("WalkTo").base<TreeTask>().field("place", &WalkTo::place);
  registerComponent<Walker>("Walker").field("tree", &Walker::tree).field("speed", &Walker::speed);
}

void Walker::onEnable() {
  TreeRuntime& runtime = TreeRuntime::get();
  treeKey = nameHash(tree->path());
  // The template is kept under the hash of the file's path, so a second walker with the same tree
  // finds it and reads nothing.
  if (!runtime.findTemplate(treeKey)) {
    runtime.preload(TreeTemplate::read(parseYaml(tree->bytes(), tree->path())), treeKey, false);
  }
  runtime.enable(*this);
}

void Walker::onDisable() { TreeRuntime::get().disable(*this); }

void Walker::onFrame() {
  const Vector3 before = transform()->position();
  TreeRuntime::get().tick(*this);
  // Compares positions, so turning on the spot does not count as walking.
  object()->component<Animator>()->setBool("Walking", transform()->position() != before);
}

bool Walker::walkTo(const Vector3& place) {
  const Vector3 way = place - transform()->position();
  const float step = speed * Clock::delta();
  // The last step lands exactly on the place instead of beyond it: at speed 1 and 1/60 s a step is
  // about 0.017. It also catches a way of length zero, which has no direction to look in or to
  // normalize.
  if (way.length() <= step) {
    transform()->setPosition(place);
    return true;
  }
  constexpr float kTurnsInASecond = 6;
  const Rotation ahead = Rotation::look(way);
  // Turns by a share of the angle that is left, 6 / 60 = 0.1 in a frame of 1/60 s, so the turn
  // slows down towards its end.
  transform()->setRotation(Rotation::slerp(transform()->rotation(), ahead, kTurnsInASecond * Clock::delta()));
  transform()->setPosition(transform()->position() + way.normalized() * step);
  return false;
}

}  // namespace room
