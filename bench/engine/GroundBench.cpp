/*
 * Sets Delegate against std::function and Ptr against std::shared_ptr in calling, copying and
 * making. The templates `call` and `copy` hold the loops, so both sides of a pair run the same
 * code and differ only in what they are given. The part of a name before the slash tells which
 * results belong together.
 */
#include <benchmark/benchmark.h>

#include <functional>
#include <memory>

#include "engine/base/Delegate.h"

namespace engine {
namespace {

// Each pair does the same thing, once with the standard library and once with the ground types: everything is made of
// them, so they must not be the slower ones.

struct Counter : Object {
  virtual void add(int amount) { sum += amount; }
  // The amounts are 1, 2, 3 and so on, so their sum would leave the range of a 32-bit int at call
  // 65,536.
  int64_t sum = 0;
};

template <class Function>
void call(benchmark::State& state, const Function& function) {
  int amount = 0;
  for (auto _ : state) {
    // Keeps the compiler from seeing through the callable and calling its target directly.
    benchmark::DoNotOptimize(function);
    function(++amount);
  }
}
void callFunction(benchmark::State& state) {
  const auto counter = std::make_shared<Counter>();
  call(state, std::function<void(int)>([counter](int amount) { counter->add(amount); }));
}
BENCHMARK(callFunction)->Name("call/std::function");
void callDelegate(benchmark::State& state) { call(state, Delegate<void(int)>(bind(make<Counter>(), &Counter::add))); }
BENCHMARK(callDelegate)->Name("call/Delegate");

template <class Held>
void copy(benchmark::State& state, const Held& original) {
  for (auto _ : state) {
    // The copy dies at the end of each round, so its release is timed along with its making.
    Held held = original;
    benchmark::DoNotOptimize(held);
  }
}
void copyFunction(benchmark::State& state) {
  const auto counter = std::make_shared<Counter>();
  copy(state, std::function<void(int)>([counter](int amount) { counter->add(amount); }));
}
BENCHMARK(copyFunction)->Name("copy/std::function");
void copyDelegate(benchmark::State& state) { copy(state, Delegate<void(int)>(bind(make<Counter>(), &Counter::add))); }
BENCHMARK(copyDelegate)->Name("copy/Delegate");
void copyShared(benchmark::State& state) { copy(state, std::make_shared<Counter>()); }
BENCHMARK(copyShared)->Name("copy/std::shared_ptr");
void copyPtr(benchmark::State& state) { copy(state, make<Counter>()); }
BENCHMARK(copyPtr)->Name("copy/Ptr");

void makeShared(benchmark::State& state) {
  // The temporary is gone after the statement, so this covers freeing as well as allocating.
  for (auto _ : state) benchmark::DoNotOptimize(std::make_shared<Counter>());
}
BENCHMARK(makeShared)->Name("make/std::shared_ptr");
void makePtr(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(make<Counter>());
}
BENCHMARK(makePtr)->Name("make/Ptr");

}  // namespace
}  // namespace engine
