#pragma once
#include "Ground.h"

namespace brelm {

/// The animations of reactions. A state of an animator is named by one of these and a side: "hit_F".
enum class DamageAnimType {
  None = 0,
  hit = 1,
  Knockdown = 2,
  floating_up = 3,
  floating_loop = 4,
  hitground = 5,
  standup = 6,
  normal_float = 7,
  floating_up_zhong = 8,
  floating_loop_zhong = 9,
  hitground_zhong = 10,
  largeHit = 11,
  max = 12,
};

/// Rising or hanging in the air.
constexpr bool IsAirborne(DamageAnimType type) {
  return type == DamageAnimType::floating_up || type == DamageAnimType::floating_loop ||
         type == DamageAnimType::floating_up_zhong || type == DamageAnimType::floating_loop_zhong;
}

}  // namespace brelm
