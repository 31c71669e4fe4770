#include <benchmark/benchmark.h>

#include <chrono>

#include "math/VInt.h"

/// Fixed-point numbers against plain 64-bit integers: both run the same loop in turn, and `ratio` is the time of the
/// first by the time of the second.
namespace {

using brelm::VInt;
using Seconds = std::chrono::duration<double>;

/// Applies the operation to neighbours in the list, so that no result waits for another.
template <class Number, class Operation>
Seconds run(const std::vector<Number>& numbers, Operation operation) {
  const auto start = std::chrono::steady_clock::now();
  for (int round = 0; round < 100; ++round) {
    Number sum = numbers[0];
    for (size_t i = 1; i < numbers.size(); ++i) sum = sum + operation(numbers[i - 1], numbers[i]);
    benchmark::DoNotOptimize(sum);
  }
  return std::chrono::steady_clock::now() - start;
}

template <class Operation>
void compare(benchmark::State& state, Operation operation) {
  std::vector<int64_t> plain;
  std::vector<VInt> fixed;
  for (int64_t i = 0; i < 1024; ++i) {
    plain.push_back(10007 + i * 7919 % 50000);
    fixed.push_back(VInt::Raw(plain.back()));
  }
  Seconds plainTime{}, fixedTime{};
  for (auto _ : state) {
    plainTime += run(plain, operation);
    const Seconds time = run(fixed, operation);
    fixedTime += time;
    state.SetIterationTime(time.count());
  }
  state.counters["ratio"] = fixedTime / plainTime;
}

void addVInt(benchmark::State& state) {
  compare(state, [](auto a, auto b) { return a + b; });
}
void subtractVInt(benchmark::State& state) {
  compare(state, [](auto a, auto b) { return a - b; });
}
void multiplyVInt(benchmark::State& state) {
  compare(state, [](auto a, auto b) { return a * b; });
}
void divideVInt(benchmark::State& state) {
  compare(state, [](auto a, auto b) { return a / b; });
}

BENCHMARK(addVInt)->UseManualTime();
BENCHMARK(subtractVInt)->UseManualTime();
BENCHMARK(multiplyVInt)->UseManualTime();
BENCHMARK(divideVInt)->UseManualTime();

}  // namespace
