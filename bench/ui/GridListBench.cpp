#include <benchmark/benchmark.h>

#include <chrono>

#include "ui/lists/pooled/BrelmScrollView.h"
#include "ui/widgets/WidgetStage.h"

using namespace brelm;

namespace {

constexpr char kBenchList[] = R"(
  - {object: list, components: [{BoxCollider: {size: [400, 600, 0]}}, {BrelmScrollView: {}}]}
  - {object: Row, active: false, components: [{BoxCollider: {size: [400, 80, 0]}}, {UiLabel: {width: 400, height: 80}}]}
)";

/// Seconds in which a finger pulls a list of so many entries back and forth over its last fifty, where a search from
/// the start would cost the most.
double secondsOfScrolling(WidgetStage& client, int entries) {
  constexpr int kFrames = 400, kStep = 20;
  client.script(concat("list:RefreshScroll(", entries, ", true, ", entries - 60, ", true, false)"));
  client.stage.frame();
  Vector2 finger = client.pull({0, 0}, {0, kStep}, 1);
  const auto start = std::chrono::steady_clock::now();
  for (int frame = 0; frame < kFrames; ++frame)
    client.touch(TouchPhase::Moved, finger += Vector2(0, frame < kFrames / 2 ? kStep : -kStep));
  const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
  client.touch(TouchPhase::Ended, finger);
  return time.count() / kFrames;
}

void scrollGridList(benchmark::State& state) {
  WidgetStage client;
  client.open(kBenchList);
  client.script(R"(
    list, filled = part('list', 'BrelmScrollView'), 0
    list:Init(node('Row').object, function(item, index)
      filled = filled + 1
      item.object:component('UiLabel').text = string.format('Hero %05d', index)
    end, nil, nil, classes.ViewDirection.Vertical))");
  // In turns, and the best of each, so that both meet the same machine.
  double few = 1, many = 1;
  for (auto _ : state) {
    few = std::min(few, secondsOfScrolling(client, 100));
    many = std::min(many, secondsOfScrolling(client, 10'000));
  }
  state.counters["items filled"] = client.script("return filled").number();
  state.counters["us a frame of 100"] = few * 1e6;
  state.counters["10,000 over 100"] = many / few;
}
BENCHMARK(scrollGridList)
    ->Name("ui/frame of scrolling through a pooled list")
    ->Iterations(7)
    ->Unit(benchmark::kMillisecond);

}  // namespace
