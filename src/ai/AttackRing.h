#pragma once

/// The words of the ring in which monsters stand around the hero; see BehaviorLimitCircleInfo.
namespace brelm {

/// How near a monster is to its target, by the radii of its tree.
enum class FightPosType { None = 0, CognitiveArea = 1, ReadyArea = 2, FightArea = 3 };

/// The band of the ring in which it stands.
enum class AIPosType { OutSide = 0, Middle = 1, InSide = 2 };

/// The move between two bands that it has announced, so that the others count it before it arrives.
enum class ChangeLimitStateType {
  None = 0,
  ReadyEnterMiddleArea = 1,
  ReadyEnterInArea = 2,
  ReadyLeaveMiddleArea = 3,
  ReadyLeaveInArea = 4
};

}  // namespace brelm
