#pragma once
#include <span>

#include "Ground.h"
#include "math/VInt2.h"
#include "math/VInt3.h"

namespace brelm {

/// Whether something may cut a running skill short.
enum class SkillInterruptType { None = 0, OutProtectTime = 1, All = 2 };

/// How a skill is played; the values are the kinds of the skill table.
enum class SkillPlayType { Normal = 0, Peerless = 1, CardSwitch = 2, RideSwitch = 3, Combine = 4, Dodge = 5 };

/// A time of the tables in seconds: n milliseconds are the raw value 10 n, on every machine.
constexpr VInt Milliseconds(int n) { return VInt::Raw(int64_t{n} * VIntConst::PrecisionDiv1000); }
/// That of a list; 0 for what it does not have.
constexpr VInt Milliseconds(std::span<const int32_t> list, size_t index) {
  return index < list.size() ? Milliseconds(list[index]) : VInt();
}
/// A length, angle or factor of the tables, for the eye.
constexpr float Thousandths(int n) { return static_cast<float>(n) * 0.001f; }

/// The windows of a skill, in seconds of its run time. A window holds its start, but not its end.
struct SkillTiming {
  /// Keys wait from x to y and are played from y to z. A z above 0 ends the skill.
  VInt3 m_hardTime;
  /// Keys outside of this are lost. Its end is chosen from the table's whenever the skill is lent out.
  VInt2 m_inputTime;
  /// Start, end for players, end for the AI.
  VInt3 m_tableInputTime;
  /// From here on the next key begins a new chain.
  VInt m_clearStateTime;
  VInt2 m_superArmorTime;
  VInt m_protectTime;
  SkillInterruptType m_skillInterrupt = SkillInterruptType::None;
  /// When the caster may turn; these hold both their ends.
  List<VInt2> m_canRoationTimes;
  /// When a clash can begin.
  List<VInt2> m_APMFightTime;
};

}  // namespace brelm
