#pragma once

namespace brelm {

/// The sides of a fight, as the local player sees them: green is the own one, white is neutral. Who attacks whom stands
/// in ActorCampStrategyContainer.
enum class CampType { RedCamp, BlueCamp, GreenCamp, BlackCamp, WhiteCamp, DragonCamp, Num };

/// Whom an attack is meant for.
enum class HitTeamType { Enemy, FriendAndSelf, FriendWithoutSelf };

/// The bits of a filter for `GameActorMgr::GetTargetList`. The code c of a skill or bullet row sets bit c - 1.
struct TargetFilter {
  static constexpr int OnlyBest = 1, Nearest = 2, HighestQuality = 4;
  static constexpr int NotStunFree = 8, NotArmored = 16, NotSmall = 32, NotMiddle = 64, NotLarge = 128;
};

}  // namespace brelm
