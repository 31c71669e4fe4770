#pragma once

namespace brelm {

/// The sides of a fight, as the local player sees them: green is the own one, white is neutral. Who attacks whom stands
/// in ActorCampStrategyContainer.
enum class CampType { RedCamp, BlueCamp, GreenCamp, BlackCamp, WhiteCamp, DragonCamp, Num };

/// Whom an attack is meant for.
enum class HitTeamType { Enemy, FriendAndSelf, FriendWithoutSelf };

}  // namespace brelm
