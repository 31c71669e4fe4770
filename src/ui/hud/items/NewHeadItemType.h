#pragma once

namespace brelm {

/// The kinds of what stands over an actor's head.
enum class NewHeadItemType {
  None = -1,
  NewEnemyArenaHeadNameItem = 0,
  NewFriendArenaHeadNameItem = 1,
  NewFriendNormalHeadNameItem = 2,
  NewEnemyNormalHeadNameItem = 3,
  NewEnemyEliteHeadNameItem = 4,
  NewFriendEliteHeadNameItem = 5,
  NewEnemyPVPHeadNameItem = 6,
  NewFriendPVPHeadNameItem = 7,
  MainCityNPCHeadNameItem = 8,
  MainCityPlayerHeadNameItem = 9,
  Max = 10,
};

}  // namespace brelm
