#pragma once
#include <cstdint>

namespace brelm {

/// The kind of scene that the player is in.
enum class EGameStateType : int32_t {
  StateNone = 0,
  LoginState = 1,
  /// A battle map.
  GameState = 2,
  LoadingState = 3,
  MainCityState = 4,
  CreateCharacterState = 5,
  GuildTerritoryState = 6,
};

}  // namespace brelm
