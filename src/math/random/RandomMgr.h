#pragma once
#include <optional>

#include "math/VInt.h"
#include "math/random/SubtractiveRandom.h"

namespace brelm {

/// Chance in battles. On lockstep maps, draws flagged as logic come from a generator that the server seeds, so that all
/// players draw the same numbers; they must therefore come in the same order everywhere. All other draws only have to
/// look random. Main thread only.
class RandomMgr {
 public:
  static RandomMgr* Instance() { return &processState<RandomMgr>(); }

  /// Starts the sequence anew. The seed is folded to 32 bits.
  void SetRandomSeed(int64_t lgRandom);
  /// Starts the sequence that belongs to this server frame of the battle.
  void OnUpdateFrame(int64_t frame);

  /// From min up to, but without, max. Logic draws of a lockstep battle take the bounds in either order and throw
  /// InvalidOperation before the first seed.
  int32_t GetRandom(int32_t min, int32_t max, bool isLogic);
  /// Raw values: 0 to 1 unit gives one of 10000 steps.
  VInt GetRandom(VInt min, VInt max, bool isLogic);
  float GetRandom(float min, float max, bool isLogic);

  /// The next number of the seeded sequence, on any map. Throws InvalidOperation before the first seed.
  int32_t GetRandomSeed();
  /// The same from 0 up to, but without, max on lockstep maps; 0 on others. Throws InvalidArgument when max is
  /// negative.
  int32_t GetRandomSeed(int32_t max);

  /// The seed of the battle, set when it is entered.
  int64_t m_orgSeed = 0;

 private:
  SubtractiveRandom& Seeded();

  int32_t m_nSeed = 0;
  std::optional<SubtractiveRandom> m_Random;
};

}  // namespace brelm
