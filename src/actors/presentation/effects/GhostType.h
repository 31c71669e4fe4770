#pragma once

namespace brelm {

/// Why the hero leaves a trail. A higher one interrupts a lower one.
enum class GhostType { None = 0, SPEED_BUFF = 1, SKILL_EX = 2 };

}  // namespace brelm
