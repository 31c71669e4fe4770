#pragma once

namespace brelm {

/// The kind of the current battle.
enum class FightType {
  TYPE_None = 0,
  TYPE_Fuben = 1,
  TYPE_BaiHua = 19,
  TYPE_Greatsecret = 20,
  TYPE_GuildBoss = 22,
  TYPE_WorldBoss = 28,
  TYPE_PVP1V1 = 29,
  TYPE_PVP3V3 = 30,
  TYPE_TeamPVEMijing = 31,
  TYPE_ExperienceFight = 32,
  TYPE_SevenDay = 33,
  TYPE_FubenTeach = 36,
  TYPE_RogueLikeBattle = 39,
  TYPE_Storm = 41,
  TYPE_DropTreasure = 50,
  TYPE_RakaiMettle = 51,
};

}  // namespace brelm
