#include <benchmark/benchmark.h>
#include <chrono>

#include "actors/data/CreatureData.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/display/ShowOptimizeSys.h"
#include "client/MapStage.h"
#include "engine/data/ImageFile.h"

namespace brelm {
namespace {

/// Nobody falls, so that every frame has the same crowd.
void makeTough(SceneActor& actor) {
  actor.GetCreatureData()->SetMaxHP(100'000'000);
  actor.GetCreatureData()->SetCurrentHP(100'000'000);
}

/// The team of three, which fights by itself and changes its card, against soldiers and archers that think and shoot:
/// whole frames with head-up display and sound.
struct Times {
  double frame = 0, picture = 0;
};
Times millisecondsAgainst(int monsters) {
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
  const auto fight = [&](int frames, const auto& look) {
    for (int frame = 0; frame < frames; ++frame) {
      if (frame % kFramesPerCard == 0) {
        const int card = MapStage::kSpearman + frame / kFramesPerCard % 3;
        MapStage::script(concat("classes.WrapSys.TrySwitchCard(", card, ", true)"));
        makeTough(*MapStage::hero());
        MapStage::script(concat("classes.WrapSys.AddBuffToTarget(", kFury, ", nil, ", card, ")"));
      }
      map.frame();
      look();
    }
  };
  const auto lookAway = [] {};
  const auto timeOf = [](auto work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
  };
  fight(kFrames / 3, lookAway);
  Times times{.frame = timeOf([&] { fight(kFrames, lookAway); }) / kFrames};
  constexpr int kPictures = 60;
  FramePicture::prepare();
  fight(kPictures,
        [&] { times.picture += timeOf([] { benchmark::DoNotOptimize(FramePicture::take()); }) / kPictures; });
  return times;
}

/// A picture is to take less than the whole of the 33 ms that a player's frame has; frames go on beside it.
void WholeFight(benchmark::State& state) {
  constexpr double kFrameOfAPlayer = 1000 * MapStage::kFrame;
  for ([[maybe_unused]] auto round : state) {
    const Times few = millisecondsAgainst(20), many = millisecondsAgainst(200);
    state.counters["ms_20"] = few.frame;
    state.counters["ms_200"] = many.frame;
    state.counters["faster_than_real_time"] = kFrameOfAPlayer / few.frame;
    state.counters["ratio"] = many.frame / few.frame;
    state.counters["picture_20"] = few.picture / kFrameOfAPlayer;
    state.counters["picture_200"] = many.picture / kFrameOfAPlayer;
  }
}
BENCHMARK(WholeFight)->Iterations(1);

}  // namespace

}  // namespace brelm
