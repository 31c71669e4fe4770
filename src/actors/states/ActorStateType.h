#pragma once

namespace brelm {

/// What an actor can be doing: one bit each, so that rules can name several at once. 0 names no state.
struct ActorStateType {
  static constexpr int Idle = 1 << 0;
  static constexpr int Move = 1 << 1;
  static constexpr int Skill = 1 << 2;
  static constexpr int Damage = 1 << 3;
  static constexpr int Dead = 1 << 4;
  static constexpr int Appear = 1 << 5;
  static constexpr int UnControl = 1 << 6;
  static constexpr int Victory = 1 << 7;
  static constexpr int Revive = 1 << 8;
  static constexpr int Zipline = 1 << 9;
  static constexpr int Fail = 1 << 10;
  static constexpr int Sightseeing = 1 << 11;
  static constexpr int Collapse = 1 << 12;
  static constexpr int Climb = 1 << 13;
  static constexpr int Block = 1 << 14;
  static constexpr int RollUp = 1 << 15;
  static constexpr int Jump = 1 << 16;
  static constexpr int Compete = 1 << 17;

  static constexpr int Count = 18;
  /// All but `Compete`: a clash answers to its own guards alone.
  static constexpr int All = Compete - 1;
};

}  // namespace brelm
