#pragma once
#include <cstdint>

namespace engine {

/// Chance for what players see but never compute with: effects, sounds, texts. Battles have a generator of their
/// own that all clients share.
class Random {
 public:
  /// Throws in a logic tick of a shared battle; see SharedLogic.
  static void check();

  static void seed(uint64_t seed);
  /// From `low` up to, but without, `high`; `low` when the range is empty.
  static int range(int low, int high);
  /// Both bounds included.
  static float range(float low, float high);
  /// 0 to 1, both included.
  static float value();
  /// A point inside the unit sphere.
  static void insideUnitSphere(float& x, float& y, float& z);
};

}  // namespace engine
