/*
 * Sends each ranged `GetRandom` to the seeded generator or to the engine's own, by the logic flag
 * and the kind of map. Every frame update rebuilds the generator from the battle's seed and the
 * frame number, so a frame's sequence does not depend on how much was drawn before it. `m_orgSeed`
 * therefore has to be set before the first update.
 */
#include "math/random/RandomMgr.h"

#include "engine/base/Random.h"
#include "math/LockStepQuery.h"

namespace brelm {
namespace {

bool isShared(bool isLogic) { return isLogic && LockStepQuery::IsLockStepMap(); }

}  // namespace

void RandomMgr::SetRandomSeed(int64_t lgRandom) {
  // The upper half is laid over the lower one by or: 0x100000002 gives 1 | 2 = 3.
  m_nSeed = static_cast<int32_t>((lgRandom >> 32) | lgRandom);
  m_Random.emplace(m_nSeed);
}

void RandomMgr::OnUpdateFrame(int64_t frame) { SetRandomSeed(m_orgSeed + frame * 314159265); }

SubtractiveRandom& RandomMgr::Seeded() {
  if (!m_Random) throw InvalidOperation("the battle's random numbers have no seed yet");
  return *m_Random;
}

int32_t RandomMgr::GetRandom(int32_t min, int32_t max, bool isLogic) {
  if (!isShared(isLogic)) return Random::range(min, max);
  return Seeded().DrawRange(std::min(min, max), std::max(min, max));
}

VInt RandomMgr::GetRandom(VInt min, VInt max, bool isLogic) {
  // Bounds are put in order only after they were cut to 32 bits, which can turn them round.
  return VInt::Raw(GetRandom(min.v(), max.v(), isLogic));
}

float RandomMgr::GetRandom(float min, float max, bool isLogic) {
  if (!isShared(isLogic)) return Random::range(min, max);
  return static_cast<float>(Seeded().DrawFraction() * static_cast<double>(max - min) + static_cast<double>(min));
}

int32_t RandomMgr::GetRandomSeed() { return Seeded().Draw(); }

int32_t RandomMgr::GetRandomSeed(int32_t max) { return LockStepQuery::IsLockStepMap() ? Seeded().DrawBelow(max) : 0; }

}  // namespace brelm
