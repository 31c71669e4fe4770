#include <benchmark/benchmark.h>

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
  std::vector<Ptr<Spinner>> spinners;
  Ptr<Transform> parent;
  for (int i = 0; i < kObjects; ++i) {
    const auto object = SceneObject::create("object", i % 10 ? parent : nullptr);
    if (i % 10 == 0) parent = object->transform();
    object->addComponent<Idler>();
    if (i % (kObjects / kBusy) == 0) spinners.push_back(object->addComponent<Spinner>());
  }
  Engine::frame();
  return spinners;
}

/// The floor: the same callbacks in a plain loop of virtual calls.
void plainLoop(benchmark::State& state) {
  const auto spinners = fillScene();
  std::vector<Component*> components;
  for (const auto& spinner : spinners) components.push_back(spinner.get());
  for (auto _ : state) {
    for (Component* component : components) component->onFrame();
  }
  Engine::reset();
}
BENCHMARK(plainLoop)->Name("frame/200 virtual calls in a plain loop");

void wholeFrame(benchmark::State& state) {
  const auto spinners = fillScene();
  for (auto _ : state) {
    Clock::advance(0.02);
    Engine::frame();
  }
  Engine::reset();
}
BENCHMARK(wholeFrame)->Name("frame/1000 objects, 200 with a callback");

void cloneTree(benchmark::State& state) {
  fillScene();
  const auto tree = SceneObject::find("object");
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
  const auto leaf = tree->child(8);
  for (auto _ : state) {
    tree->setPosition({1, 2, 3});
    benchmark::DoNotOptimize(leaf->position());
  }
  Engine::reset();
}
BENCHMARK(moveTree)->Name("move a parent, read a child");

}  // namespace
}  // namespace engine
