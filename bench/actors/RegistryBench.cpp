#include <benchmark/benchmark.h>

#include <chrono>

#include "client/MapStage.h"

/// The registry's part of a frame in which soldiers stand about: `ratio` is its time with 200 of them by that with 20.
namespace {

using namespace brelm;

void IdleActors(benchmark::State& state) {
  MapStage map;
  map.enter();
  GameActorMgr& actors = *GameActorMgr::Instance();
  actors.EnableAI = false;
  int count = 0;
  const auto microsecondsWith = [&](int monsters) {
    for (; count < monsters; ++count) {
      const Vector3 place(static_cast<float>(count % 14) - 6.5f, 0, 11 - static_cast<float>(count / 14) * 1.1f);
      const auto point = make<ReqMapItem>();
      point->m_id = MapStage::kSoldier;
      point->m_pointType = static_cast<int>(PointType::PT_Monster);
      point->m_position = make<ReqVector3>(MapStage::hero()->GetPosition() + place);
      GameActorMgrHelper::Instance()->InitNewMonster(point);
    }
    map.run(10);
    constexpr int kFrames = 600;
    std::chrono::duration<double, std::micro> spent{};
    for (int frame = 0; frame < kFrames; ++frame) {
      // Whose turn it is depends on the number of the frame, so a real one passes before each that is timed.
      map.frame();
      const auto start = std::chrono::steady_clock::now();
      actors.Update();
      spent += std::chrono::steady_clock::now() - start;
    }
    return spent.count() / kFrames;
  };
  for ([[maybe_unused]] auto round : state) {
    const double few = microsecondsWith(20), many = microsecondsWith(200);
    state.counters["us_20"] = few;
    state.counters["us_200"] = many;
    state.counters["ratio"] = many / few;
  }
}
BENCHMARK(IdleActors)->Iterations(1);

}  // namespace
