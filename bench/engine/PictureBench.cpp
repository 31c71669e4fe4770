/*
 * Measures how long it takes to paint a picture of a populated room. The scene is filled and run
 * for a while first; during the timing no frame passes, so only the painting counts.
 */
#include <benchmark/benchmark.h>

#include "engine/data/ImageFile.h"
#include "engine/device/DeviceFacts.h"
#include "engine/picture/FramePicture.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/room/dwellers/Room.h"
#include "engine/room/dwellers/Walker.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

/// The room and the window of the layer's tests, with 30 walkers.
void paintFrame(benchmark::State& state) {
  Engine::reset();
  Clock::manual();
  DeviceFacts::current().screenWidth = 960;
  DeviceFacts::current().screenHeight = 540;
  room::open();
  FramePicture::prepare();
  // The room opens at the end of a frame.
  Engine::frame();
  const Ptr<SceneObject> walker = SceneObject::findComponent<room::Walker>()->object();
  // The clones fill a grid with x from -3 to 2 and z from -2 to 2: number 29 stands at 29 % 6 - 3
  // = 2 and 29 / 6 - 2 = 2.
  for (int i = 1; i < 30; ++i)
    walker->clone()->transform()->setPosition({static_cast<float>(i % 6) - 3, 0, static_cast<float>(i / 6) - 2});
  for (int frame = 0; frame < 330; ++frame) {
    Clock::advance(1.0 / 60);
    Engine::frame();
  }
  for (auto _ : state) benchmark::DoNotOptimize(FramePicture::take());
  // kIsRate divides the count by the elapsed time, which gives pictures per second.
  state.counters["pictures"] = benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
  Engine::reset();
}
BENCHMARK(paintFrame)
    ->Name("painting 960 by 540 with 30 models and a window")
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
