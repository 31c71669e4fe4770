/*
 * Finds what animated models add to a frame. A scene of plain objects is timed without models,
 * then models that share one controller are added and the same number of frames is timed again.
 * The difference, divided by the number of models, is the cost of one. The clock is manual, so
 * each frame advances the animation by the same step however long it takes.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/assets/AssetStore.h"
#include "engine/render/Render.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

constexpr int kObjects = 1000, kModels = 100, kBones = 15, kFrames = 2000;

// Stands for an ordinary callback, so that the frame without models isn't an empty one.
class Ticker : public Component {
 public:
  void onFrame() override { seconds += Clock::delta(); }
  float seconds = 0;
};

/// Every fifth object has a callback, as in a busy scene.
void fillScene() {
  Engine::reset();
  Clock::manual();
  registerScene();
  registerAssets();
  registerRender();
  registerAnimation();
  FrameLoop::setDrawing(false);
  for (int i = 0; i < kObjects; ++i) {
    const auto object = SceneObject::create("object");
    if (i % 5 == 0) object->addComponent<Ticker>();
  }
}

/// Runs, with a chain of bones that all turn.
Ptr<AnimatorController> soldier() {
  const auto clip = make<AnimationClip>();
  std::string path;
  for (int i = 0; i < kBones; ++i) {
    // The path grows by one step for each bone: "bone", "bone/bone" and so on. It has to match the
    // nested objects of that name which `addModels` creates, bone by bone.
    path += i ? "/bone" : "bone";
    MotionTrack<Rotation>& track = clip->bones[path].rotation;
    for (int key = 0; key <= 10; ++key) {
      // The angles run 0, 10, 20, 30, 40 and start again at key 5. Key 10 is back at 0 like key 0,
      // so the loop closes without a jump after one second.
      track.add(static_cast<float>(key) / 10, Rotation::euler(static_cast<float>(key % 5 * 10), 0, 0));
    }
  }
  clip->move = MotionTrack<Vector3>({0, 0, 1});
  clip->loops = true;
  const auto controller = make<AnimatorController>();
  controller->states["run"].clip = clip;
  return controller;
}

void addModels() {
  const Ptr<AnimatorController> controller = soldier();
  for (int i = 0; i < kModels; ++i) {
    const auto model = SceneObject::create("model");
    model->addComponent<SkinnedRenderer>();
    Ptr<Transform> parent = model->transform();
    // Each bone becomes the parent of the next, which gives a chain 15 deep rather than 15
    // siblings.
    for (int bone = 0; bone < kBones; ++bone) parent = SceneObject::create("bone", parent)->transform();
    const auto animator = model->addComponent<Animator>();
    animator->cullingMode = CullingMode::CullUpdateTransforms;
    animator->setController(controller);
  }
}

double secondsOfFrame() {
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < kFrames; ++i) {
    Clock::advance(0.016);
    Engine::frame();
  }
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / kFrames;
}

void animatedFrame(benchmark::State& state) {
  fillScene();
  // Has to come before `addModels`, since the models stay in the scene from then on.
  const double without = secondsOfFrame();
  addModels();
  double with = 0;
  // Each iteration overwrites the last, so the counters show the final one, itself a mean of 2,000
  // frames.
  for (auto _ : state) with = secondsOfFrame();
  state.counters["us a frame"] = with * 1e6;
  state.counters["times a frame without them"] = with / without;
  state.counters["us a model"] = (with - without) / kModels * 1e6;
  Engine::reset();
}
BENCHMARK(animatedFrame)->Name("animation/1000 objects and 100 models of 15 bones")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
