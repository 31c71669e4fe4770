#include <benchmark/benchmark.h>

#include <chrono>

#include "actors/data/CreatureData.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/display/ShowOptimizeSys.h"
#include "client/MapStage.h"

/// A frame in which soldiers fight the hero: `ratio` is its time with 200 of them by that with 20.
namespace {

using namespace brelm;

void ThinkingMonsters(benchmark::State& state) {
  MapStage map;
  map.enter();
  // Only those who are shown think, and the rules take a new limit with the next map.
  ShowOptimizeSys::Shared().MaxShowActorNum = 250;
  map.enter();
  MapStage::hero()->GetCreatureData()->SetMaxHP(100000000);
  MapStage::hero()->GetCreatureData()->SetCurrentHP(100000000);
  int count = 0;
  List<LifePtr<SceneActor>> soldiers;
  const auto millisecondsWith = [&](int monsters) {
    for (; count < monsters; ++count) {
      const Vector3 place(static_cast<float>(count % 14) - 6.5f, 0, 11 - static_cast<float>(count / 14) * 1.1f);
      soldiers.add(map.create(MapStage::kSoldier, place));
    }
    map.run(6);
    constexpr int kFrames = 300;
    const auto start = std::chrono::steady_clock::now();
    for (int frame = 0; frame < kFrames; ++frame) map.frame();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / kFrames;
  };
  for ([[maybe_unused]] auto round : state) {
    const double few = millisecondsWith(20), many = millisecondsWith(200);
    const auto thinks = [](const SceneActor* one) {
      return one && one->behaviorComponent && one->behaviorComponent->LoadSuc();
    };
    state.counters["thinking"] = static_cast<double>(std::ranges::count_if(soldiers, thinks));
    state.counters["ms_20"] = few;
    state.counters["ms_200"] = many;
    state.counters["ratio"] = many / few;
  }
}
BENCHMARK(ThinkingMonsters)->Iterations(1);

}  // namespace
