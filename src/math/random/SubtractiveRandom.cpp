/*
 * Fills a ring of 55 numbers from the seed; each draw then subtracts one entry from another and
 * stores the result over the first. The two indices start 21 places apart and advance together.
 * All the other draws build on `Draw`, so one call more or fewer shifts everything that follows,
 * and a very wide range uses up two.
 */
#include "math/random/SubtractiveRandom.h"

#include "math/Integers.h"

namespace brelm {

SubtractiveRandom::SubtractiveRandom(int32_t seed) {
  constexpr int32_t kSeedConstant = 161803398;
  const auto at = [this](int index) -> int32_t& { return m_seedArray[static_cast<size_t>(index)]; };
  // INT32_MIN has no positive counterpart, so its size is replaced by INT32_MAX.
  int32_t earlier = kSeedConstant - (seed == INT32_MIN ? INT32_MAX : std::abs(seed));
  at(55) = earlier;
  int32_t value = 1;
  for (int i = 1; i < 55; ++i) {
    // 21 and 55 share no factor, so this visits places 1 to 54 once each.
    const int place = 21 * i % 55;
    at(place) = value;
    value = earlier - value;
    if (value < 0) value += kModulus;
    earlier = at(place);
  }
  for (int round = 0; round < 4; ++round) {
    for (int i = 1; i < 56; ++i) {
      at(i) -= at(1 + (i + 30) % 55);
      if (at(i) < 0) at(i) += kModulus;
    }
  }
}

int32_t SubtractiveRandom::Draw() {
  const auto advance = [](int& index) { return static_cast<size_t>(index = index == 55 ? 1 : index + 1); };
  int32_t& entry = m_seedArray[advance(m_next)];
  int32_t sample = entry - m_seedArray[advance(m_lagged)];
  // The modulus itself is left out, which keeps `DrawFraction` below 1.
  if (sample == kModulus) --sample;
  if (sample < 0) sample += kModulus;
  return entry = sample;
}

double SubtractiveRandom::DrawFraction() { return Draw() * (1.0 / kModulus); }

int32_t SubtractiveRandom::DrawBelow(int32_t max) {
  if (max < 0) throw InvalidArgument(concat("a random number below ", max));
  return static_cast<int32_t>(DrawFraction() * max);
}

int32_t SubtractiveRandom::DrawRange(int32_t min, int32_t max) {
  if (min > max) throw InvalidArgument(concat("a random number from ", min, " to ", max));
  const int64_t range = static_cast<int64_t>(max) - min;
  if (range <= kModulus) return static_cast<int32_t>(DrawFraction() * static_cast<double>(range)) + min;
  // One draw has too few bits for so wide a range; a second one gives the sign.
  int32_t sample = Draw();
  if (Draw() % 2 == 0) sample = -sample;
  // Shifts -2147483646 to 2147483646 up to 0 to 4294967292; the divisor is one more, so the share
  // stays below 1.
  const double share = (sample + 2147483646.0) / 4294967293.0;
  return static_cast<int32_t>(static_cast<int64_t>(share * static_cast<double>(range)) + min);
}

}  // namespace brelm
