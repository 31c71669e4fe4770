/*
 * Checks whether sending a trigger event grows dearer in the course of a battle. One stage with
 * waiting triggers serves the whole run, and one sender is timed for 1,000 events before and after
 * 50,000 more, so whatever piles up per event shows in the quotient.
 */
#include <benchmark/benchmark.h>
#include <chrono>
#include "battle/BattleStage.h"

namespace {

using namespace brelm;

template <class Work>
double microsecondsOf(int times, Work work) {
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < times; ++i) work(i);
  return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / times;
}

/// An event that 50 triggers wait for in vain: `ratio` is its time after 50,000 others by that of the first thousand.
void TriggerEventsLateInABattle(benchmark::State& state) {
  BattleStage map;
  map.MapStage::enter();
  for (int i = 0; i < 50; ++i) map.add(map.row(BattleStage::Kind::CallBallistaTrigger));
  int64_t visitor = 0;
  // Each event carries a new visitor number, so no two of them are alike.
  const auto send = [&](int) { EventSys::AddEventNow(EEventType::SceneTrigger_Collider, box(1), box(++visitor)); };
  for ([[maybe_unused]] auto round : state) {
    const double early = microsecondsOf(1000, send);
    microsecondsOf(50000, send);
    const double late = microsecondsOf(1000, send);
    state.counters["us_early"] = early;
    state.counters["us_late"] = late;
    state.counters["ratio"] = late / early;
  }
}
BENCHMARK(TriggerEventsLateInABattle)->Iterations(1);

}  // namespace
