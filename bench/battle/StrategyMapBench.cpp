/*
 * Times whole frames of a dragged map at two sizes, to see whether their cost depends on the
 * number of cells. Each measurement sets the size by script, enters the map by an event, drags,
 * and leaves again, so that the next one can enter the same city's map with another size.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "battle/modes/ModesStage.h"
#include "view/camera/maps/SixStateCamera.h"

namespace {

using namespace brelm;

/// A whole frame in which a finger drags the map in a circle, across the corner of four tiles.
double microsecondsOfADrag(ModesStage& city, int cells) {
  constexpr int kFrames = 600;
  city.script(
      concat("SLGSys.size = ", cells, "; function SLGSys.GetEnterViewCenterPoint() return {x = 60, y = 60} end"));
  city.send(EEventType::UI_Msg_EnterSLGMap, box(true), box("1"));
  city.script("SLGSys.DragEndSLGScene(60, 60)");
  city.run(3);
  const auto camera = SceneObject::findComponent<SixStateCamera>();
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < kFrames; ++i) {
    // 150 frames make a full turn, so 600 go round four times, and the drags of each turn sum to
    // zero.
    const float angle = static_cast<float>(i) * 2 * kPi / 150;
    camera->DragCamera(Vector2(std::cos(angle), std::sin(angle)) * 40, 1, 0);
    city.frame();
  }
  const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
  city.script("SLGSys.Leave()");
  return time.count() / kFrames;
}

/// `ratio`, 3,000 by 3,000 cells against 100 by 100, is to be 1.5 at most.
void DraggingTheStrategyMap(benchmark::State& state) {
  ModesStage city;
  city.enterCity();
  for ([[maybe_unused]] auto round : state) {
    // The least of three attempts counts, which keeps out disturbances by other work on the
    // machine.
    double small = 1e9, large = 1e9;
    for (int attempt = 0; attempt < 3; ++attempt) {
      small = std::min(small, microsecondsOfADrag(city, 100));
      large = std::min(large, microsecondsOfADrag(city, 3000));
    }
    state.counters["us_small"] = small;
    state.counters["us_large"] = large;
    state.counters["ratio"] = large / small;
  }
}
BENCHMARK(DraggingTheStrategyMap)->Iterations(1);

}  // namespace
