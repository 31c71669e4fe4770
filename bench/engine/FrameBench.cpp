/*
 * Times the scene's basic operations: a whole frame, cloning and destroying a tree, finding a
 * component, and moving a parent whose child is then read. Each benchmark builds the same scene
 * with `fillScene` and resets the engine at the end, so none inherits the objects of another. The
 * spinners that `fillScene` returns serve the whole-frame benchmark as its plain loop.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

constexpr int kObjects = 1000, kBusy = 200;

/// What a typical per-frame callback does: reads the clock and moves its object.
class Spinner : public Component {
 public:
  void onFrame() override { angle += 90 * Clock::delta(); }
  float angle = 0;
};
class Idler : public Component {};

/// Objects in trees of ten, every fifth of them busy.
std::vector<Ptr<Spinner>> fillScene() {
  Engine::reset();
  Clock::manual();
  registerScene();
  registerComponent<Spinner>("Spinner").field("angle", &Spinner::angle);
  registerComponent<Idler>("Idler");
  std::vector<Ptr<Spinner>> spinners;
  Ptr<Transform> parent;
  for (int i = 0; i < kObjects; ++i) {
    // Every tenth object is a root, and the nine after it hang directly below it, so the trees are
    // flat.
    const auto object = SceneObject::create("object", i % 10 ? parent : nullptr);
    if (i % 10 == 0) parent = object->transform();
    object->addComponent<Idler>();
    // 1000 / 200 = 5, so in each tree the root and its fifth child get a spinner.
    if (i % (kObjects / kBusy) == 0) spinners.push_back(object->addComponent<Spinner>());
  }
  // Whatever the first frame has to do for new objects is done here, outside the measurements.
  Engine::frame();
  return spinners;
}

template <class Work>
double secondsOf(int64_t times, Work work) {
  const auto start = std::chrono::steady_clock::now();
  for (int64_t i = 0; i < times; ++i) work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// A whole frame, and how many times as long it takes as the same callbacks in a plain loop of virtual calls.
void wholeFrame(benchmark::State& state) {
  const auto spinners = fillScene();
  const auto frame = [] {
    Clock::advance(0.02);
    Engine::frame();
  };
  for (auto _ : state) frame();

  std::vector<Component*> components;
  for (const auto& spinner : spinners) components.push_back(spinner.get());
  // The loop makes the same calls as the frame and as many rounds as the benchmark had iterations.
  // The frames are then timed once more with the same helper, so that both sides of the quotient
  // are measured alike.
  const double plain = secondsOf(state.iterations(), [&] {
    for (Component* component : components) component->onFrame();
  });
  state.counters["times a plain loop"] = secondsOf(state.iterations(), frame) / plain;
  Engine::reset();
}
BENCHMARK(wholeFrame)->Name("frame/1000 objects, 200 with a callback");

void cloneTree(benchmark::State& state) {
  fillScene();
  const auto tree = SceneObject::find("object");
  // The copy is destroyed at once, or the scene would grow with each iteration.
  for (auto _ : state) destroyNow(tree->clone());
  Engine::reset();
}
BENCHMARK(cloneTree)->Name("clone and destroy a tree of 10 objects");

void findComponent(benchmark::State& state) {
  fillScene();
  const auto tree = SceneObject::find("object");
  for (auto _ : state) benchmark::DoNotOptimize(tree->component<Spinner>());
  Engine::reset();
}
BENCHMARK(findComponent)->Name("find a component");

void moveTree(benchmark::State& state) {
  fillScene();
  const auto tree = SceneObject::find("object")->transform();
  // The last of a root's nine children.
  const auto leaf = tree->child(8);
  for (auto _ : state) {
    // Reading the child after each move brings in any work that the move itself puts off.
    tree->setPosition({1, 2, 3});
    benchmark::DoNotOptimize(leaf->position());
  }
  Engine::reset();
}
BENCHMARK(moveTree)->Name("move a parent, read a child");

}  // namespace
}  // namespace engine
