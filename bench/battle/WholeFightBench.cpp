#include <benchmark/benchmark.h>
#include <chrono>

#include "actors/data/CreatureData.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/display/ShowOptimizeSys.h"
#include "client/MapStage.h"

namespace brelm {
namespace {

/// Nobody falls, so that every frame has the same crowd.
void makeTough(SceneActor& actor) {
  actor.GetCreatureData()->SetMaxHP(100'000'000);
  actor.GetCreatureData()->SetCurrentHP(100'000'000);
}

/// The team of three, which fights by itself and changes its card, against soldiers and archers that think and shoot:
/// whole frames with head-up display and sound, without pictures. Gives the milliseconds of one.
double millisecondsAgainst(int monsters) {
  constexpr int kFrames = 900, kFramesPerCard = 150, kFury = 9001;
  MapStage map;
  map.enter();
  // Only those who are shown think, and the rules take a new limit with the next map.
  ShowOptimizeSys::Shared().MaxShowActorNum = 250;
  map.enter();
  for (int i = 0; i < monsters; ++i) {
    const Vector3 place(static_cast<float>(i % 14) - 6.5f, 0, 11 - static_cast<float>(i / 14) * 1.1f);
    makeTough(*map.create(i % 4 == 0 ? MapStage::kArcher : MapStage::kSoldier, place));
  }
  AutoBattleSys::Instance()->ChangeAutoBattleState(true);
  const auto fight = [&](int frames) {
    for (int frame = 0; frame < frames; ++frame) {
      if (frame % kFramesPerCard == 0) {
        const int card = MapStage::kSpearman + frame / kFramesPerCard % 3;
        MapStage::script(concat("classes.WrapSys.TrySwitchCard(", card, ", true)"));
        makeTough(*MapStage::hero());
        MapStage::script(concat("classes.WrapSys.AddBuffToTarget(", kFury, ", nil, ", card, ")"));
      }
      map.frame();
    }
  };
  fight(kFrames / 3);
  const auto start = std::chrono::steady_clock::now();
  fight(kFrames);
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / kFrames;
}

void WholeFight(benchmark::State& state) {
  for ([[maybe_unused]] auto round : state) {
    const double few = millisecondsAgainst(20), many = millisecondsAgainst(200);
    state.counters["ms_20"] = few;
    state.counters["ms_200"] = many;
    state.counters["faster_than_real_time"] = 1000 * MapStage::kFrame / few;
    state.counters["ratio"] = many / few;
  }
}
BENCHMARK(WholeFight)->Iterations(1);

}  // namespace

}  // namespace brelm
