#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/ui/widgets/UiPanel.h"
#include "ui/hud/HudStage.h"

namespace brelm {
namespace {

/// The head-up display's frame, with the rebuilding of its panels, under a moving camera, over a crowd in which
/// everybody has his item. `ratio` is the time with 200 actors by that with 20, and is to stay below 12. The argument
/// is the monster: soldiers share a panel, bosses have one each and are sorted.
void HudFrame(benchmark::State& state) {
  HudStage player;
  // No cap on the bars of soldiers.
  player.addRows("ResConstantList", "- {ID: 2181321, value: 0}");
  player.sitDown();
  List<SceneActor*> crowd;
  const auto secondsWith = [&](int count) {
    for (int i = crowd.count(); i < count; ++i) {
      const Vector3 place(static_cast<float>(i % 20) * 0.6f - 6, 0, static_cast<float>(i / 20) + 2);
      crowd.add(player.create(static_cast<int>(state.range(0)), place));
    }
    // No frame runs meanwhile: the show rules would admit only some of them.
    for (SceneActor* actor : crowd) {
      actor->DynamicInit(/*isDynamic=*/false);
      actor->SetIsInView(true);
      HudStage::names().ShowActorHeadNameItem(actor, true);
      if (!HudStage::itemOf(actor)) state.SkipWithError("somebody has no item");
    }
    constexpr int kFrames = 300;
    std::chrono::duration<double> spent{};
    for (int frame = -10; frame < kFrames; ++frame) {
      FollowCamera::Shared().m_currentTrans->translate({frame % 2 ? 0.1f : -0.1f, 0, 0});
      const auto start = std::chrono::steady_clock::now();
      HudStage::hud().Update();
      HudStage::hud().LateUpdate();
      HudStage::hud().FixedUpdate();
      UiPanel::refreshAll();
      if (frame >= 0) spent += std::chrono::steady_clock::now() - start;
    }
    return spent.count() / kFrames;
  };
  for (auto _ : state) {
    const double few = secondsWith(20), many = secondsWith(200);
    state.counters["us_of_20"] = few * 1e6;
    state.counters["ratio"] = many / few;
  }
}
BENCHMARK(HudFrame)->Arg(MapStage::kSoldier)->Arg(MapStage::kBoss)->Iterations(1);

}  // namespace
}  // namespace brelm
