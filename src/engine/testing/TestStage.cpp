#include "engine/testing/TestStage.h"

#include <mutex>
#include <utility>

#include "engine/base/ProcessState.h"
#include "engine/base/Random.h"
#include "engine/device/Device.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Layers.h"

namespace engine {
namespace {

constexpr int64_t kNewYear2020 = 637'134'336'000'000'000;

struct Notes {
  std::string calls;
  /// Any thread logs.
  std::mutex lock;
  std::vector<Log::Line> log;
};

Notes& notes() { return processState<Notes>(); }

}  // namespace

TestStage::TestStage() {
  Engine::reset();
  Log::setQuiet(true);
  Log::addListener([](const Log::Line& line) {
    const std::lock_guard lock(notes().lock);
    notes().log.push_back(line);
  });
  Random::seed(1);
  Clock::manual();
  Clock::setUtcTicks(kNewYear2020);
  Clock::setZoneOffset(0);
  Layers::load("0 Default\n2 Ignore Raycast\n5 UI");
  registerScene();
  registerDevice();
}

TestStage::~TestStage() { Engine::reset(); }

void TestStage::frame(double seconds) {
  Clock::advance(seconds);
  Engine::frame();
}

void TestStage::frames(int count, double seconds) {
  for (int i = 0; i < count; ++i) frame(seconds);
}

void TestStage::note(const std::string& call) {
  std::string& calls = notes().calls;
  if (!calls.empty()) calls += ' ';
  calls += call;
}
std::string TestStage::takeCalls() { return std::exchange(notes().calls, {}); }

std::vector<Log::Line> TestStage::takeLog() {
  const std::lock_guard lock(notes().lock);
  return std::exchange(notes().log, {});
}

std::vector<std::string> TestStage::takeErrors() {
  std::vector<std::string> errors;
  for (const Log::Line& line : takeLog()) {
    if (line.kind >= Log::Kind::Error) errors.push_back(line.text);
  }
  return errors;
}

}  // namespace engine
