#pragma once

#include "sdk/text/DirtyMgr.h"

namespace brelm {

/// Decides whether the game takes what a player has typed. A text with a banned word is refused or, with
/// `needFixLabel`, taken with stars in its place. Either callback may be missing.
class SensitiveSys {
 public:
  /// Answers at once, but in the Halvern edition, which asks its service. The empty text is refused.
  static void FixTxt(const std::string& label, bool needFixLabel, const DirtyMgr::Accepted& success,
                     const DirtyMgr::Verdict& failure);
  /// By our own word lists.
  static void CheckHere(const std::string& label, bool needFixLabel, const DirtyMgr::Accepted& success,
                        const DirtyMgr::Verdict& failure);
  /// For a text that cannot stay as it is.
  static void Reject(const std::string& label, bool needFixLabel, const DirtyMgr::Accepted& success,
                     const DirtyMgr::Verdict& failure);
};

}  // namespace brelm
