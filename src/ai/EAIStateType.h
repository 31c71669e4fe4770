#pragma once

namespace brelm {

/// What an AI is busy with. Trees set it and branch on it; the agent itself knows only a few of the values.
enum class EAIStateType {
  AS_None = 0,
  AS_StandBy = 1,
  AS_MoveToPosition = 2,
  AS_AttackHero = 3,
  AS_Escape = 4,
  AS_IsChating = 5,
  AS_FollowHero = 6,
  AS_Disapper = 7,
  AS_RandomAnimal = 8,
  AS_VictoryAction = 9,
  AS_Patrol = 10,
  AS_Activate = 11,
  AS_Shout = 12,
  AS_Vigilant = 13,
  AS_Chasing = 14,
  AS_Scatter = 15,
  AS_Collimate = 16,
  AS_Path = 17,
  AS_Block = 18,
  AS_OutOfFight = 19,
  AS_Max = 20
};

}  // namespace brelm
