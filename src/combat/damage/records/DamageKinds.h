#pragma once
#include "Ground.h"

namespace brelm {

/// How a victim reacts to a blow: the type of a stagger record.
enum class HitType {
  HT_None = 0,
  HT_ShowAttackedAnim = 1,
  HT_BeatBack = 2,
  HT_BeatDown = 3,
  HT_BeatFloating = 4,
  HT_Adsorption = 5,
  HT_Rotate = 6,
  HT_AdsorptionGround = 7,
  HT_CircleBeatBack = 8,
  HT_CircleBeatFloating = 9,
  SP_PeerlessPreControll = 10,
  SP_Catch = 11,
  HT_FXAdsorption = 12,
  HT_FloatingZhong = 13,
  HT_CircleBeatFloatingZhong = 14,
  HT_LargeBeatBack = 15,
};

/// A launch with animations of its own.
constexpr bool IsHeavyLaunch(HitType type) {
  return type == HitType::HT_FloatingZhong || type == HitType::HT_CircleBeatFloatingZhong;
}
/// Throws its victim into the air.
constexpr bool IsLaunch(HitType type) {
  return type == HitType::HT_BeatFloating || type == HitType::HT_CircleBeatFloating || IsHeavyLaunch(type);
}

/// The way in which the weapon of the killed and the launched disappears.
constexpr int kWeaponDropped = 1;

/// The side of the victim that a blow lands on.
enum class BeHitPos { None = 0, F = 1, R = 2, B = 3, L = 4, max = 5 };

/// How a blow chooses that side.
enum class SkillDir {
  TOINSIDE = -2,
  COUNTER_CLOCKWISE = -1,
  RANDOM = 0,
  CLOCKWISE = 1,
  GOFRONT = 2,
  FX_POS = 3,
  Floating_Zhong = 4,
};

/// How a blow finds its victims.
enum class DamageScope {
  None = 0,
  Circle = 1,
  Sector = 2,
  Rectangle = 3,
  /// Whatever a summoned object touches, for as long as it does.
  Contact = 4,
  EffectCircle = 5,
  /// Served by others.
  Elsewhere = 6,
  SweepingSector = 7,
  ListedTargets = 8,
  /// The same as `Contact`, but only at the moment of touching.
  FirstContact = 9,
  /// The actor whose blow the attacker has just guarded.
  BlockCounter = 11,
};

enum class DamageCenterType { ActorCenter = 0, BulletCenter = 1 };

/// Whether victims are sent towards a point, or right onto it.
enum class DamageAdsorbType { None = 0, AdsorbDir = 1, AdsorbToPos = 2 };
/// What of that point follows the attacker after the first hit.
enum class DamageAdsorbUpdateType { Dont = 0, PosAndDir = 1, DirOnly = 2 };

}  // namespace brelm
