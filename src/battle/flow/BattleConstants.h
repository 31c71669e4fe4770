#pragma once

namespace brelm {

/// Rows of the constants table that more than one flow reads.
struct BattleConstants {
  /// Seconds between the server's start of a fight between players and the first blow.
  static constexpr int kPrepareSeconds = 2007043;
};

}  // namespace brelm
