#pragma once
#include <cstdint>

namespace engine {

/// Chance for what players see but never compute with: effects, sounds, texts. Battles have a generator of their
/// own that all clients share.
class Random {
 public:
  /// While one of these lives, the logic runs that all players of a battle must compute alike: in the build with
  /// checks, a draw from here or by a script then throws InvalidOperation. `ForTheView` lifts that for what is only
  /// seen or heard.
  template <bool kForbids>
  class Scope {
   public:
    Scope() : before_(forbid(kForbids)) {}
    ~Scope() { forbid(before_); }
    Scope(const Scope&) = delete;

   private:
    bool before_;
  };
  using Forbidden = Scope<true>;
  using ForTheView = Scope<false>;
  /// Throws if chance is forbidden now.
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

 private:
  /// Tells how it was before.
  static bool forbid(bool isForbidden);
};

}  // namespace engine
