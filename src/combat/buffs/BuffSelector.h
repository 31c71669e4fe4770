#pragma once
#include <limits>

namespace brelm {

class Buff;

/// The buffs that a single number of a table means: those of a kind, of a type, or with an id. Each column has its own
/// borders between the three, and the rows count on them.
struct BuffSelector {
  enum class By { Kind, Type, Id };

  /// Columns that know no kinds.
  static constexpr BuffSelector TypeOrId(int number) { return Cut(number, kNone, kNone, 999); }
  static constexpr BuffSelector OfImmunity(int number) { return Cut(number, kNone, 9, 999); }
  /// What a carrier must get for its trigger buff to fire.
  static constexpr BuffSelector OfArrival(int number) { return Cut(number, kNone, 10, 999); }
  /// Whose time is lengthened, of those that stand and of those that come later.
  static constexpr BuffSelector OfStanding(int number) { return Cut(number, 1, 9, 999); }
  static constexpr BuffSelector OfLater(int number) { return Cut(number, 1, 9, 99); }

  bool Matches(const Buff& buff) const;

  By by;
  int number;

 private:
  static constexpr int kNone = std::numeric_limits<int>::min();

  static constexpr BuffSelector Cut(int number, int firstKind, int lastKind, int lastType) {
    if (number < firstKind || number > lastType) return {By::Id, number};
    return {number <= lastKind ? By::Kind : By::Type, number};
  }
};

}  // namespace brelm
