/*
 * Draws numbers from one Mersenne Twister per process, first seeded from random_device. Drawing
 * and seeding both go through generator, which runs the shared logic check first.
 */
#include "engine/base/Random.h"

#include <random>

#include "engine/base/ProcessState.h"
#include "engine/base/SharedLogic.h"

namespace engine {
namespace {

struct RandomState {
  std::mt19937_64 generator{std::random_device()()};
};
std::mt19937_64& generator() {
  Random::check();
  return processState<RandomState>().generator;
}

}  // namespace

void Random::check() { SharedLogic::check("for chance of its own"); }

void Random::seed(uint64_t seed) { generator().seed(seed); }

int Random::range(int low, int high) {
  // high is left out: range(0, 3) gives 0, 1 or 2. An empty range returns low without a draw.
  return low < high ? std::uniform_int_distribution<int>(low, high - 1)(generator()) : low;
}

float Random::range(float low, float high) { return low + (high - low) * value(); }

float Random::value() {
  // A float holds every whole number up to 2^24 exactly; both 0 and 1 can come out.
  constexpr uint32_t kSteps = 1u << 24;
  return static_cast<float>(std::uniform_int_distribution<uint32_t>(0, kSteps)(generator())) /
         static_cast<float>(kSteps);
}

void Random::insideUnitSphere(float& x, float& y, float& z) {
  // Points outside the sphere are drawn again, which keeps the spread even; about 52% of tries
  // pass.
  do {
    x = range(-1.0f, 1.0f);
    y = range(-1.0f, 1.0f);
    z = range(-1.0f, 1.0f);
  } while (x * x + y * y + z * z > 1);
}

}  // namespace engine
