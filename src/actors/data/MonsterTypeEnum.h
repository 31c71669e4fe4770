#pragma once

namespace brelm {

/// What a monster row stands for (`ResMonsterModelResources.type`). Tables hold further numbers.
enum class MonsterTypeEnum {
  None = 0,
  Item = 1,
  InvincibleTrap = 3,
  RewardBox = 24,
  FlagSolider = 25,
  NoHard = 30,
  Spy = 31,
  Provisions = 32,
  Stone = 33,
  Wind = 34,
  Cage = 35,
  Poison = 37,
  Door = 39,
  Altar = 40,
  Crossbow = 41,
  StoneThrower = 42,
  HingeDoor = 43,
  SmashDoor = 44,
  Cavalry = 45,
  RandomMonster = 46,
  Drop = 47,
  Ballista = 48,
  TriggerDamage = 49,
  MainCityPet = 50,
  Building = 51,
  SceneBlock = 52,
  TiggerChariot = 53,
};

/// Two types that the tables know only by number: an item that is never prefetched, and a monster without combos.
inline constexpr MonsterTypeEnum kStillItemMonsterType{14}, kCombolessMonsterType{23};

/// The size of a body (`CreatureData::m_shape`).
enum class CreatuerShape { Small = 1, Middle, Large, WorldBossModel, PlayerModel, SuperLarge };

/// A crossbow cart, a steerable cart, a catapult.
enum class VehicleType { None, NuPao, HuZhanChe, TouShiChe };

enum class DriverType { None, AI, Player };

}  // namespace brelm
