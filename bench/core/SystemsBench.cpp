/*
 * Sets the event system and the system manager against plain virtual calls that do equally little.
 * Both benchmarks prepare their side, make as many targets as there are handlers or systems, and
 * leave the timing to `compare`. Since the bodies only count, the quotient shows the cost of the
 * dispatch itself.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "core/events/EventSys.h"
#include "core/systems/SystemManager.h"

/// What the frame's own machinery costs: an event to ten handlers, and the pass over fifty systems, each against as
/// many plain virtual calls. `ratio` is the time of the first by the time of the second.
namespace {

using namespace brelm;
using Seconds = std::chrono::duration<double>;

// Serves both as the event's handler and as the yardstick, so the two sides end in the same body.
// DoNotOptimize keeps the compiler from dropping the count.
struct Target : Object {
  virtual void handle(const Ptr<Object>&, const Ptr<Object>&) { benchmark::DoNotOptimize(++calls); }
  int64_t calls = 0;
};

template <class Function>
Seconds time(Function function) {
  const auto start = std::chrono::steady_clock::now();
  // A single pass is too short for the clock, so a sample is a thousand of them.
  for (int round = 0; round < 1000; ++round) function();
  return std::chrono::steady_clock::now() - start;
}

// Runs the two sides in turn within each iteration, so that a change in the machine's speed
// touches both. Only the measured side goes into the manual time, which therefore stands for 1,000
// passes.
template <class Measured, class Plain>
void compare(benchmark::State& state, Measured measured, Plain plain) {
  Seconds measuredTime{}, plainTime{};
  for (auto _ : state) {
    plainTime += time(plain);
    const Seconds taken = time(measured);
    measuredTime += taken;
    state.SetIterationTime(taken.count());
  }
  state.counters["ratio"] = measuredTime / plainTime;
}

void callAll(const List<Ptr<Target>>& targets) {
  const Ptr<Object> none;
  for (const Ptr<Target>& target : targets) target->handle(none, none);
}

void sendEvent(benchmark::State& state) {
  resetProcessState();
  List<Ptr<Target>> targets;
  for (int i = 0; i < 10; ++i) {
    targets.add(make<Target>());
    EventSys::AddHandler(EEventType::GamePause, bind(targets.back(), &Target::handle));
  }
  compare(state, [] { EventSys::AddEventNow(EEventType::GamePause); }, [&] { callAll(targets); });
}

// The number makes each system a type of its own, as registration goes by type.
template <int number>
struct System : TCoreSystem<System<number>>, IUpdateable {
  void Init() override {}
  void Update() override { benchmark::DoNotOptimize(++calls); }
  int64_t calls = 0;
};

template <int... numbers>
void enterSystems(std::integer_sequence<int, numbers...>) {
  (RegisterSystem<System<numbers>>(SysInitOption::GameInit), ...);
}

void updatePass(benchmark::State& state) {
  resetProcessState();
  constexpr int kSystems = 50;
  enterSystems(std::make_integer_sequence<int, kSystems>());
  const Ptr<SystemManager> manager = SystemManager::Instance();
  // The systems are registered first, then loaded and initialised, and only then updated.
  manager->LoadingSystem(SysInitOption::GameInit);
  manager->OnInit(SysInitOption::GameInit);
  List<Ptr<Target>> targets;
  for (int i = 0; i < kSystems; ++i) targets.add(make<Target>());
  compare(state, [&] { manager->OnUpdate(); }, [&] { callAll(targets); });
}

BENCHMARK(sendEvent)->UseManualTime();
BENCHMARK(updatePass)->UseManualTime();

}  // namespace
