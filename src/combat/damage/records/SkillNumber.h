#pragma once
#include "Ground.h"

namespace brelm {

/// What the number of a skill within its actor's kit says about it.
struct SkillNumber {
  static constexpr int LastNormal = 6, FirstSkill = 11, LastSkill = 16, Peerless = 17, Extra = 19, FirstFetter = 151,
                       LastFetter = 159;

  static constexpr bool IsNormal(int number) { return number <= LastNormal; }
  static constexpr bool IsSkill(int number) { return number >= FirstSkill && number <= LastSkill; }
  static constexpr bool IsFetter(int number) { return number >= FirstFetter && number <= LastFetter; }
};

}  // namespace brelm
