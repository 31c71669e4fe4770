#pragma once

namespace brelm {

/// The bits of a filter of targets. The digit k in the filter text of a skill, bullet or damage row sets bit k - 1.
struct FilterType {
  /// Only the best target is kept; the two sorts say which that is.
  static constexpr int Single = 1, SortByDistance = 2, SortByQuality = 4;
  /// These pass over who cannot be stunned, whose armour holds, and who has that build.
  static constexpr int PassNoHard = 8, PassSuperArmor = 16, PassSmall = 32, PassMiddle = 64, PassLarge = 128;
};

}  // namespace brelm
